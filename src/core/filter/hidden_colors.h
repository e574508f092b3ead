#pragma once

#include <QImage>
#include <functional>

// Runs a filter that reads neighbours. Meanwhile each empty place holds the colour of the nearest visible
// pixel, so that what it hides, black as a rule, draws no fringe into a cut-out.
void WithoutHiddenColors(QImage& picture, const std::function<void()>& filter);

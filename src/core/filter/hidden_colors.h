#pragma once

#include <QImage>
#include <functional>

// Runs a filter that reads neighbours. Meanwhile each empty place holds the colour of the nearest visible
// pixel, so that what it hides, black as a rule, draws no fringe into a cut-out. Visible is what has an alpha
// of at least `faintest`.
void WithoutHiddenColors(QImage& picture, const std::function<void()>& filter, int faintest = 1);

// For filters that take means and leave the alpha: nobody sees the colour of what is fainter, such as an
// eraser's remains, but a mean would spread it. Where alpha moves or contours are looked for, this makes
// specks.
constexpr int kFaintestInMeans = 8;

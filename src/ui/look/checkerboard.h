#pragma once

#include <QBrush>

// What is seen through transparent pictures and colours.
QBrush Checkerboard(int side = 6);

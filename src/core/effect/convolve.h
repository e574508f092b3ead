#pragma once

#include <QImage>
#include <vector>

// Weights of a square of neighbours, `size` x `size`, the row below the pixel first.
struct ConvolveKernel {
    int size = 1;
    std::vector<int> weights{1};
    int divisor = 1;  // 0: the sum is not divided
    int offset = 0;   // added to the result
};

// Every pixel takes the weighted sum of its neighbours and keeps its alpha. Beyond the picture its nearest
// pixel counts.
void ConvolveImage(QImage& picture, const ConvolveKernel& kernel);

#include <gtest/gtest.h>

#include "ui/shell/application.h"

int main(int argc, char** argv) {
    CVEMOApp app(argc, argv);
    ::testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}

/*
 * Runs all tests within one application object, created after UseOwnFolders.
 */
#include <gtest/gtest.h>

#include "own_folders.h"
#include "ui/shell/application.h"

int main(int argc, char** argv) {
    UseOwnFolders();
    CVEMOApp app(argc, argv);
    ::testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}

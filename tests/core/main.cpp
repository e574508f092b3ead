/*
 * Runs all tests after UseOwnFolders, while one QGuiApplication is alive.
 */
#include <gtest/gtest.h>

#include <QGuiApplication>

#include "own_folders.h"

int main(int argc, char** argv) {
    UseOwnFolders();
    QGuiApplication app(argc, argv);
    ::testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}

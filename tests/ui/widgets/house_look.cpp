#include <gtest/gtest.h>

#include <QApplication>

#include "ui/look/style.h"

namespace {

// The controls are tested as the program shows them.
class HouseLook : public ::testing::Environment {
  public:
    void SetUp() override { ApplyHouseStyle(*qApp); }
};
const auto* const g_look = ::testing::AddGlobalTestEnvironment(new HouseLook);

}  // namespace

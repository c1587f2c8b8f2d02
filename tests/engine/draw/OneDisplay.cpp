#include "DrawingTest.h"

namespace {

struct OneDisplay : testing::Environment {
    void SetUp() override { display = engine::Display::OpenHidden(100, 100); }
    void TearDown() override { display.reset(); }
    std::unique_ptr<engine::Display> display;
};
const auto* const registered = testing::AddGlobalTestEnvironment(new OneDisplay);

}  // namespace

#include "device/localdevice.h"

#include <gtest/gtest.h>

TEST(LocalDevice, tellsTheClassThatItIsATablet)
{
    ManualScheduler time;
    Settings settings;
    const LocalDevice device(time, settings);
    EXPECT_FALSE(device.osDescription().startsWith("iPhone OS "));
    settings.set("os", "ios");
    EXPECT_TRUE(device.osDescription().startsWith("iPhone OS "));
}

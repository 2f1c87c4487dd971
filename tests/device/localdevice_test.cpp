#include "device/localdevice.h"

#include "device/networklink.h"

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

TEST(NetworkLink, noticesThatATabletHangsOnNoNetworkWhateverRunsInsideIt)
{
    const QStringList out = waysOut("Iface\tDestination\tGateway \tFlags\n"
                                    "docker0\t000011AC\t00000000\t0001\n"
                                    "eth0\t00000000\t010200C0\t0003\n"
                                    "eth0\t000200C0\t00000000\t0001\n");
    EXPECT_EQ(out, QStringList{"eth0"});
    const struct
    {
        const char* why;
        NetworkLink link;
        bool network, connected;
    } rows[] = {
        {"a wireless card", {"wlan0", true, true, {QHostAddress("192.168.1.7")}}, true, true},
        {"the card without its network", {"wlan0", false, true, {QHostAddress("192.168.1.7")}}, true, false},
        {"nobody gave it an address",
         {"wlan0", true, true, {QHostAddress("169.254.8.1"), QHostAddress("fe80::1")}},
         true,
         false},
        {"a bridge for containers", {"docker0", true, false, {QHostAddress("172.17.0.1")}}, false, true},
        {"the network of a container", {"eth0", true, false, {QHostAddress("172.17.0.2")}}, true, true},
    };
    for (const auto& row : rows) {
        EXPECT_EQ(isNetwork(row.link, out), row.network) << row.why;
        EXPECT_EQ(isConnected(row.link), row.connected) << row.why;
    }
}

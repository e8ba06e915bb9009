/*
 * Follows the connection icon through a silent start, a message, a second silence and a resume.
 * The session's clock is moved by hand and one frame is drawn before the icon is read.
 */
#include "client/shell/network_connectivity.h"
#include "tests/support/session_client.h"
#include "tests/support/stage.h"

#include <gtest/gtest.h>

using namespace Qor::Client;
using namespace Qor::Platform;

namespace {

TEST(NetworkConnectivity, ShowsASilentServer) {
    SessionClient client;
    client.LogIn();
    client.PurchaseDialogOpen = true;                                       // so the connection itself bears the silence
    Stage stage;
    auto& object = stage.Canvas.AddChild("Connectivity");
    auto& icon = object.AddChild("Icon").Add<Image>();
    auto& connectivity = stage.World.Workshop.AddChild("Indicator").Add<NetworkConnectivity>();
    connectivity.Icon = icon;
    connectivity.Owner().SetParent(object);
    connectivity.Watch(*client.Connection);
    // The seconds add up from call to call: 19 and then 1 make the 20 at which the icon appears.
    auto isShownAfter = [&](double seconds) {
        client.Seconds += seconds;
        stage.Frame();
        return icon.Enabled();
    };

    EXPECT_FALSE(isShownAfter(19));                                         // the game has only just started
    EXPECT_TRUE(isShownAfter(1));
    // The icon pulses, so within 90 frames its opacity has to come close to both ends.
    float lowest = 1, highest = 0;
    for (int i = 0; i < 90; i++) {
        stage.Frame();
        lowest = std::min(lowest, icon.Color.A);
        highest = std::max(highest, icon.Color.A);
    }
    EXPECT_LT(lowest, 0.1);
    EXPECT_GT(highest, 0.9);

    client.Server.Beat();
    client.Until([&] { return client.Connection->MillisecondsSinceLastReceivedMessage() == 0; });
    // Once a message has come the patience is shorter: 5 seconds are borne, 6 are not.
    EXPECT_FALSE(isShownAfter(5));
    EXPECT_TRUE(isShownAfter(1));
    // Coming back from a pause gives new patience, though the silence has by now gone on past
    // those 6 seconds.
    stage.World.Paused(false);
    EXPECT_FALSE(isShownAfter(4));
}

}

/*
 * Checks that alerts asked for together come up one after another, each calling its own handler on
 * OK, and that an alert whose view is destroyed returns once ShowAlertsOn is given a canvas again.
 */
#include "client/game/types.h"
#include "client/shell/alerts.h"
#include "platform/content/content.h"
#include "platform/ui/native_alert_dialog.h"
#include "platform/ui/text.h"
#include "tests/support/stage.h"

#include <gmock/gmock.h>

using namespace Qor;

TEST(Alerts, StandAboveAllAndWaitForEachOther) {
    Stage stage;
    Client::RegisterClientTypes(stage.World);
    auto& content = stage.World.The<Platform::Content>();
    content.AddFolder("content");
    Client::ShowAlertsOn(stage.Canvas);
    auto& alerts = stage.World.The<Platform::NativeAlertDialog>();
    int retries = 0;
    // Looked up anew at each call, because the title changes with the alert that is up.
    auto shown = [&] { return stage.At("Middle_Ok/Title").Get<Platform::Text>()->GetText(); };
    // Both are asked for before any time runs, so the second has to wait for the first.
    for (auto title : {"Download failed", "Once more"}) alerts.ShowAlert(title, "There is no room.", "Retry download", [&] { retries++; });
    content.Make("Screens/Loading", stage.Canvas).SetSiblingIndex(0);
    stage.Run(0.5);
    EXPECT_EQ(shown(), "Download failed");
    stage.Tap("OkButton");
    stage.Run(0.5);
    EXPECT_EQ(shown(), "Once more");
    stage.Tap("OkButton");
    stage.Run(0.5);
    // Two alerts and two taps: one call of the handler for each.
    EXPECT_EQ(retries, 2);

    stage.Run(0.1);
    alerts.ShowAlert("Download failed", "There is no room.", "Retry download");
    stage.At("Middle_Ok").Destroy();                                        // with a scene that is built anew
    stage.Run(0.1);
    Client::ShowAlertsOn(stage.Canvas);
    stage.Run(0.5);
    EXPECT_EQ(shown(), "Download failed");
    EXPECT_TRUE(stage.Log.empty());
}

/*
 * Checks how a notification is built from its config row and where the texts it shows come from.
 * The constructor reads the row's settings and turns names into enum values. Title, description
 * and labels are looked up when asked for, under a key made from the row's id, unless a text was
 * set on the object.
 */
#include "engine/config/notification_data.h"

#include "engine/foundation/localization.h"
#include "protocol/config.h"

#include <gtest/gtest.h>

using namespace Qor;
using namespace Qor::Engine;

namespace {

// Puts itself in as the current localization for as long as it lives, and leaves null behind
// rather than an earlier one, so two of them must not overlap. The brackets show which key was
// asked for.
struct MarkedTexts : ILocalization {
    MarkedTexts() { CurrentLocalization = this; }
    ~MarkedTexts() override { CurrentLocalization = nullptr; }
    std::string GetLocalization(std::string_view key) const override { return "<" + std::string(key) + ">"; }
};

TEST(NotificationDataTest, ShowsItsOwnTextsOrTheConfiguredOnes) {
    Pb::Config::NotificationData row;
    row.Id = "NotEnoughGold";
    row.YesLabel = "Buy";
    NotificationData dialog(row);
    // Has to come before MarkedTexts is created: without a current localization the label is
    // empty.
    EXPECT_EQ(dialog.YesLabel(), "");                                       // the row's label is not taken
    MarkedTexts texts;
    EXPECT_EQ(dialog.Title(), "<notification.NotEnoughGold.title>");
    EXPECT_EQ(dialog.Description(), "<notification.NotEnoughGold.desc>");
    EXPECT_EQ(dialog.YesLabel(), "<notification.NotEnoughGold.yeslabel>");
    EXPECT_EQ(dialog.NoLabel(), "<notification.NotEnoughGold.nolabel>");
    dialog.SetTitle("Poor");
    dialog.SetNoLabel("Leave");
    EXPECT_EQ(dialog.Title(), "Poor");
    EXPECT_EQ(dialog.NoLabel(), "Leave");
    // An empty text counts as not set, so the configured one shows again.
    dialog.SetTitle("");
    EXPECT_EQ(dialog.Title(), "<notification.NotEnoughGold.title>");
}

TEST(NotificationDataTest, ReadsItsRow) {
    Pb::Config::NotificationData row;
    // Empty names in the row give the defaults, here Top and Timed.
    NotificationData plain(row);
    EXPECT_EQ(plain.NotificationPosition, NotificationPosition::Top);
    EXPECT_EQ(plain.NotificationType, NotificationType::Timed);
    EXPECT_EQ(plain.Duration, 0);

    row.NotificationPosition = "Middle";
    row.NotificationType = "GoldConfirmation";
    row.NotificationHide = "Both";
    row.YesScreen = "HeroCollection";
    row.ScreenTabs = {2, 3};
    row.Duration = 7;
    row.HasCustomPrefab = true;
    row.CustomPrefabId = "Store";
    NotificationData dialog(row);
    EXPECT_EQ(dialog.NotificationPosition, NotificationPosition::Middle);
    EXPECT_EQ(dialog.NotificationType, NotificationType::GoldConfirmation);
    EXPECT_EQ(dialog.NotificationHide, NotificationHideSetting::Both);
    EXPECT_EQ(dialog.YesScreen, ScreenType::HeroCollection);
    EXPECT_EQ(dialog.ScreenTabs, (std::vector{2, 3}));
    EXPECT_EQ(dialog.Duration, 7);
    // Filled from the row's HasCustomPrefab; the two sides use different names.
    EXPECT_TRUE(dialog.HasCustomTemplate);
    EXPECT_EQ(dialog.CustomTemplateId, "Store");

    // Unlike an empty name, an unknown one does not fall back to the default but throws from the
    // constructor.
    row.NotificationType = "Shout";
    EXPECT_THROW(NotificationData{row}, std::invalid_argument);
}

}

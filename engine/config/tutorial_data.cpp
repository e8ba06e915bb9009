/*
 * Fills the tutorial, notification, tip, recovery and daily reward structs from their protocol
 * rows, mostly through ReadRow alone.
 */
#include "engine/config/tutorial_data.h"

#include "protocol/config.h"

namespace Qor::Engine {

TutorialGlobals::TutorialGlobals(const Pb::Config::TutorialGlobals& row) : PvPUnlockRank(row.PvpUnlockRank) { ReadRow(row); }

// These three texts have other names in the message than in the struct, so they are copied by hand
// before ReadRow handles the listed fields.
TutorialSlideData::TutorialSlideData(const Pb::Config::TutorialSlideData& row)
    : TemplateId(row.PrefabId), SpeechBubbleTemplate(row.SpeechBubblePrefab), DialogueTemplate(row.DialoguePrefab) {
    ReadRow(row);
}

LocalNotificationData::LocalNotificationData(const Pb::Config::LocalNotificationData& row) { ReadRow(row); }
TipData::TipData(const Pb::Config::TipData& row) { ReadRow(row); }
RecData::RecData(const Pb::Config::RecData& row) { ReadRow(row); }
DailyRewardData::DailyRewardData(const Pb::Config::DailyRewardData& row) { ReadRow(row); }
DailyRewardMonthData::DailyRewardMonthData(const Pb::Config::DailyRewardMonthData& row) { ReadRow(row); }

}

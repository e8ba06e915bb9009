/*
 * Turns the rows of daily quests, boosts and adverts, and the inbox messages of the server, into
 * records. Most constructors only copy fields of the same name; adverts also split a pair of gem
 * amounts, and messages settle their time window and language once, when they are built.
 */
#include "engine/config/quest_data.h"

#include "engine/config/pushed.h"
#include "engine/foundation/clock.h"
#include "protocol/config.h"
#include "protocol/game.h"

#include <limits>

namespace Qor::Engine {

// --- daily quests; achievements stand with the other rewards, in reward_data.cpp ---

DailyQuestBatch::DailyQuestBatch(const Pb::Config::DailyQuestBatch& row) { ReadRow(row); }
DailyQuestData::DailyQuestData(const Pb::Config::DailyQuestData& row) : ConfiguredRequirement(row.TaskRequirement) { ReadRow(row); }
DailyQuestReward::DailyQuestReward(const Pb::Config::DailyQuestReward& row) { ReadRow(row); }
DailyBoostReward::DailyBoostReward(const Pb::Config::DailyBoostReward& row) { ReadRow(row); }
DailyBoostData::DailyBoostData(const Pb::Config::DailyBoostData& row) { ReadRow(row); }

// --- adverts ---

VideoAdData::VideoAdData(const Pb::Config::VideoAdData& row) {
    ReadRow(row);
    // Only a list of exactly two is a range: {5, 10} gives 5 and 10, and other lengths leave both
    // bounds at 0.
    if (row.RewardGems.size() != 2) return;
    RewardGemsMin = row.RewardGems[0];
    RewardGemsMax = row.RewardGems[1];
}

// --- inbox ---

InboxMessageData::InboxMessageData(const Pb::Game::InboxMessage& message, std::string_view locale)
    : Start(std::numeric_limits<int64_t>::min()), End(std::numeric_limits<int64_t>::max()), Enabled(message.Active) {
    ReadRow(message);
    // Without a start the lowest int64_t stays, so IsActive has no lower bound.
    if (!message.StartTime.Get().empty()) {
        Start = ParseDate(message.StartTime.Get());
        StartDate = DateOf(Start).ToString();
    }
    if (!message.EndTime.Get().empty()) End = ParseDate(message.EndTime.Get());
    // One language is chosen for the whole message, so an empty title is not filled from English.
    auto shown = FindLocalization(message.Localizations, locale) ? locale : English;
    for (auto& texts : message.Localizations) {
        if (texts->Lang != shown) continue; // the last entry of the language holds
        Title = texts->Title;
        Description = texts->Description;
        ButtonText = texts->ButtonText;
        ImageUrl = texts->ImageUrl;
        LinkUrl = texts->LinkUrl;
        LinkInternal = texts->LinkInternal;
    }
}

}

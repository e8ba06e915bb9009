/*
 * Holds the configuration of the tutorial, device notifications, loading tips, recovery and daily
 * rewards. Each row type is filled by its explicit constructor, and ids stand in for links between
 * rows, so following one takes a lookup. Player texts are fetched by a key built from an id or
 * number whenever they are asked for.
 */
#pragma once

#include "engine/config/read.h"
#include "engine/foundation/localization.h"

#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// The tutorial, and the player levels that unlock features.
struct TutorialGlobals {
    TutorialGlobals() = default;
    explicit TutorialGlobals(const Pb::Config::TutorialGlobals& row);
    // PvPUnlockRank is left out of this list because the message spells it PvpUnlockRank; the
    // constructor copies it.
    ROW_FIELDS((std::vector<DungeonId>) TutorialDungeonIds, (int32_t) TutorialReward, (std::vector<int32_t>) TutorialDeck,
        (int32_t) RunesUnlockRank, (int32_t) EventsUnlockRank, (std::vector<HeroDataId>) FuseTutorialHeroIds,
        (int32_t) SuperiorHeroesUnlockRank, (DungeonId) LiveopsUnlockDungeon, (int32_t) AdvancedSettingsUnlockRank,
        (int32_t) DynamicEventsUnlockRank, (int32_t) HeroAlignmentUnlockRank)
    int32_t PvPUnlockRank = 0;
    // The number goes straight into the key, so 2 asks for tutorial.heroselection2.
    std::string HeroSelectionDescription(int32_t number) const { return GetLocalization(Format("tutorial.heroselection{0}", number)); }
};

// One step of the tutorial.
struct TutorialSlideData {
    TutorialSlideData() = default;
    explicit TutorialSlideData(const Pb::Config::TutorialSlideData& row);
    // Slides form a chain through NextSlideId. The types written with Engine:: share their name
    // with the member, which would otherwise hide them.
    ROW_FIELDS((TutorialSlideDataId) Id, (TutorialSlideDataId) NextSlideId, (Engine::SpeechBubbleAnchor) SpeechBubbleAnchor, (bool) Blurred,
        (Engine::DialogueCharacter) DialogueCharacter, (DialogueCharacterExpression) Expression, (float) Delay,
        (TutorialSlideActivationType) ActivationType, (std::string) ActivationId, (bool) AllowAction, (bool) CustomTrigger,
        (TutorialSlideDataId) PrequisiteId, (std::vector<HighlightAreaAnchor>) HighlightAreas, (ScreenType) HighlightScreen,
        (ScreenType) ActivationScreen, (int32_t) MaxLevel)
    std::string TemplateId, SpeechBubbleTemplate, DialogueTemplate;
    std::string Description() const { return GetLocalization(Format("tutorialSlide.{0}.desc", Id)); }
};

// A notification of the device.
struct LocalNotificationData {
    LocalNotificationData() = default;
    explicit LocalNotificationData(const Pb::Config::LocalNotificationData& row);
    ROW_FIELDS((LocalNotificationDataId) Id, (int32_t) Prio)
    std::string Title() const { return GetLocalization(Format("localNotification.{0}.title", Id)); }
    std::string Body() const { return GetLocalization(Format("localNotification.{0}.body", Id)); }
};

// A tip shown while loading.
struct TipData {
    TipData() = default;
    explicit TipData(const Pb::Config::TipData& row);
    // The id is the whole row; the text of the tip comes from its key.
    ROW_FIELDS((TipDataId) Id)
    std::string Description() const { return GetLocalization(Format("tip.{0}.desc", Id)); }
};

// A text by its key.
struct LocalizationData {
    LocalizationKey Key;
    std::string Value;
};

// The share of a heal that counts at this recovery.
struct RecData {
    RecData() = default;
    explicit RecData(const Pb::Config::RecData& row);
    // ApplyRec draws a line between neighbouring rows, so they must be sorted by rising Rec. With
    // HealPct 50 at Rec 0 and 100 at Rec 100, a recovery of 30 gives 50 + 50 * 30 / 100 = 65
    // percent, and a heal of 10 becomes 7, rounded up.
    ROW_FIELDS((int32_t) Rec, (int32_t) HealPct, (int32_t) HealPctBetweenRooms)
};

// What a day of the month gives.
struct DailyRewardData {
    DailyRewardData() = default;
    explicit DailyRewardData(const Pb::Config::DailyRewardData& row);
    ROW_FIELDS((int32_t) Day, (int32_t) Energy, (int32_t) Gems, (int32_t) HonorSummons, (int32_t) RareSummons,
        (std::vector<HeroDataId>) ElementHeroIds, (HeroDataId) HeroId, (int32_t) HeroCount)
};

// A month of daily rewards.
struct DailyRewardMonthData {
    DailyRewardMonthData() = default;
    explicit DailyRewardMonthData(const Pb::Config::DailyRewardMonthData& row);
    // StartDate stays text here, so a badly written date shows only when somebody parses it.
    ROW_FIELDS((DailyRewardMonthDataId) Id, (Elements) Element, (HeroDataId) HeroId, (std::string) StartDate)
};

}

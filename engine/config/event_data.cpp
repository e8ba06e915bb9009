/*
 * Turns config rows and server messages into the event structs that the game keeps. ReadRow takes
 * over the plain fields, and the constructors add what needs another name, a choice or a
 * calculation: date ranges, layouts, priorities and texts in the given locale. A DynamicEventData
 * builds its own quests and shop items, hands the locale on to them, and then numbers each list by
 * position.
 */
#include "engine/config/event_data.h"

#include "engine/config/pushed.h"
#include "protocol/config.h"
#include "protocol/game.h"

namespace Qor::Engine {

EventData::EventData(const Pb::Config::EventData& row) : TemplateId(row.PrefabId) { ReadRow(row); }
PortalEventData::PortalEventData(const Pb::Config::PortalEventData& row) : TemplateId(row.PrefabId) { ReadRow(row); }
PortalKeyData::PortalKeyData(const Pb::Config::PortalKeyData& row) { ReadRow(row); }
GuildBossEventData::GuildBossEventData(const Pb::Config::GuildBossEventData& row) : TemplateId(row.PrefabId) { ReadRow(row); }

ConfigEventData::ConfigEventData(const Pb::Game::ConfigEvent& event) : IsKeyPortalBonusDropRateActive(event.KeyPortalBonusDropRate) {
    ReadRow(event);
    // ReadRow must come first, because the range is made from the two times that it fills.
    Range = TryGetRange(StartTime, EndTime);
}

// --- live events ---

static LiveopsLayout LayoutOf(const Pb::Game::LiveopsEvent& event) {
    // Without offers the layout is Event, whatever CarouselOfferLayout says. With offers, every
    // text but exactly "Small" gives LargeOffers, an empty one too.
    if (event.Offers.empty()) return LiveopsLayout::Event;
    return event.CarouselOfferLayout.Get() == "Small" ? LiveopsLayout::SmallOffers : LiveopsLayout::LargeOffers;
}

LiveopsEventData::LiveopsEventData(const Pb::Game::LiveopsEvent& event, std::string_view locale) : Layout(LayoutOf(event)) {
    ReadRow(event);
    Range = TryGetRange(StartTime, EndTime);
    if (auto own = FindLocalization(event.Localizations, locale)) { // the description alone is shown in English
        Title = own->Title;
        ButtonText = own->Button;
    }
    Description = FindText(event.Localizations, &Pb::Game::LiveopsEventLocalization::Description, locale);
}

// The first of a list is shown first.
template<class Entry>
static void SetPriorities(std::vector<Entry>& entries) {
    // Counts down by position: three entries get 100, 99 and 98. The list must be complete and in
    // its final order before the call.
    int32_t priority = 100;
    for (Entry& entry : entries) entry.Priority = priority--;
}

DynamicEventQuestData::DynamicEventQuestData(const Pb::Game::DynamicEventQuest& quest, std::string_view locale)
    : Id(quest.QuestId), Description(FindText(quest.Localizations, &Pb::Game::DynamicEventQuestLocalization::Description, locale)) {
    ReadRow(quest);
}

DynamicEventShopItemData::DynamicEventShopItemData(std::string_view event, const Pb::Game::DynamicEventShopItem& item,
                                                   std::string_view locale)
    : EventId(event), Name(FindText(item.Localizations, &Pb::Game::DynamicEventShopLocalization::Name, locale)) {
    ReadRow(item);
}

DynamicEventData::DynamicEventData(const Pb::Game::DynamicEvent& event, std::string_view locale)
    : Id(event.Id), StartTimeMs(event.Start), EndTimeMs(event.End),
      PreviewTimeMs(event.PreviewStart > 0 ? event.PreviewStart : event.Start) {
    auto& data = Required(event.Data);
    BonusQuest = data.BonusQuest;
    DailyReward = data.DailyReward;
    for (auto& quest : data.Quests) Quests.emplace_back(*quest, locale);
    SetPriorities(Quests);
    // Three quests and a bonus quest give 4, and three without a bonus give 3.
    QuestCount = int32_t(Quests.size()) + (BonusQuest ? 1 : 0);
    Type = DynamicEventType(data.Type);
    CurrencyIcon = data.CurrencyIcon;
    for (auto& item : data.ShopItems) ShopItems.emplace_back(Id, *item, locale);
    SetPriorities(ShopItems);

    auto own = FindLocalization(data.Localizations, locale), english = FindLocalization(data.Localizations, English);
    Description = NoLocalization;
    // The texts come from one localization as a whole: an empty title in the player's language is
    // not filled from English.
    if (auto texts = own ? own : english) {
        Title = texts->Title;
        Description = texts->Description;
        BonusQuestDescription = texts->BonusQuestDescription;
        Info = texts->Info;
    }
    // ImgUrl alone decides for both pictures. A localization without it takes the button image
    // from English too, so the two always belong together.
    if (auto pictures = own && !own->ImgUrl.Get().empty() ? own : english) {
        ImageUrl = pictures->ImgUrl;
        ButtonImageUrl = pictures->ButtonImgUrl;
    }
}

}

/*
 * Fills a window that lists the places where one hero can be got. OpenHeroFind remembers the hero
 * in `wanted` and brings the window up; Show then searches, drops what IsVisible refuses, orders
 * the rest with SortSources and hands it to the list. The list calls back into ConfigureItem for a
 * row, which gets its texts from Describe. Disguise reads `wanted` while rows are being filled, so
 * it must still be the hero that the results were searched for.
 */
#include "client/screens/heroes/hero_find_client.h"

#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_find_list.h"
#include "client/screens/menu/client_link_handler.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/localization_field.h"
#include "core/cases.h"
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/event_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/map/dungeon_monsters.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/graphic.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;
using Source = HeroSourceInfo;

struct HeroFindClient::Parts : ViewOf<HeroFindClient::Parts> {
    static inline const Strings Of{"Screens/HeroFind"};
    Link<LocalizationField> Title{*this, "Title"}, SpeechText{*this, "SpeechText"};
    Link<HeroFindList> SourcesList{*this, "SourcesList"};
    Link<Button> CloseButton{*this, "CloseButton"};
};

// The links name children of the object that HeroFindList makes as "FindHeroListItem". A Row is
// bound afresh in ConfigureItem and dropped at its end.
struct HeroFindClient::Row : ViewOf<HeroFindClient::Row> {
    static inline const Strings Of{"FindHeroListItem"};
    Link<Image> Icon{*this, "Icon"};
    Link<Text> Caption{*this, "Caption"}, Description{*this, "Description"};
    Link<Button> GoButton{*this, "GoButton"};
    Link<Object> LockedOverlay{*this, "LockedOverlay"};
};

void HeroFindClient::RegisterTypes(Types& types) {
    types.Add<HeroFindList>("HeroFindList").Field("EmptyComponent", &HeroFindList::EmptyComponent);
}

HeroFindClient::HeroFindClient(MetaClient& client) : ClientBase(client, ScreenType::HeroFind), parts(Bound<Parts>()) {
    OnBack(*parts->CloseButton, 400, [this] { screens.DisableWindow(); });
    // The search runs anew each time the screen is enabled, so locks and feature flags are as they
    // stand at that moment.
    screen->Enabled.Add(*this, [this] { Show(); });
}
// The destructor is defined here because the unique_ptr can delete Parts only where that struct is
// complete.
HeroFindClient::~HeroFindClient() = default;

void HeroFindClient::OpenHeroFind(const HeroDataId& hero) {
    wanted = hero;
    // If the window is already in front, it is filled at once. Otherwise going to the screen
    // enables it, and the handler from the constructor calls Show.
    if (screens.CurrentWindowScreen() == screen->ScreenType) Show();
    else screens.GoToScreen(screen->ScreenType);
}

void HeroFindClient::Show() {
    auto* kind = conf.heroes.Find(wanted);
    // For a hero that the configuration doesn't hold, the title, the speech and the list stay as
    // they were.
    if (!kind) return;
    EngineLog.Debug("Opening hero find for {0}", wanted);
    parts->Title->Format({kind->Name()});
    parts->SpeechText->Format({kind->Name()});
    auto results = SearchHero(game, wanted);
    std::erase_if(results, [this](auto& result) { return !IsVisible(result); });
    SortSources(results);
    // The list keeps this callback, which points to the client, so the client must live as long as
    // rows can be configured.
    parts->SourcesList->Init(std::move(results), [this](Object& row, auto& result) { ConfigureItem(row, result); });
}

// --- which places, and in which order ---

static std::string_view FlagThatHides(const Source& source) {
    // The flags work in reverse: one that is enabled takes its kind of place out of the list.
    // Kinds without a flag end at the last case, whose empty text IsVisible takes as "nothing to
    // ask". All cases give string literals, so the returned view stays valid.
    return std::visit(Cases{
                          [](const Source::Craft&) { return "herofind_disable_craft"; },
                          [](const Source::Altar&) { return "herofind_disable_altar"; },
                          [](const Source::Chest&) { return "herofind_disable_chest"; },
                          [](const Source::Evolve&) { return "herofind_disable_evolve"; },
                          [](const Source::DynamicEvent&) { return "herofind_disable_dynamicevent"; },
                          [](const Source::HonorSummon&) { return "herofind_disable_honorsummon"; },
                          [](const Source::RareSummon&) { return "herofind_disable_raresummon"; },
                          [](const Source::Offer&) { return "herofind_disable_eventoffer"; },
                          [](const Source::GloryShopSummon&) { return "herofind_disable_gloryshopsummon"; },
                          [](const Source::GuildShopSummon&) { return "herofind_disable_guildshopsummon"; },
                          [](const Source::DailyQuest&) { return "herofind_disable_dailyquest"; },
                          [](const Source::GloryShop&) { return "herofind_disable_gloryshop"; },
                          [](const Source::GuildShop&) { return "herofind_disable_guildshop"; },
                          [](const auto&) { return ""; },
                      },
                      source.Kind);
}

// Looks through two variants, first for a dungeon and then for a story within it, and gives null
// if either is something else. The pointer leads into the source, so it must not be used once the
// source has been moved or destroyed.
static const DungeonSource::Story* StoryOf(const Source& source) {
    auto* dungeon = std::get_if<Source::Dungeon>(&source.Kind);
    return dungeon ? std::get_if<DungeonSource::Story>(&dungeon->DungeonSource.Kind) : nullptr;
}

bool HeroFindClient::IsVisible(const ClientHeroSearchResult& result) const {
    auto& source = result.SourceInfo;
    auto flag = FlagThatHides(source);
    if (!flag.empty() && metagame.IsFeatureEnabled(flag)) return false;
    if (std::holds_alternative<Source::UnknownSummon>(source.Kind)) return false;
    // This stands before the test of the lock, so a locked story dungeon stays in the list while a
    // locked altar is dropped. A dungeon outside the story is dropped even when it is open.
    if (std::holds_alternative<Source::Dungeon>(source.Kind)) return StoryOf(source) != nullptr;       // a closed one gives the player an aim
    return !result.IsLocked;
}

// Counts from 0 within whichever of the three lists holds the dungeon, so the third normal dungeon
// and the third nightmare dungeon of an area both give 2. A dungeon in none of them gives -1.
static int32_t PlaceInArea(const AreaData& area, const DungeonId& dungeon) {
    for (auto* dungeons : {&area.DungeonIds, &area.NightmareDungeonIds, &area.HellDungeonIds}) {
        auto found = std::ranges::find(*dungeons, dungeon);
        if (found != dungeons->end()) return int32_t(found - dungeons->begin());
    }
    return -1;
}

// Each result gets a key, the pairs are sorted by it, and the results are moved back. Results that
// aren't story dungeons keep the default key with area -1, so they come first, and the stable sort
// leaves them in the order the search gave.
void HeroFindClient::SortSources(std::vector<ClientHeroSearchResult>& results) const {
    // The defaulted comparison takes the members as they are declared, so their order is the sort
    // order: area, place, name, difficulty. Moving a member changes the list.
    struct Key {
        int32_t Area = -1, Place = -1;
        std::string Name;
        DungeonDifficulty Type = DungeonDifficulty::Normal;
        auto operator<=>(const Key&) const = default;
    };
    std::vector<std::pair<Key, ClientHeroSearchResult>> keyed;
    std::map<std::pair<int32_t, std::string>, int32_t> firstPlaces;         // dungeons of one name stand together
    for (auto& result : results) {
        Key key;
        if (auto* story = StoryOf(result.SourceInfo)) {
            auto& dungeon = std::get<Source::Dungeon>(result.SourceInfo.Kind).DungeonId;
            auto area = std::ranges::find(conf.areas, story->AreaId, [](auto& entry) { return entry.first; });
            // Areas count from 1 in the order of the configuration, so the third one gets 3. An
            // area that isn't there gets 0, after the other kinds of places and before the known
            // areas.
            key = {.Area = area == conf.areas.end() ? 0 : 1 + int32_t(std::distance(conf.areas.begin(), area)), .Type = story->Type};
            key.Place = area == conf.areas.end() ? -1 : PlaceInArea(area->second, dungeon);
            key.Name = conf.dungeons.Contains(dungeon) ? conf.dungeons.At(dungeon).Name() : "";
            // Keeps the lowest place for each name within an area. If two dungeons share a name at
            // places 2 and 5, both end up with 2 and stand before another one at 4; the difficulty
            // then decides between them.
            auto [first, isNew] = firstPlaces.try_emplace({key.Area, key.Name}, key.Place);
            if (!isNew) first->second = std::min(first->second, key.Place);
        }
        // The result is moved away here, so `story` and `dungeon`, which point into it, must not
        // be used after this line.
        keyed.emplace_back(std::move(key), std::move(result));
    }
    // This needs a second pass, as the lowest place of a name is known only when all results have
    // been seen. Results with area -1 are left out because the lookup would add entries for them.
    for (auto& [key, result] : keyed)
        if (key.Area >= 0) key.Place = firstPlaces[{key.Area, key.Name}];
    // The projection returns a reference, so the keys and their strings aren't copied for each
    // comparison.
    std::ranges::stable_sort(keyed, {}, [](auto& entry) -> auto& { return entry.first; });
    for (size_t i = 0; i < results.size(); i++) results[i] = std::move(keyed[i].second);
}

// --- a row ---

struct HeroFindClient::Words {
    // Icon names a sprite. The other two are finished texts, which ConfigureItem sets as they are.
    std::string Icon, Caption, Description;
};

// The map shows rare monsters with the face of whoever is caught in them, and the others with their own.
std::string HeroFindClient::Disguise(const DungeonId& dungeon) const {
    // The first monster whose CaptureId is the wanted hero gives its name. If there is none, the
    // name is empty.
    for (auto& monster : GetMonstersInDungeon(conf, conf.dungeons.At(dungeon)))
        if (auto& kind = *conf.monsters.At(monster.Id); kind.CaptureId == wanted) return kind.Name();
    return "";
}

HeroFindClient::Words HeroFindClient::Describe(const Source& source) const {
    // One key leads to both texts: "altar" gives "herofind.altar.caption" and
    // "herofind.altar.desc". The localized description is itself a format, into which the values
    // are put.
    auto say = [this](std::string icon, const std::string& key, const auto&... values) -> Words {
        return {std::move(icon), Localized(Format("herofind.{0}.caption", key)), Format(Localized(Format("herofind.{0}.desc", key)), values...)};
    };
    // The element decides both icon and key. One named Fire gives the sprite "FirePortal" and the
    // key "summon_fire".
    auto summon = [&](const auto& place) {
        return say(Format("{0}Portal", place.Element), Format("summon_{0}", Str::ToLowerInvariant(NameOf(place.Element))));
    };
    return std::visit(Cases{
                          [&](const Source::Dungeon& place) -> Words {
                              auto* story = StoryOf(source);
                              // IsVisible lets no dungeon without a story through, so the rows
                              // that Show asks for don't come this way.
                              if (!story) return {"Map", "<UNKNOWN>", source.ToString()};
                              auto text = Format(Localized("herofind.dungeon_story.desc"), conf.dungeons.At(place.DungeonId).Name(),
                                                 conf.areas.At(story->AreaId).Name(), Localized(Format("difficulty.{0}", story->Type)));
                              auto caption = Localized("herofind.dungeon.caption");
                              // A rare drop has the bare caption. Otherwise the name of the
                              // monster to look for follows in brackets.
                              return {"Map", place.IsRareDrop ? caption : Format("{0} ({1})", caption, Disguise(place.DungeonId)), text};
                          },
                          [&](const Source::RareSummon&) { return say("GoldPortal", "summon_rare"); },
                          [&](const Source::HonorSummon&) { return say("SilverPortal", "summon_honor"); },
                          [&](const Source::GuildShopSummon& place) { return summon(place); },
                          [&](const Source::GloryShopSummon& place) { return summon(place); },
                          [&](const Source::DynamicEvent& place) {
                              // The event may be unknown by now. The row then keeps its icon and
                              // caption, and the description is replaced below.
                              auto event = metagame.DynamicEventEngine->TryGetEvent(place.DynamicEventId);
                              auto words = say("Calendar", "dynamic_event", event ? event->Title : "");
                              if (!event) words.Description = "<UNKNOWN>";
                              return words;
                          },
                          [&](const Source::DynamicEventOffer& place) { return say("Gift", "dynamic_event_offer", place.OfferName); },
                          [&](const Source::Offer& place) { return say("Gift", "offer", place.OfferName); },
                          [&](const Source::Evolve& place) { return say("Star", "evolve", place.HeroName); },
                          [&](const Source::Altar&) { return say("DarkAltar", "altar"); },
                          [&](const Source::Craft& place) -> Words {
                              auto& recipe = conf.heroCraftDatas.At(place.CraftId);
                              // A recipe that names no hero gets the text for a random one.
                              auto* key = recipe.HeroName(conf).empty() ? "herofind.crafting.desc_random" : "herofind.crafting.desc_hero";
                              return {"EpicPiece", Localized("herofind.crafting.caption"), Format(Localized(key), recipe.Name(conf))};
                          },
                          [&](const Source::DailyQuest& place) { return say("Quest", "daily_quest", place.QuestName); },
                          [&](const Source::GuildShop&) { return say("Guild", "guild_shop"); },
                          [&](const Source::GloryShop&) { return say("GoldMedal", "glory_shop"); },
                          [&](const auto&) -> Words { return {"Chest", "<UNKNOWN>", source.ToString()}; },
                      },
                      source.Kind);
}

void HeroFindClient::ConfigureItem(Object& object, const ClientHeroSearchResult& result) {
    Row row;
    row.Bind(object);
    auto words = Describe(result.SourceInfo);
    row.Icon->Sprite = words.Icon;
    row.Caption->SetText(words.Caption);
    row.Description->SetText(words.Description);
    // The test for a location comes first because the tap handler below takes the value out of the
    // optional. Evolving gets no button, nor does any place while the hero collection leads to
    // battle.
    bool canGo = result.ClientLocation && !result.IsLocked && !std::holds_alternative<Source::Evolve>(result.SourceInfo.Kind) &&
                 !meta.HeroCollection->LeadsToBattle();
    row.GoButton->Owner().SetActive(canGo);
    // The place is copied into the handler, so a tap doesn't depend on `result` or `row`, which
    // are gone by then.
    if (canGo) OnTap(*row.GoButton, [this, place = *result.ClientLocation] { meta.ClientLinkHandler->TryHandle(place); });
    // The results that arrive here locked are story dungeons, as IsVisible drops the other locked
    // ones.
    row.LockedOverlay->SetActive(result.IsLocked);
}

}

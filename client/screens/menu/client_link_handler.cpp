/*
 * Carries out a link by leading the player to the place it names. Link texts are parsed first and
 * then take the same path as typed links. Many places are reached by sending a game event to the
 * hub, while the others close windows and open their screen directly. The result tells whether the
 * link could be followed, not whether a screen is open afterwards.
 */
#include "client/screens/menu/client_link_handler.h"

#include "client/screens/events/daily_quests_client.h"
#include "client/screens/events/dynamic_event_client.h"
#include "client/screens/heroes/hero_codex.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/heroes/superior_heroes.h"
#include "client/screens/map/dungeon_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/shop/shop_offers.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/screen_handler.h"
#include "core/cases.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/shop/offer_engine.h"

namespace Qor::Client {

using namespace Engine;

ClientLinkHandler::ClientLinkHandler(MetaClient& client) : ClientBase(client) {}
ClientLinkHandler::~ClientLinkHandler() = default;

namespace {

// Makes an event, lets the given function fill in its fields and returns it, so that an event with
// settings fits into a single expression.
template<class Event>
Event With(auto change) {
    Event event;
    change(event);
    return event;
}

}

bool ClientLinkHandler::TryHandle(const std::string& link) {
    // Tested here because ParseLink throws on an empty text; this way no link simply counts as not
    // handled.
    if (link.empty()) return false;
    auto parsed = ParseLink(link);
    // An unknown text gives no link and ends as false, after ParseLink has logged it.
    return parsed && TryHandle(*parsed);
}

bool ClientLinkHandler::TryHandle(const ClientLink& link) {
    // While this holds, every link is refused before any window is closed or event sent.
    if (meta.HeroCollection->LeadsToBattle()) return false;
    auto goTo = [this](const GameEvent& event) { hub.Handle(event); };
    auto goToShop = [&](ShopTab tab, std::string group = "") {
        goTo(With<GoToShopEvent>([&](auto& event) { event.ShopTab = tab, event.TargetGroup = std::move(group); }));
    };
    auto goToPage = [&](int32_t page) { goTo(With<GoToMainMenuEvent>([&](auto& event) { event.TabIndex = page; })); };
    // Stays true unless a case looks up its target and finds nothing; only story dungeons and
    // offers do so.
    bool isThere = true;
    // Each type in ClientLink needs a case here, or std::visit doesn't compile.
    std::visit(Cases{
                   [&](const StoryDungeonLink& place) {
                       auto* dungeon = metagame.DungeonEngine->GetDungeon(place.DungeonId);
                       isThere = dungeon != nullptr;
                       // The party is confirmed before the window closes, so a refusal leaves the
                       // screen as it was. The link still returns true then, because the dungeon
                       // exists.
                       if (!isThere || !meta.PartyEditor->ConfirmParty()) return;
                       screens.DisableWindow();
                       meta.DungeonInfo->OpenWithAreaSelected(*dungeon);
                   },
                   [&](const ShopLink& place) { goToShop(ShopTab::Main, place.TargetGroup); },
                   [&](const GuildShopLink&) { goToShop(ShopTab::Guild); },
                   [&](const GloryShopLink&) { goToShop(ShopTab::Pvp); },
                   [&](const SummonLink&) { goToShop(ShopTab::Summon); },
                   [&](const GuildLink&) { goTo(GoToGuildEvent()); },
                   [&](const ArenaLink&) { goTo(GoToArenaEvent()); },
                   [&](const MainMenuLink&) { goToPage(MainMenuPage::Main); },
                   [&](const HeroCollectionLink&) { goToPage(MainMenuPage::Heroes); },
                   [&](const MapLink&) { goTo(GoToMapEvent()); },
                   [&](const MapNextDungeonLink&) { goTo(With<GoToMapEvent>([](auto& event) { event.OpenNextDungeon = true; })); },
                   [&](const GuildBossLink&) { goTo(GoToGuildBossEvent()); },
                   [&](const MazeLink&) { goTo(GoToMazeEvent()); },
                   [&](const PortalLink&) { goTo(GoToPortalEvent()); },
                   [&](const ChestLink&) { goTo(GoToChestEvent()); },
                   [&](const DynamicEventShopLink& place) {
                       screens.DisableWindow();
                       meta.DynamicEventClient->OpenDynamicEventsScreen();
                       // The panel belongs to the events screen, so that is opened first; an empty
                       // id leaves it at the overview of events.
                       if (!place.DynamicEventId.empty()) meta.DynamicEventClient->OpenQuestPanel(place.DynamicEventId);
                   },
                   [&](const DynamicEventOffersLink&) {
                       screens.DisableWindow();
                       meta.DynamicEventClient->OpenDynamicEventsScreen();
                       meta.DynamicEventClient->OpenOffersPanel();
                   },
                   [&](const HeroInfoLink& place) {
                       screens.DisableWindow();
                       meta.HeroInfo->OpenHeroInfo(place.HeroId, {.ShowAvailability = true});
                   },
                   [&](const CraftLink&) {
                       screens.DisableWindows();
                       meta.HeroCodex->OpenHeroCodexCraftingTab();
                   },
                   [&](const AltarLink&) {
                       screens.DisableWindow();
                       // The page is changed before the hero screen opens, so that the screen is
                       // opened on top of the page it belongs to.
                       goToPage(MainMenuPage::Arena);
                       meta.SuperiorHeroes->OpenSuperiorHeroScreen();
                   },
                   [&](const OfferProductLink& place) {
                       auto offer = metagame.OfferEngine->GetOffer(place.ProductId);
                       isThere = offer != nullptr;                          // it may have ended
                       // No window is closed in this case; without an offer nothing happens and
                       // the caller gets false.
                       if (isThere) meta.ShopOffers->InstantiateNotificationOffer({offer});
                   },
                   [&](const DailyQuestLink&) {
                       screens.DisableWindows();
                       meta.DailyQuestsClient->TryOpenQuestMenu();
                   },
               },
               link);
    return isThere;
}

}

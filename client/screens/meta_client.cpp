/*
 * Makes the controllers of all screens from one ordered table and passes the refreshes of player
 * and timers on to them. Steps is read twice: RegisterTypes announces component types from it, and
 * MakeControllers fills the members of MetaClient from it, a few rows a frame, while it collects
 * the same objects in controllers for the refreshes. Besides that it serves the screens with
 * things they share: activity reports, values stored for each player on the device, and pictures
 * from the web, which are downloaded once and then known by their address.
 */
#include "client/screens/meta_client.h"

#include "client/screens/arena/battle_log.h"
#include "client/screens/arena/fort.h"
#include "client/screens/arena/pvp_menu.h"
#include "client/screens/arena/pvp_opponents.h"
#include "client/screens/arena/pvp_result.h"
#include "client/screens/arena/pvp_season.h"
#include "client/screens/arena/pvp_shop.h"
#include "client/screens/chests/chest_info.h"
#include "client/screens/chests/chest_opening.h"
#include "client/screens/chests/daily_rewards.h"
#include "client/screens/chests/inbox.h"
#include "client/screens/chests/reward_icon_select.h"
#include "client/screens/chests/rewards.h"
#include "client/screens/events/achievement_client.h"
#include "client/screens/events/daily_quests_client.h"
#include "client/screens/events/dynamic_event_client.h"
#include "client/screens/events/event_client.h"
#include "client/screens/events/portal_key_menu.h"
#include "client/screens/guild/friends_client.h"
#include "client/screens/guild/guild_boss_menu.h"
#include "client/screens/guild/guild_boss_milestones.h"
#include "client/screens/guild/guild_creation.h"
#include "client/screens/guild/guild_donations.h"
#include "client/screens/guild/guild_info.h"
#include "client/screens/guild/guild_shop.h"
#include "client/screens/guild/leaderboard_client.h"
#include "client/screens/heroes/awakening.h"
#include "client/screens/heroes/evolve_client.h"
#include "client/screens/heroes/fusion_client.h"
#include "client/screens/heroes/hero_codex.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_find_client.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/hero_skills.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/heroes/summon_client.h"
#include "client/screens/heroes/superior_heroes.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/dungeon_entry.h"
#include "client/screens/map/dungeon_info.h"
#include "client/screens/map/dungeon_reward.h"
#include "client/screens/map/dungeon_selector.h"
#include "client/screens/map/maze_client.h"
#include "client/screens/map/maze_shop.h"
#include "client/screens/map/reward_leaderboards.h"
#include "client/screens/map/world_map.h"
#include "client/screens/menu/chest_slots.h"
#include "client/screens/menu/client_link_handler.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/menu/liveops.h"
#include "client/screens/menu/main_menu.h"
#include "client/screens/menu/menu_queue.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/menu/player_bar.h"
#include "client/screens/menu/player_info.h"
#include "client/screens/options/developer_options.h"
#include "client/screens/options/intro.h"
#include "client/screens/options/settings_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/options/video_ad_client.h"
#include "client/screens/runes/hero_runes.h"
#include "client/screens/runes/item_inventory.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/screens/runes/rune_upgrade.h"
#include "client/screens/runes/workshop.h"
#include "client/screens/shop/shop_client.h"
#include "client/screens/shop/shop_offers.h"
#include "client/screens/shop/shop_purchases.h"
#include "client/screens/shop/summon_tab.h"
#include "client/shell/client_handler.h"
#include "client/shell/frame_budget.h"
#include "client/shell/loading_bar.h"
#include "core/log.h"
#include "core/type_name.h"
#include "engine/foundation/str.h"
#include "engine/game/callbacks.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/game/metrics.h"
#include "engine/player/player.h"
#include "engine/rules/map/dungeon_engine.h"
#include "platform/draw/picture_store.h"
#include "platform/net/http.h"
#include "platform/storage/preferences.h"

namespace Qor::Client {

namespace {

// One row of the start: what the loading bar says, how the controller is made and stored, and how
// its component types are registered.
struct Step {
    std::string Message;
    std::function<ClientBase&(MetaClient& meta)> MakeController;
    void (*RegisterTypes)(Platform::Types& types);                          // null: it brings no components of its own
};

// The member pointer tells both which class to make and where to keep it: with
// &MetaClient::PlayerInfo, Controller is PlayerInfo and the object ends up in meta.PlayerInfo.
template<class Controller>
Step Make(std::string message, std::unique_ptr<Controller> MetaClient::*member) {
    // The member is assigned after the constructor has returned, so a controller still finds its
    // own member null while it is being constructed. The explicit return type is needed to hand
    // out a reference to the stored object, as ClientBase is what the list of controllers holds.
    auto make = [member](MetaClient& meta) -> ClientBase& { return *(meta.*member = std::make_unique<Controller>(meta)); };
    // Decided when compiling: a class with a static RegisterTypes, such as PvPMenu, gets it into
    // its row, the others get null. An ordinary if would not do, since it would name a function
    // that some classes lack.
    if constexpr (requires(Platform::Types& types) { Controller::RegisterTypes(types); }) return {std::move(message), make, &Controller::RegisterTypes};
    else return {std::move(message), make, nullptr};
}

// In this order: a constructor may use the controllers before it.
const std::vector<Step>& Steps() {
    // Built at the first call and shared from then on. A new controller goes below those that its
    // constructor uses; what it uses only in later calls may stand below it. PlayerInfo, for one,
    // opens GuildInfo and HeroInfo, which are made after it, but only from tap handlers. The
    // members in the header stand in the same order and should be kept so.
    static const std::vector<Step> steps = {
        Make("Initializing Settings Client", &MetaClient::SettingsClient),
        Make("Initializing Settings Client", &MetaClient::DeveloperOptions),
        Make("Initializing Hero Handler", &MetaClient::Navigation),
        Make("Initializing Hero Handler", &MetaClient::MenuQueue),
        Make("Initializing Hero Handler", &MetaClient::Dialogs),
        Make("Initializing Hero Handler", &MetaClient::Rewards),
        Make("Initializing Hero Handler", &MetaClient::RewardIconSelect),
        Make("Initializing Hero Handler", &MetaClient::RunePictures),
        Make("Initializing Hero Handler", &MetaClient::ClientLinkHandler),
        Make("Initializing Hero Handler", &MetaClient::PlayerBar),
        Make("Initializing Hero Handler", &MetaClient::PlayerInfo),
        Make("Initializing Tutorial Client", &MetaClient::TutorialClient),
        Make("Initializing Tutorial Client", &MetaClient::Intro),
        Make("Initializing Dungeon Client", &MetaClient::DungeonClient),
        Make("Initializing Dungeon Client", &MetaClient::WorldMap),
        Make("Initializing Dungeon Client", &MetaClient::DungeonSelector),
        Make("Initializing Dungeon Client", &MetaClient::DungeonInfo),
        Make("Initializing Dungeon Client", &MetaClient::DungeonEntry),
        Make("Initializing Dungeon Client", &MetaClient::DungeonReward),
        Make("Initializing Dungeon Client", &MetaClient::PvPResult),
        Make("Initializing Dungeon Client", &MetaClient::RewardLeaderboards),
        Make("Initializing Dungeon Client", &MetaClient::GuildBossMilestones),
        Make("Initializing Fusion Client", &MetaClient::Reinforcements),
        Make("Initializing Fusion Client", &MetaClient::HeroCollection),
        Make("Initializing Fusion Client", &MetaClient::PartyEditor),
        Make("Initializing Fusion Client", &MetaClient::HeroInfo),
        Make("Initializing Fusion Client", &MetaClient::FusionClient),
        Make("Initializing Fusion Client", &MetaClient::HeroSkills),
        Make("Initializing Fusion Client", &MetaClient::HeroCodex),
        Make("Initializing Fusion Client", &MetaClient::Awakening),
        Make("Initializing Fusion Client", &MetaClient::SuperiorHeroes),
        Make("Initializing Evolve Client", &MetaClient::EvolveClient),
        Make("Initializing Summon Client", &MetaClient::SummonClient),
        Make("Initializing Inventory Client", &MetaClient::ItemInventory),
        Make("Initializing Rune Screen...", &MetaClient::HeroRunes),
        Make("Initializing Inventory Client", &MetaClient::Workshop),
        Make("Initializing Rune Upgrade Screen...", &MetaClient::RuneUpgrade),
        Make("Initializing Inventory Client", &MetaClient::ChestOpening),
        Make("Initializing Inventory Client", &MetaClient::ChestInfo),
        Make("Initializing Inventory Client", &MetaClient::DailyRewards),
        Make("Initializing Inventory Client", &MetaClient::Inbox),
        Make("Initializing Friends Client", &MetaClient::FriendsClient),
        Make("Initializing Friends Client", &MetaClient::GuildInfo),
        Make("Initializing Friends Client", &MetaClient::GuildCreation),
        Make("Initializing Friends Client", &MetaClient::GuildDonations),
        Make("Initializing Friends Client", &MetaClient::GuildBossMenu),
        Make("Initializing Leaderboard Client", &MetaClient::LeaderboardClient),
        Make("Initializing Achivement Client", &MetaClient::AchievementClient),
        Make("Initializing Daily Quests Client", &MetaClient::DailyQuestsClient),
        Make("Initializing Hero Find Client", &MetaClient::HeroFindClient),
        Make("Initializing Event Client", &MetaClient::EventClient),
        Make("Initializing Event Client", &MetaClient::PortalKeyMenu),
        Make("Initializing Shop Client", &MetaClient::ShopClient),
        Make("Initializing Shop Client", &MetaClient::ShopPurchases),
        Make("Initializing Shop Client", &MetaClient::ShopOffers),
        Make("Initializing Shop Client", &MetaClient::GuildShop),
        Make("Initializing Shop Client", &MetaClient::PvPShop),
        Make("Initializing Shop Client", &MetaClient::SummonTab),
        Make("Initializing PvP Client", &MetaClient::PvPSeason),
        Make("Initializing PvP Client", &MetaClient::PvPOpponents),
        Make("Initializing PvP Client", &MetaClient::BattleLog),
        Make("Initializing PvP Client", &MetaClient::PvPMenu),
        Make("Initializing PvP Client", &MetaClient::Fort),
        Make("Initializing Video Ad Client", &MetaClient::VideoAdClient),
        Make("Initializing Maze Client", &MetaClient::MazeClient),
        Make("Initializing Maze Screen...", &MetaClient::MazeShop),
        Make("Initializing Dynamic Event Client", &MetaClient::DynamicEventClient),
        Make("Initializing Dynamic Event Client", &MetaClient::Liveops),
        Make("Initializing Dynamic Event Client", &MetaClient::MainMenu),
        Make("Initializing Dynamic Event Client", &MetaClient::ChestSlots),
    };
    return steps;
}

}

// Where the picture of one address stands. Request set: it is being downloaded. IsThere: it is in
// the store. Neither: it was not asked for yet or the last attempt failed, and the next call may
// start one.
struct MetaClient::Picture {
    bool IsThere = false;
    std::unique_ptr<Platform::HttpRequest> Request;
    // Those who asked while the picture was not there, in the order they asked.
    std::vector<Action> Waiting;
};

// Makes no controllers: all those members stay null until MakeControllers reaches them.
MetaClient::MetaClient(ClientHandler& hub) : Hub(hub) {}
// Has to be here and not in the header, because destroying the members needs the full classes, and
// only this file includes them all.
MetaClient::~MetaClient() = default;

void MetaClient::RegisterTypes(Platform::Types& types) {
    for (auto& step : Steps())
        if (step.RegisterTypes) step.RegisterTypes(types);
}

// Runs as a routine, so that the start does not hold up a frame until every screen is made.
// Between two frames the later members are still null.
Routine MetaClient::MakeControllers() {
    FrameBudget budget;
    for (auto& step : Steps()) {
        // Set before the constructor runs, so that the bar names the work being done and not the
        // work just finished.
        Hub.LoadingBar->Message(step.Message);
        // A controller joins the list only once it is complete, so a refresh between two frames
        // reaches the finished ones alone.
        controllers.push_back(&step.MakeController(*this));
        // Quick constructors share a frame; the routine pauses only when the time for this one is
        // used up.
        if (budget.IsSpent()) co_yield Nothing;
    }
}

bool MetaClient::IsBeginner() const { return !Hub.Game.Metagame().DungeonEngine->HasFinished(Engine::DungeonId("dung4")); }

// --- what this device remembers, and reports ---

void MetaClient::SetActivityUI(const std::string& activity) {
    if (activity == lastActivity) return;
    // Reports the new activity together with the one before it, so this has to come before
    // lastActivity is overwritten.
    Hub.Game.Callbacks.Metrics().TrackActivityUI(activity, lastActivity);
    lastActivity = activity;
}

std::string MetaClient::TabIdToActivityUI(std::string_view tabId) {
    // Several tabs may lead to one activity: Shop and Summon both count as shop, Guild and Feed
    // both as guild. Names have to match exactly, capitals included.
    static constexpr std::pair<std::string_view, std::string_view> activities[]{
        {"Heroes", "heroes"}, {"Main", "hub"},   {"PVP", "pvp_hub"}, {"Guild", "guild"},    {"Shop", "shop"},       {"Summon", "shop"},
        {"GuildShop", "shop_guild"}, {"PvPShop", "shop_pvp"}, {"Feed", "guild"}, {"Friends", "friends"}, {"Leaderboard", "guild_rankings"}};
    for (auto& [tab, activity] : activities)
        if (tab == tabId) return std::string(activity);
    ClientLog.Warning("invalid tab id {0}", tabId);
    return "";
}

// The player's id comes first, so that players who share a device do not read each other's values:
// key "seen" of player 42 is stored as "42_seen". All Save and Load methods below go through here;
// a change of this form would cut players off from what is already stored.
std::string MetaClient::LocalKey(const std::string& key) const { return Format("{0}_{1}", Hub.Game.Player().Id(), key); }
void MetaClient::SaveLocalString(const std::string& key, const std::string& value) { Hub.Preferences.SetString(LocalKey(key), value); }
std::string MetaClient::LoadLocalString(const std::string& key, const std::string& missing) const {
    return Hub.Preferences.GetString(LocalKey(key), missing);
}
void MetaClient::SaveLocalInt(const std::string& key, int32_t value) { Hub.Preferences.SetInt(LocalKey(key), value); }
int32_t MetaClient::LoadLocalInt(const std::string& key, int32_t missing) const { return Hub.Preferences.GetInt(LocalKey(key), missing); }
// Kept as text through the string methods, so it has to be read back with LoadLocalFloat and not
// with LoadLocalInt.
void MetaClient::SaveLocalFloat(const std::string& key, float value) { SaveLocalString(key, Format("{0}", value)); }
float MetaClient::LoadLocalFloat(const std::string& key) const { return Engine::Str::ToFloat(LoadLocalString(key, "0")); }
// Stored as 1 or 0 in the same place as integers, so a flag and a number must not share a key.
void MetaClient::SaveLocalBool(const std::string& key, bool value) { SaveLocalInt(key, value); }
// The default travels as 1 or 0 too. A stored number other than 1 reads as false.
bool MetaClient::LoadLocalBool(const std::string& key, bool missing) const { return LoadLocalInt(key, missing) == 1; }

// --- pictures from the web ---

bool MetaClient::TryLoadImageFromUrl(const std::string& url, Action loaded) {
    if (url.empty()) return false;
    // Makes the entry at the first request. References into a std::map stay valid when other
    // addresses are added.
    auto& picture = pictures[url];
    // The callback is dropped here, not called: the caller can use the picture at once.
    if (picture.IsThere) return true;
    // Queued before the check for a running request, so that whoever comes second is told as well.
    // If two screens ask for the same address, one download starts, both get false, and both
    // callbacks run when it is done.
    if (loaded) picture.Waiting.push_back(std::move(loaded));
    if (picture.Request) return false;                                      // one download for all who ask meanwhile
    Platform::HttpCall call{.Url = url};
    // The address is captured by value, since the answer comes after this call has returned.
    call.OnDone = [this, url](const Platform::HttpResponse& response) { Hub.Start("LoadImageFromUrl", TakePicture(url, response)); };
    try {
        picture.Request = std::make_unique<Platform::HttpRequest>(Hub.Network, std::move(call));
    } catch (const std::invalid_argument& error) {
        ClientLog.Warning("No picture from {0}: {1}", url, error.what());
        // The request was never stored, so nobody would ever call those who wait. They are let go,
        // and the next call for this address tries afresh.
        picture.Waiting.clear();
    }
    return false;
}

// Takes its parameters by value: a routine lives on after its caller has returned, and references
// to the caller's url and response would dangle after the first pause.
Routine MetaClient::TakePicture(std::string url, Platform::HttpResponse response) {
    co_yield Nothing;                                                       // the request may be ended now
    auto& picture = pictures[url];
    // OnDone was called by this very request, which is why it is destroyed only after the pause
    // above. With it gone, a failed address may be asked for again.
    picture.Request.reset();
    // Taken out of the entry first: a callback may ask for pictures itself and must not change the
    // list being walked. On the failures below the list is simply dropped, so those who wait hear
    // nothing.
    auto waiting = std::exchange(picture.Waiting, {});
    if (!response.IsSuccess()) {
        ClientLog.Warning("No picture from {0}: {1} {2} {3}", url, response.End, response.Status, response.Error);
        co_return;
    }
    try {
        // Stored under its address, which thereby becomes the name of the sprite. A body that
        // cannot be decoded ends as a warning, and IsThere stays false.
        Hub.World.The<Platform::PictureStore>().Add(url, Platform::DecodePicture(response.Body));
    } catch (const std::invalid_argument& error) {
        ClientLog.Warning("No picture from {0}: {1}", url, error.what());
        co_return;
    }
    // Set before the callbacks run, so that one that asks for the same address again gets true
    // instead of starting another download.
    picture.IsThere = true;
    for (auto& call : waiting) call();
}

// One that fails leaves the others as they should be.
static void ForEach(const std::vector<ClientBase*>& controllers, void (*call)(ClientBase&)) {
    // The try is inside the loop, so an exception ends the call to one controller only; it is
    // logged under the name of the actual class.
    for (auto* controller : controllers) try {
        call(*controller);
    } catch (...) { Platform::LogCaught(TypeName(typeid(*controller))); }
}

void MetaClient::RefreshTimers() {
    // Unseen screens are passed over, so a controller cannot count on this call to keep its timers
    // up to date while it is hidden.
    ForEach(controllers, [](auto& controller) { if (controller.IsSeen()) controller.RefreshTimers(); });
}

void MetaClient::RefreshPlayer() {
    // Reaches hidden screens as well, so an override must not take for granted that its screen is
    // open.
    ForEach(controllers, [](auto& controller) { controller.RefreshPlayer(); });
}

}

/*
 * Holds one controller for each screen as a public member, which is how the screens find and open
 * each other, together with the services they share. The members are null after construction;
 * MakeControllers fills them in the order they are declared, and the two refresh methods go to
 * those made so far. Stored values are kept separately for each player on the device, and web
 * pictures are kept by address for as long as this object lives.
 */
#pragma once

#include "client/fwd.h"
#include "core/routine.h"
#include "engine/foundation/ids.h"
#include "platform/scene/signal.h"

#include <map>
#include <string>
#include <vector>

namespace Qor::Platform { struct HttpResponse; }

namespace Qor::Client {

// The controllers of all screens, by name: meta.PortalKeyMenu->Open().
class MetaClient : public Platform::Living {
public:
    explicit MetaClient(ClientHandler& hub);
    ~MetaClient() override;
    // Static, so it needs neither a MetaClient nor any finished controller.
    static void RegisterTypes(Platform::Types& types);                      // of all controllers

    // Only a reference: the handler has to outlive this object.
    ClientHandler& Hub;
    Platform::Signal<> HeroesChanged;                                       // heroes, parties or their values
    Platform::Signal<const Engine::RuneId&> RuneChanged;                    // a rune, or it is gone; empty: several

    // To be run once. It assigns each member and appends to controllers without clearing it, so a
    // second run would replace the objects that the list still points to.
    Routine MakeControllers();                                              // over several frames
    // An exception in one controller is logged and the rest are still refreshed; the same holds
    // for RefreshPlayer.
    void RefreshTimers();                                                   // of those that are seen
    void RefreshPlayer();

    bool IsBeginner() const;                                                // whom the first dungeons still lead: nothing else calls him
    void SetActivityUI(const std::string& activity);                        // reports where the player is, when that changed
    // After it, even the activity reported last is reported again, with an empty one as its
    // predecessor.
    void ForgetActivityUI() { lastActivity.clear(); }                       // the next report counts as a change
    static std::string TabIdToActivityUI(std::string_view tabId);           // the activity's name for a tab; empty with a warning

    // What this device remembers of this player.
    void SaveLocalString(const std::string& key, const std::string& value);
    // The second argument is what comes back when nothing is stored under the key for this player.
    std::string LoadLocalString(const std::string& key, const std::string& missing = "") const;
    void SaveLocalBool(const std::string& key, bool value);
    bool LoadLocalBool(const std::string& key, bool missing = false) const;
    void SaveLocalInt(const std::string& key, int32_t value);
    int32_t LoadLocalInt(const std::string& key, int32_t missing = 0) const;
    void SaveLocalFloat(const std::string& key, float value);
    float LoadLocalFloat(const std::string& key) const;                     // 0 when missing

    // The callback runs at most once, and only after a false. It is not called when true is
    // returned, when url is empty or when the download fails, so a caller should already show
    // something that can stay. It may be left empty to load a picture ahead of its use.
    bool TryLoadImageFromUrl(const std::string& url, Action loaded);        // true: url is a sprite's name now; else loaded follows

    // in the order of the start
    std::unique_ptr<Client::SettingsClient> SettingsClient;
    // Each type is written with Client:: because the member bears the same name and would hide the
    // class. Members are destroyed from the last to the first, so a controller goes before those
    // that its constructor could use.
    std::unique_ptr<Client::DeveloperOptions> DeveloperOptions;
    std::unique_ptr<Client::Navigation> Navigation;
    std::unique_ptr<Client::MenuQueue> MenuQueue;
    std::unique_ptr<Client::Dialogs> Dialogs;
    std::unique_ptr<Client::Rewards> Rewards;
    std::unique_ptr<Client::RewardIconSelect> RewardIconSelect;
    std::unique_ptr<Client::RunePictures> RunePictures;
    std::unique_ptr<Client::ClientLinkHandler> ClientLinkHandler;
    std::unique_ptr<Client::PlayerBar> PlayerBar;
    std::unique_ptr<Client::PlayerInfo> PlayerInfo;
    std::unique_ptr<Client::TutorialClient> TutorialClient;
    std::unique_ptr<Client::Intro> Intro;
    std::unique_ptr<Client::DungeonClient> DungeonClient;
    std::unique_ptr<Client::WorldMap> WorldMap;
    std::unique_ptr<Client::DungeonSelector> DungeonSelector;
    std::unique_ptr<Client::DungeonInfo> DungeonInfo;
    std::unique_ptr<Client::DungeonEntry> DungeonEntry;
    std::unique_ptr<Client::DungeonReward> DungeonReward;
    std::unique_ptr<Client::PvPResult> PvPResult;
    std::unique_ptr<Client::RewardLeaderboards> RewardLeaderboards;
    std::unique_ptr<Client::GuildBossMilestones> GuildBossMilestones;
    std::unique_ptr<Client::Reinforcements> Reinforcements;
    std::unique_ptr<Client::HeroCollection> HeroCollection;
    std::unique_ptr<Client::PartyEditor> PartyEditor;
    std::unique_ptr<Client::HeroInfo> HeroInfo;
    std::unique_ptr<Client::FusionClient> FusionClient;
    std::unique_ptr<Client::HeroSkills> HeroSkills;
    std::unique_ptr<Client::HeroCodex> HeroCodex;
    std::unique_ptr<Client::Awakening> Awakening;
    std::unique_ptr<Client::SuperiorHeroes> SuperiorHeroes;
    std::unique_ptr<Client::EvolveClient> EvolveClient;
    std::unique_ptr<Client::SummonClient> SummonClient;
    std::unique_ptr<Client::ItemInventory> ItemInventory;
    std::unique_ptr<Client::HeroRunes> HeroRunes;
    std::unique_ptr<Client::Workshop> Workshop;
    std::unique_ptr<Client::RuneUpgrade> RuneUpgrade;
    std::unique_ptr<Client::ChestOpening> ChestOpening;
    std::unique_ptr<Client::ChestInfo> ChestInfo;
    std::unique_ptr<Client::DailyRewards> DailyRewards;
    std::unique_ptr<Client::Inbox> Inbox;
    std::unique_ptr<Client::FriendsClient> FriendsClient;
    std::unique_ptr<Client::GuildInfo> GuildInfo;
    std::unique_ptr<Client::GuildCreation> GuildCreation;
    std::unique_ptr<Client::GuildDonations> GuildDonations;
    std::unique_ptr<Client::GuildBossMenu> GuildBossMenu;
    std::unique_ptr<Client::LeaderboardClient> LeaderboardClient;
    std::unique_ptr<Client::AchievementClient> AchievementClient;
    std::unique_ptr<Client::DailyQuestsClient> DailyQuestsClient;
    std::unique_ptr<Client::HeroFindClient> HeroFindClient;
    std::unique_ptr<Client::EventClient> EventClient;
    std::unique_ptr<Client::PortalKeyMenu> PortalKeyMenu;
    std::unique_ptr<Client::ShopClient> ShopClient;
    std::unique_ptr<Client::ShopPurchases> ShopPurchases;
    std::unique_ptr<Client::ShopOffers> ShopOffers;
    std::unique_ptr<Client::GuildShop> GuildShop;
    std::unique_ptr<Client::PvPShop> PvPShop;
    std::unique_ptr<Client::SummonTab> SummonTab;
    std::unique_ptr<Client::PvPSeason> PvPSeason;
    std::unique_ptr<Client::PvPOpponents> PvPOpponents;
    std::unique_ptr<Client::BattleLog> BattleLog;
    std::unique_ptr<Client::PvPMenu> PvPMenu;
    std::unique_ptr<Client::Fort> Fort;
    std::unique_ptr<Client::VideoAdClient> VideoAdClient;
    std::unique_ptr<Client::MazeClient> MazeClient;
    std::unique_ptr<Client::MazeShop> MazeShop;
    std::unique_ptr<Client::DynamicEventClient> DynamicEventClient;
    std::unique_ptr<Client::Liveops> Liveops;
    std::unique_ptr<Client::MainMenu> MainMenu;
    std::unique_ptr<Client::ChestSlots> ChestSlots;
private:
    struct Picture;
    std::string LocalKey(const std::string& key) const;
    Routine TakePicture(std::string url, Platform::HttpResponse response);

    // Points to the objects owned by the members above, in the order they were made. It owns
    // nothing itself and is there so that a refresh can reach them all as ClientBase.
    std::vector<ClientBase*> controllers;
    // Empty before the first report and after ForgetActivityUI.
    std::string lastActivity;
    // Entries are not removed, so a picture once loaded is not downloaded again. They are
    // destroyed before the controllers, and with them the requests still running.
    std::map<std::string, Picture> pictures;                                // from the web, by address
};

}

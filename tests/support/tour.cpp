/*
 * Spells out the taps that lead to the game's screens and cuts that list into parts for separate
 * visits. Small helpers put a shared beginning before the taps of a stop, AllStops holds the stops
 * in their order, and WholeTour groups neighbours of the same player. Both lists are built on
 * first use and then shared unchanged. The order matters, because the stops of the new player each
 * go on from where the last one ended.
 */
#include "tests/support/tour.h"

// The taps come by value, so the copy can be extended in front and handed back: DarkMaze becomes
// StoryButton, DarkMaze. Tour::Go works through the list from first to last.
static std::vector<std::string> OnTheMap(std::vector<std::string> taps) {
    taps.insert(taps.begin(), "StoryButton");
    return taps;
}

// Two optional taps cover no, one or two notices on arrival, since Go skips a step with a question
// mark when it cannot be tapped. An arena stop may be the first of its part to come here, as Fort
// is, which opens the seventh part. PvP-SeasonEnd leaves these taps out and so stays at whatever
// is shown on arrival.
static std::vector<std::string> InTheArena(std::vector<std::string> taps) {     // once its news are read
    taps.insert(taps.begin(), {"Navigation/PVP", "?Notifications/OkButton", "?Notifications/OkButton"});
    return taps;
}

// The first four taps are those of the Reinforcements stop, the fifth goes on from there, and up
// to two questions are answered with yes. These last two are looked for just once, without the
// wait of up to five seconds that an ordinary tap gets.
static const std::vector<std::string> IntoBattle{"StoryButton", "area4", "Map/DungeonSelector/DungeonListItem", "Map/DungeonSelector/GoButton",
                                                 "Reinforcements/QuestButton", "?YesButton", "?YesButton"};
// What follows happens inside the battle: *6 makes up to six moves and stays there, while * alone
// allows 500 and so normally fights to the end.
static std::vector<std::string> InBattle(std::vector<std::string> taps) {
    taps.insert(taps.begin(), IntoBattle.begin(), IntoBattle.end());
    return taps;
}

// Opens a hero from the collection first, so the given taps begin on the hero's own page.
static std::vector<std::string> OfHero(std::vector<std::string> taps) {
    taps.insert(taps.begin(), {"Navigation/Heroes", "PartyPanel/MenuHeroUILayoutPrefab"});
    return taps;
}

static const std::vector<TourStop>& AllStops() {
    // Visit names each picture after its stop, so two stops of one name would overwrite each
    // other's picture in the same folder. Stops of the other players begin at the main menu,
    // because Visit goes back there afterwards. The five of the new player have no way back:
    // PlayerCreation builds on the four before it, so their order is fixed and they must stay in
    // one part.
    static const std::vector<TourStop> stops{
        {"champion", "MainMenu", {}},
        {"champion", "Settings", {"SettingsButton"}},
        {"champion", "Inbox", {"InboxButton"}},
        {"champion", "DailyRewards", {"DailyRewardNotification"}},
        {"champion", "DailyQuests", {"DailyQuestInfo"}},
        {"champion", "DailyQuests-Persistent", {"DailyQuestInfo", "DailyQuests/TabManager/Persistent"}},
        {"champion", "Achievements", {"DailyQuestInfo", "DailyQuests/TabManager/Achievements"}},
        {"champion", "PortalKeyMenu", {"PortalKeysButton"}},
        {"champion", "DynamicEvents", {"DynamicEventButton"}},
        {"champion", "DynamicEvents-Quests", {"DynamicEventButton", "EventList/DynamicEventListItem"}},
        {"champion", "Liveops", {"LiveopsButton"}},
        {"champion", "ChestInfo", {"TimerChestSlot02"}},
        {"champion", "PlayerInfo", {"Overlays/Player"}},
        {"champion", "HeroCodex", {"HeroCodexButton"}},
        {"champion", "HeroCodex-HeroCraft", {"HeroCodexButton", "HeroCodex/TabManager/HeroCraft"}},
        {"champion", "Tinkerer", {"TinkererButton"}},
        {"champion", "Tinkerer-Scrolls", {"TinkererButton", "Tinkerer/TabManager/Scrolls"}},
        {"champion", "Tinkerer-Runes", {"TinkererButton", "Tinkerer/TabManager/Runes"}},
        {"champion", "SuperiorHeroes", {"SuperiorHeroesButton"}},
        {"champion", "Map", {"StoryButton"}},
        {"champion", "Map-Dungeons", OnTheMap({"area4", "Map/DungeonSelector/DungeonListItem"})},
        {"champion", "Events", OnTheMap({"EventPortal"})},
        {"champion", "Events-Dungeons", OnTheMap({"EventPortal", "EventList/Event"})},
        {"champion", "Maze", OnTheMap({"DarkMaze"})},
        {"champion", "Maze-Shop", OnTheMap({"DarkMaze", "Maze/TabManager/Shop"})},
        {"champion", "Maze-Leaderboard", OnTheMap({"DarkMaze", "Maze/TabManager/Leaderboard"})},
        {"champion", "Maze-Stats", OnTheMap({"DarkMaze", "Maze/TabManager/Stats"})},
        {"champion", "GuildBossMenu", OnTheMap({"GuildBoss"})},
        {"champion", "GuildBossMenu-Milestones", OnTheMap({"GuildBoss", "GuildBossMenu/Tabs/MilestoneRewards"})},
        {"champion", "GuildBossMenu-Leaderboard", OnTheMap({"GuildBoss", "GuildBossMenu/Tabs/GuildLeaderboard"})},
        {"champion", "GuildBossMenu-Guild", OnTheMap({"GuildBoss", "GuildBossMenu/Tabs/GuildRewards"})},
        {"champion", "Reinforcements", {"StoryButton", "area4", "Map/DungeonSelector/DungeonListItem", "Map/DungeonSelector/GoButton"}},
        {"champion", "Shop", {"Navigation/Shop"}},
        {"champion", "Shop-Guild", {"Navigation/Shop", "TabManager/GuildShop"}},
        {"champion", "Shop-PvP", {"Navigation/Shop", "TabManager/PvPShop"}},
        {"champion", "Shop-Summon", {"Navigation/Shop", "TabManager/Summon"}},
        {"champion", "HeroCollection", {"Navigation/Heroes"}},
        {"champion", "HeroInfo", {"Navigation/Heroes", "PartyPanel/MenuHeroUILayoutPrefab"}},
        {"champion", "HeroInfo-Skills", {"Navigation/Heroes", "PartyPanel/MenuHeroUILayoutPrefab", "HeroInfo/TabManager/Skills"}},
        {"champion", "HeroInfo-Runes", {"Navigation/Heroes", "PartyPanel/MenuHeroUILayoutPrefab", "HeroInfo/TabManager/Runes"}},
        {"champion", "HeroInfo-Evolve", {"@h14", "HeroInfo/TabManager/Evolve"}},
        {"champion", "HeroFind", {"Navigation/Heroes", "PartyPanel/MenuHeroUILayoutPrefab", "HeroInfo/TabManager/Info", "HeroInfo/FindHeroButton"}},
        {"champion", "PvP-SeasonEnd", {"Navigation/PVP"}},
        {"champion", "PvP", InTheArena({})},
        {"champion", "PvpSeason", InTheArena({"PvPSeasonInfoButton"})},
        {"champion", "Leaderboard", InTheArena({"LeaderboardsButton"})},
        {"champion", "PvpOpponents", InTheArena({"RaidButton"})},
        {"champion", "BattleLog", InTheArena({"BattleLogButton"})},
        {"champion", "Fort", InTheArena({"col/Fort"})},
        {"champion", "Guild", {"Navigation/Guild"}},
        {"champion", "Guild-Friends", {"Navigation/Guild", "FriendsButton"}},
        {"champion", "Guild-Leaderboard", {"Navigation/Guild", "LeaderboardButton"}},
        {"champion", "GuildInfo", {"Navigation/Guild", "GuildHeader"}},
        {"veteran", "MainMenu-Veteran", {}},
        {"veteran", "Guild-Without", {"Navigation/Guild"}},
        {"veteran", "Shop-Veteran", {"Navigation/Shop"}},
        {"apprentice", "HeroInfo-Apprentice", {"Navigation/Heroes", "PartySlots/Slot1"}},      // where he is led first
        {"apprentice", "MainMenu-Apprentice", {"=Tutorials/OKButton"}},
        {"apprentice", "Map-Apprentice", {"StoryButton"}},
        {"apprentice", "HeroCollection-Apprentice", {"Navigation/Heroes"}},
        // What changes something comes last.
        {"champion", "MainMenu-Leader", {"Navigation/Heroes", "Parties/Party2", "Navigation/Main"}},
        {"champion", "HeroCollection-Party", {"Navigation/Heroes", "MainMenuNavigation/MainContent/PartyEditButton"}},
        {"champion", "RuneUpgrade", {"TinkererButton", "Tinkerer/TabManager/Runes", "RunesTab/InventoryButton", "RunesInventory/InventoryList/Rune",
                                     "RuneCard/UpgradeButton"}},
        {"champion", "ChestOpening", {"TimerChestSlot01"}},
        {"champion", "ChestOpening-Summary", {"FreeChestArea", "?ChestOpening/Background", "?ChestOpening/Background", "?ChestOpening/Background",
                                              "?ChestOpening/Background", "?ChestOpening/Background", "?ChestOpening/Background"}},
        {"champion", "HeroSummon", {"Navigation/Shop", "TabManager/Summon", "SummonHonorFreeButton"}},
        {"champion", "HeroFusion", OfHero({"HeroInfo/TabManager/Info", "HeroInfo/LevelUpButton"})},
        {"champion", "AwakenResult", {"@h15", "HeroInfo/TabManager/Skills", "SkillSlots/Slot01", "AwakenPanel/AwakenSkillButton",
                                      "+1 AwakenSacrificePanel/SacrificeList", "AwakenSacrificePanel/AwakenButton",
                                      "=AwakenResult/AcceptButton"}},
        {"champion", "HeroEvolveResult", {"@h14", "HeroInfo/TabManager/Evolve", "EvolvePage/Slot1", "+1 EvolveSacrificePanel/SacrificeList",
                                          "EvolveSacrificePanel/SelectSacrificesButton", "EvolvePage/Slot2", "+2 EvolveSacrificePanel/SacrificeList",
                                          "EvolveSacrificePanel/SelectSacrificesButton", "EvolveButton", "=HeroEvolveResult/OKButton"}},
        {"champion", "SuperiorHeroesResult", {"SuperiorHeroesButton", "ElementTabs/LightButton", "MaterialSlots/Slot1/Hero",
                                              "+2 SuperiorHeroes/SacrificePanel/SacrificeList", "SacrificePanel/SelectSacrificesButton",
                                              "SuperiorHeroes/MaterialSlots/Slot2/Hero", "+3 SuperiorHeroes/SacrificePanel/SacrificeList",
                                              "SacrificePanel/SelectSacrificesButton", "SuperiorHeroes/CraftButton", "YesButton",
                                              "=SuperiorHeroesResult/ConfirmButton"}},
        {"champion", "HeroFusionResult", {"@h8", "HeroInfo/LevelUpButton", "+2 FusePanel/SacrificeHeroes", "FusionButton", "YesButton",
                                          "=HeroFusionResult/OKButton"}},
        {"champion", "SendGuildRequest", {"Navigation/Guild", "GuildFuseRequestButton"}},
        {"champion", "Battle", InBattle({"*6"})},
        {"champion", "Battle-Arena",
         InTheArena({"RaidButton", "OpponentList/OpponentLayout", "GoButton", "Reinforcements/QuestButton", "?YesButton", "*1"})},
        {"champion", "Settings-Battle", InBattle({"*1", "MenuButton/Button"})},
        {"champion", "DungeonReward", InBattle({"*"})},
        {"new", "Intro", {}},
        {"new", "Battle-First", {"ProceedButton", "ProceedButton", "ProceedButton", "ProceedButton", "*3"}},
        {"new", "InitialHeroSelection", {"*"}},
        {"new", "HeroCollection-First", {"InitialHeroSelection/OKButton"}},
        {"new", "PlayerCreation", {"Buttons/PartyEditButton", "+2 MainMenuNavigation/HeroList", "ReadyBar/PartyReadyButton",
                                   "MainMenuNavigation/QuestButton", "*", "LevelUp/OkButton", "DungeonReward/HomeButton"}},
    };
    return stops;
}

// A part holds up to eight neighbouring stops of one player. The 53 champion stops at the top give
// six parts of eight and one of five, veteran and apprentice get one each, the later 16 champion
// stops two, and the new player one: twelve in all.
const std::vector<std::vector<TourStop>>& WholeTour() {
    // The lambda runs once, on the first call, and later calls hand out the same list.
    static const auto tour = [] {
        // Below five this would tear the new player's stops apart, and the second part would begin
        // without what the first had done.
        constexpr size_t longest = 8;
        std::vector<std::vector<TourStop>> parts;
        for (auto& stop : AllStops()) {
            // The order of the tests matters: back() may be asked only once there is a part, and a
            // part gets its first stop right after it is made, so its own back() is there too.
            // Only the last stop is compared, so the champion's later stops open new parts instead
            // of joining the earlier ones.
            if (parts.empty() || parts.back().size() == longest || parts.back().back().Player != stop.Player) parts.emplace_back();
            parts.back().push_back(stop);
        }
        return parts;
    }();
    return tour;
}

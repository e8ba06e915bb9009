#include "tests/support/tour.h"

static const std::vector<std::string> ToTheWorld{"StoryButton", "<DungeonSelector"};

static std::vector<std::string> OnTheMap(std::vector<std::string> taps) {
    taps.insert(taps.begin(), ToTheWorld.begin(), ToTheWorld.end());
    return taps;
}

static std::vector<std::string> InTheArena(std::vector<std::string> taps) {     // once its news are read
    taps.insert(taps.begin(), {"Navigation/PVP", "?Notifications/OkButton", "?Notifications/OkButton"});
    return taps;
}

const std::vector<TourStop>& WholeTour() {
    static const std::vector<TourStop> tour{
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
        {"champion", "Map-World", ToTheWorld},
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
        {"champion", "Reinforcements", {"StoryButton", "?area1", "Map/DungeonSelector/DungeonListItem", "Map/DungeonSelector/GoButton"}},
        {"champion", "Shop", {"Navigation/Shop"}},
        {"champion", "Shop-Guild", {"Navigation/Shop", "TabManager/GuildShop"}},
        {"champion", "Shop-PvP", {"Navigation/Shop", "TabManager/PvPShop"}},
        {"champion", "Shop-Summon", {"Navigation/Shop", "TabManager/Summon"}},
        {"champion", "HeroCollection", {"Navigation/Heroes"}},
        {"champion", "HeroInfo", {"Navigation/Heroes", "PartyPanel/MenuHeroUILayoutPrefab"}},
        {"champion", "HeroInfo-Skills", {"Navigation/Heroes", "PartyPanel/MenuHeroUILayoutPrefab", "HeroInfo/TabManager/Skills"}},
        {"champion", "HeroInfo-Runes", {"Navigation/Heroes", "PartyPanel/MenuHeroUILayoutPrefab", "HeroInfo/TabManager/Runes"}},
        {"champion", "HeroInfo-Evolve", {"Navigation/Heroes", "PartyPanel/MenuHeroUILayoutPrefab", "HeroInfo/TabManager/Evolve"}},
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
        {"apprentice", "MainMenu-Apprentice", {}},
        {"apprentice", "Map-Apprentice", {"?Tutorials/OKButton", "?Tutorials/OKButton", "StoryButton"}},
        {"apprentice", "HeroCollection-Apprentice", {"?Tutorials/OKButton", "?Tutorials/OKButton", "Navigation/Heroes"}},
    };
    return tour;
}

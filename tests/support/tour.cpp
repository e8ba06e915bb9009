#include "tests/support/tour.h"

static const std::vector<std::string> ToTheWorld{"StoryButton", "<DungeonSelector"};

static std::vector<std::string> OnTheMap(std::vector<std::string> taps) {
    taps.insert(taps.begin(), ToTheWorld.begin(), ToTheWorld.end());
    return taps;
}

const std::vector<TourStop>& WholeTour() {
    static const std::vector<TourStop> tour{
        {"champion", "MainMenu", {}},
        {"champion", "Settings", {"SettingsButton"}},
        {"champion", "Inbox", {"InboxButton"}},
        {"champion", "DailyRewards", {"DailyRewardNotification"}},
        {"champion", "DailyQuests", {"DailyQuestInfo"}},
        {"champion", "PortalKeyMenu", {"PortalKeysButton"}},
        {"champion", "DynamicEvents", {"DynamicEventButton"}},
        {"champion", "DynamicEvents-Quests", {"DynamicEventButton", "EventList/DynamicEventListItem"}},
        {"champion", "Liveops", {"LiveopsButton"}},
        {"champion", "ChestInfo", {"TimerChestSlot02"}},
        {"champion", "PlayerInfo", {"Overlays/Player"}},
        {"champion", "HeroCodex", {"HeroCodexButton"}},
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
        {"champion", "PvP", {"Navigation/PVP"}},
        {"champion", "Guild", {"Navigation/Guild"}},
    };
    return tour;
}

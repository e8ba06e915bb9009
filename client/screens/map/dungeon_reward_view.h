/*
 * Binds the objects of the Screens/DungeonReward layout to typed members that the reward screen
 * can fill, show and play. Each link is built from the view itself and a name or path, so a
 * renamed object in the layout must be renamed here too. The members follow the parts of the
 * screen: the common page, the extra card, the maze, player battles and the buttons at the end.
 */
#pragma once

#include "client/screens/map/dungeon_reward.h"
#include "client/ui/lists/layout_behaviours.h"
#include "client/ui/widgets/progress_bar.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"

namespace Qor::Client {

/* ViewOf is a base class and so is constructed before these members, which is why they can take
   *this in their initialisers. */
struct DungeonReward::Parts : Platform::ViewOf<DungeonReward::Parts> {
    using Object = Platform::Object;
    using Text = Platform::Text;
    using Button = Platform::Button;
    using Cue = Platform::Cue;
    template<class T> using Link = Platform::Link<T>;
    static inline const Platform::Strings Of{"Screens/DungeonReward"};
    Link<Platform::Image> Place{*this, "Place"};
    Link<Text> Title{*this, "Title"}, DungeonName{*this, "DungeonName"};
    /* Heroes is given with its parent because MazePartyInfo has a child of the same name, linked
       below as MazeHeroes. */
    Link<Object> Glow{*this, "Glow"}, MainPage{*this, "MainPage"}, Heroes{*this, "MainPage/Heroes"};

    Link<Object> GoldAndExperience{*this, "GoldAndExperience"};
    Link<Text> Rank{*this, "Rank"}, Experience{*this, "Experience"}, ExperienceRequired{*this, "ExperienceRequired"}, Gold{*this, "Gold"};
    Link<ProgressBar> ExperienceMeter{*this, "ExperienceMeter"};
    Link<Object> FoundTitle{*this, "FoundTitle"}, NormalRewards{*this, "NormalRewards"};
    Link<Object> EvolveCurrencies{*this, "EvolveCurrencies"}, EvolveCurrency{*this, "EvolveCurrency"}, PremiumEvolveCurrency{*this, "PremiumEvolveCurrency"};

    Link<Object> ExtraPlace{*this, "ExtraPlace"}, ExtraCard{*this, "ExtraCard"};
    Link<LinkPosition> ExtraCardArrow{*this, "ExtraCard/Arrow"};
    /* Names as common as Button and ProgressBar carry the ExtraCard path, which ties them to this
       card. */
    Link<Button> ExtraCardButton{*this, "ExtraCard/Button"};
    Link<Text> PlaysLeft{*this, "ExtraCard/PlaysLeft"};
    Link<ProgressBar> ExtraCardTime{*this, "ExtraCard/ProgressBar"};

    Link<Object> MazePartyInfo{*this, "MazePartyInfo"}, MazeHeroes{*this, "MazePartyInfo/Heroes"}, MazeLevelBoss{*this, "MazeLevelBoss"},
        MazeLevelBossRewards{*this, "MazeLevelBossRewards"}, MazePartRewards{*this, "MazePartRewards"}, MazeItems{*this, "MazePartRewards/Items"},
        MazeGuildRewards{*this, "MazeGuildRewards"}, MazeLevelFound{*this, "MazeLevelFound"};
    Link<ProgressBar> PartyHealth{*this, "PartyHealth"};
    Cue LevelReward{*this, "MazeLevelReward"}, PartReward{*this, "MazePartReward"}, PartyDead{*this, "MazePartyDead"};

    Link<Object> PvPContent01{*this, "PvPContent01"}, PvPContent02{*this, "PvPContent02"}, MilestoneRewards{*this, "MilestoneRewards"},
        GuildLeaderboard{*this, "GuildLeaderboard"}, PvPLeaderboard{*this, "PvPLeaderboard"};

    Link<Object> SellPlace{*this, "SellPlace"}, SellUI{*this, "SellUI"}, Buttons{*this, "Buttons"};
    /* This text sits inside HomeButton, so hiding that button hides it too. */
    Link<Text> WayOn{*this, "HomeButton/WayOn"};
    Link<Button> HomeButton{*this, "HomeButton"},
        ReplayButton{*this, "ReplayButton"}, NextDungeonButton{*this, "NextDungeonButton"}, Hurry{*this, "PvPSkipRewards"},
        Anywhere{*this, "Anywhere"};
};

}

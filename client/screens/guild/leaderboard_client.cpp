/*
 * Runs the leaderboard window with its lists of guilds, players and friends. Showing the screen
 * asks the engines to load the ranks and sets up the friends and guild lists; the players wait for
 * their tab, or for RefreshTimers. isFilled keeps the guild list from being set up more than once
 * while the screen stays shown, unless a refresh is forced.
 */
#include "client/screens/guild/leaderboard_client.h"

#include "client/screens/guild/friend_list.h"
#include "client/screens/guild/leaderboard_lists.h"
#include "client/shell/ui_screen.h"
#include "client/shell/screen_handler.h"
#include "client/ui/widgets/tabs.h"
#include "engine/game/metagame.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/arena/pvp_engine.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct LeaderboardClient::Parts : ViewOf<LeaderboardClient::Parts> {
    static inline const Strings Of{"Screens/Leaderboard"};
    Link<Button> CloseButton{*this, "CloseButton"};
    Link<TabManager> Tabs{*this, "TabManager"};
    Link<LeaderboardList> GuildList{*this, "GuildList"};
    Link<TournamentLeaderboardList> Players{*this, "PlayerList"};
    Link<FriendList> Friends{*this, "FriendList"};
};

void LeaderboardClient::RegisterTypes(Types& types) {
    RegisterLeaderboardLists(types);
}

LeaderboardClient::LeaderboardClient(MetaClient& client) : ClientBase(client, ScreenType::Leaderboard), parts(Bound<Parts>()) {
    OnBack(*parts->CloseButton, 100, [this] { screens.DisableWindow(); });
    parts->Tabs->OnTabChange.Add(*this, [this](Tab& tab) {
        if (tab.Owner().Name == "Guilds") RefreshGuildLeaderboard(false);
        if (tab.Owner().Name == "Players") parts->Players->Init(true);
    });
    screen->Enabled.Add(*this, [this] {
        metagame.GuildEngine->LoadGuildPvPLeaderboard();
        metagame.PvPEngine->PvPLoadLeaderboard();
        parts->Friends->Init();
        RefreshGuildLeaderboard(false);
    });
    // The next showing sets up the guild list anew.
    screen->Disabled.Add(*this, [this] { isFilled = false; });
}
LeaderboardClient::~LeaderboardClient() = default;

void LeaderboardClient::RefreshTimers() {
    // Tried again while the player list is visible and still empty. Once it has elements this
    // stops, as Init would scroll back to the player's own row.
    if (parts->Players->Owner().Active() && parts->Players->GetElements().empty()) parts->Players->Init(true);     // they may have come
}

void LeaderboardClient::RefreshFriends() { parts->Friends->Refresh(); }

void LeaderboardClient::RefreshGuildLeaderboard(bool force) {
    // force overrides isFilled but not the screen: nothing is filled while it isn't active.
    if (!screen->IsActive() || (isFilled && !force)) return;
    parts->GuildList->Init();
    isFilled = true;
}

}

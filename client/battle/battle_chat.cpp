/*
 * Opens the guild chat over the battle and posts what the player types. Whether it is open is read
 * from the view's root, so Toggle, RefreshFeed and outside callers share one truth.
 */
#include "client/battle/battle_chat.h"

#include "client/battle/battle_screen_view.h"
#include "client/screens/guild/friends_client.h"
#include "client/screens/meta_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/ui/lists/wexl_scroll_rect.h"
#include "client/ui/tap.h"

namespace Qor::Client {

BattleChat::BattleChat(BattleClient& battle) : BattlePart(battle) {
    view.Bind(screen.Chat);
    view.Feed->Get<WexlScrollRect>()->DefaultResetPosition = {0, 0};        // it is read from the end
    OnTap(screen.ChatButton, [this] { Toggle(); });
    OnTap(view.CloseButton, [this] { Toggle(); });
    hub.BackKeys->Add(view.CloseButton, 200);
    view.Input->OnKeyboardDone.Add(*this, [this](const std::string& text) { Post(text); });
}
BattleChat::~BattleChat() = default;

bool BattleChat::IsOpen() const { return view.Root().ActiveSelf(); }

void BattleChat::Toggle() {
    view.Root().SetActive(!IsOpen());
    // IsOpen now gives the new state: after closing there is nothing to do, after opening the feed
    // is built and set to its end.
    if (!IsOpen()) return;
    view.Feed->Init();
    view.Feed->ResetPosition();
}

void BattleChat::RefreshFeed() {
    // A closed feed can be skipped, because Toggle initialises it on the next opening.
    if (!IsOpen()) return;
    view.Feed->Refresh();
    view.Feed->ResetPosition();
}

void BattleChat::Post(const std::string& text) {
    // Finishing with an empty input posts nothing.
    if (text.empty()) return;
    hub.MetaClient->FriendsClient->PostGuildChatMessage(text, false);
    RefreshFeed();
    view.Input->SetText("");
}

}

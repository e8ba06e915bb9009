/*
 * Declares the guild chat that lies over a battle, with the feed, input and close button it is
 * bound to.
 */
#pragma once

#include "client/battle/battle_client.h"
#include "client/screens/guild/guild_feed_list.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"

namespace Qor::Client {

struct BattleChatView : Platform::ViewOf<BattleChatView> {
    static inline const Platform::Strings Of{"Battle/Chat"};
    Platform::Link<GuildFeedList> Feed{*this, "FeedList"};
    Platform::Link<Platform::InputField> Input{*this, "Input"};
    Platform::Link<Platform::Button> CloseButton{*this, "CloseButton"};
};

// The guild chat over a battle.
class BattleChat : public BattlePart {
public:
    explicit BattleChat(BattleClient& battle);
    ~BattleChat() override;

    // Other parts ask this before they call Toggle, which would otherwise open a closed chat.
    bool IsOpen() const;
    void RefreshFeed();
    void Toggle();
private:
    void Post(const std::string& text);
    BattleChatView view;
};

}

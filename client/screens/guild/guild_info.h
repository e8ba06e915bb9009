#pragma once

#include "client/screens/client_base.h"
#include "protocol/fwd.h"

#include <string>

namespace Qor::Client {

// A guild's own page, and the letter to one that asks for it. The leaders change theirs here.
class GuildInfo : public ClientBase {
public:
    using PublicGuild = std::shared_ptr<const Pb::Game::PublicGuildState>;
    explicit GuildInfo(MetaClient& client);
    ~GuildInfo() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenGuildInfoPanel(PublicGuild guild);                             // not during a screen change
    void OpenGuildInfoPanel();                                              // the player's own
    const PublicGuild& Shown() const { return shown; }                      // null while it is closed
    void RefreshCurrentGuildInfo();                                         // whatever is known of it now, and the lists
    void RefreshMembers();
    void JoinGuild(const std::string& guild);
    void RefreshTimers() override;

    void OpenGuildSendJoinRequestScreen(const std::string& guild);          // empty: the player writes its id
    void RefreshGuildSendJoinRequestScreenIfOpen(const std::string& guild); // it has become known
    void HandleGuildJoinResponse(int32_t result);
    void HandleGuildJoinRequestResponse(int32_t result);
private:
    struct Parts;
    struct Letter;
    bool IsOwn() const;
    PublicGuild OwnGuild() const;
    void Close();
    void ShowGuild();
    void ShowSettings(const Pb::Game::GuildState& guild);
    void ShowWaysIn();
    void AskToLeave();
    void Leave();

    void SendLetter();
    void CloseLetter();
    void ShowSending(bool isSending);

    const std::unique_ptr<Parts> parts;
    const std::unique_ptr<Letter> letter;
    PublicGuild shown;
    bool wasMember = false;                                                 // of any guild, when the timers were last refreshed
    std::string letterTo;                                                   // the guild that the letter is for; empty: its id is written
};

}

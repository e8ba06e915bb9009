#pragma once

#include "client/fwd.h"
#include "client/ui/lists/dynamic_scroll_list.h"
#include "client/ui/lists/template_rows.h"
#include "engine/foundation/ids.h"
#include "protocol/fwd.h"

#include <map>

namespace Qor::Client {

// All that the guild and the player's friends have to tell: talk and news, who asks for help, what waits to be collected. Who has
// no guild finds one here. It stands on a <longlist>.
class GuildFeedList : public DynamicScrollList {
public:
    GuildFeedList();
    ~GuildFeedList() override;
    static void RegisterTypes(Platform::Types& types);

    bool ChatOnly = false;                                                  // talk and news alone, and nothing leads out of a battle
    bool DraggedAfterLastView = false;                                      // changes nothing here
    void Init() { Refresh(); }
    void ResetPosition() { ScrollRect().ResetPosition(); }                  // back to its start
    // The row that shows a player's request now; empty when none does.
    Ref<Object> FindFuseRequest(const Engine::PlayerId& requester) const;
    Ref<Object> FindJoinRequest(const Engine::PlayerId& requester) const;

    void Awake() override;
    bool Populate() override;
private:
    template<class T> using Shared = std::shared_ptr<T>;
    using Entry = Shared<Pb::Game::GuildFeedEntry>;
    using MazeBundle = std::vector<Shared<Pb::Game::MazeGuildReward>>;
    struct ChatRow;
    struct JoinRow;
    struct HelpRow;
    struct GuildRow;
    struct LetterRow;
    struct FriendRow;
    struct MazeRow;
    struct Help;

    void AddFeed(int64_t tomorrow);
    void AddSuggestions();
    void AddHelp(int64_t tomorrow);
    void AddRewards();

    void MakeOfferRows();
    void ShowChat(ChatRow& row, const Entry& entry);
    void ShowJoinRequest(JoinRow& row, const Entry& entry);
    void ShowFuseRequest(HelpRow& row, const Shared<Engine::FuseRequest>& request);
    void ShowReviveRequest(HelpRow& row, const Shared<Pb::Game::MazeReviveRequest>& request);
    void ShowHelp(HelpRow& row, const Help& help);
    void ShowGuild(GuildRow& row, const Shared<Pb::Game::PublicGuildState>& guild);
    void ShowLetter(LetterRow& row, const std::string&);
    void ShowFriend(FriendRow& row, const Engine::FriendId& id);
    void ShowMazeRewards(MazeRow& row, const MazeBundle& rewards);
    void CollectExperience();
    void CollectRevived();
    void Collected();

    static void Mark(Object& row, std::string id, int32_t priority, std::string player = "", int64_t time = 0);
    Shared<const Pb::Game::PublicPlayerInfo> InfoOf(const std::string& player, bool ask = false);      // of somebody unknown: an empty one
    void LeadToPlayer(Platform::Button& button, const std::string& player);
    void ShowHero(Object& place, const std::string& hero);
    std::string Localized(std::string_view key) const;
    ClientHandler& Hub() const;
    MetaClient& Meta() const;
    Engine::Metagame& Rules() const;

    template<class Item, class Row> using Kind = std::shared_ptr<TemplateRows<Item, Row>>;
    template<class Item, class Row>
    void Make(Kind<Item, Row>& kind, void (GuildFeedList::*show)(Row&, const Item&), std::string id = Row::Of.front()) {
        kind = std::make_shared<TemplateRows<Item, Row>>(
            *this, [this, show](auto& item, Row& row, int32_t) { (this->*show)(row, item); }, id);
    }
    Kind<Entry, ChatRow> ownTalk, talk, news;
    Kind<Entry, JoinRow> joinRequests;
    Kind<Shared<Engine::FuseRequest>, HelpRow> fuseRequests;
    Kind<Shared<Pb::Game::MazeReviveRequest>, HelpRow> reviveRequests;
    Kind<Shared<Pb::Game::PublicGuildState>, GuildRow> suggestions;
    Kind<std::string, LetterRow> letter;
    Kind<Engine::FriendId, FriendRow> thanks;
    Kind<MazeBundle, MazeRow> mazeRewards;
    std::map<std::string, int64_t> askedAt;                                 // the server, for whom
};

}

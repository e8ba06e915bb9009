#pragma once

#include "core/routine.h"
#include "engine/game/rule_engine.h"
#include "engine/player/party.h"

#include <functional>
#include <set>

namespace Qor::Engine {

// The player's parties: which heroes go into dungeons, against guild bosses and into PvP attacks, and the hero lent to them.
// While a party is edited or created, the changes live in a copy until they are confirmed.
class PartyEngine : public RuleEngine {
public:
    using RuleEngine::RuleEngine;
    static constexpr int32_t MaxPartyCount = 5;

    std::vector<Party>& Parties() { return parties; }                       // of dungeons, guild bosses and PvP attacks
    std::vector<Party>& GetParties(PartyType type);                         // the maze has its own
    std::vector<Party> PartiesCopy() const;                                 // with slots of their own
    int32_t GetCurrentPartyIndex(PartyType type) const;
    Party GetCurrentParty(PartyType type);
    std::vector<HeroId> GetFullParty(PartyType type);                       // with the lent hero, except in the maze
    HeroId PartyFriendHero;                                                 // the lent hero, empty when there is none
    SkillDataId ReinforcementSkill;

    int32_t MaxPartyHeroCount() const;
    int32_t HeroesTotalSize(const std::vector<HeroId>& heroes) const;       // the cost of the owned ones
    int32_t GetCurrentPartyCost(PartyType type);
    std::optional<int32_t> IsPartyMember(PartyType type, const HeroId& hero);       // the first party that has it
    bool IsPartyMember(const HeroId& hero);                                 // of any party, also in the maze
    bool IsPartyLeader(const HeroId& hero);
    bool IsCurrentPartyMember(PartyType type, const HeroId& hero);
    bool IsCurrentPartyLeader(PartyType type, const HeroId& hero);

    // Only in the maze parties are locked and heroes die: false for all other types.
    bool IsInLockedParty(const HeroId& hero, PartyType type = PartyType::Maze);
    bool IsDead(const HeroId& hero, PartyType type = PartyType::Maze);
    bool IsReviving(const HeroId& hero, PartyType type = PartyType::Maze);
    bool IsRevived(const HeroId& hero, PartyType type = PartyType::Maze);

    std::vector<HeroId> OwnedHeroes(const Pb::Game::PartyState& saved) const;       // a slot for each, empty where he has left
    void LoadParties();
    void SaveParties();
    void SetEmptyParty();
    void RefreshLeaderSkills();
    void SetPartyInternal(int32_t party, std::vector<HeroId> heroes, const HeroId& partyFriend, bool save);
    void HandleAction(const SetPartyAction& action);

    void SetPartyIndex(PartyType type, int32_t index, bool sendToServer);
    void ClampPartiesToMaxSize();
    void ClampPartiesToMaxSize(std::vector<Party>& list) const;             // without telling the server
    Party ClampPartyToMaxSize(const Party& party, bool leaveOne) const;
    void SetAllParties(std::vector<Party> parties);
    void LockCurrentMazeParty();

    // --- editing (party_engine_edit.cpp) ---
    struct EditResult {
        bool Success = false;
        int32_t Index = -1;
        std::string Reason, ReasonId;
        template<class Event>
        std::shared_ptr<Event> Report(const HeroId& hero, int32_t slot) const {
            auto event = std::make_shared<Event>();
            event->HeroId = hero;
            event->Index = slot;
            event->Success = Success;
            event->Reason = Reason;
            event->ReasonId = ReasonId;
            return event;
        }
    };
    void BeginPartyEdit(PartyType type);
    void BeginPartyEdit(const Party& party);
    EditResult TryAddToPartyInternal(const HeroId& hero, int32_t index);    // only in the edited copy; -1 for the first free slot
    EditResult TryRemoveFromPartyInternal(const HeroId& hero);
    bool TryAddToParty(PartyType type, const HeroId& hero, int32_t index = -1);
    bool TryRemoveFromParty(PartyType type, const HeroId& hero);
    void ForcePartyLeader(PartyType type);
    void CreateNewParty(PartyType type);
    bool ConfirmParty(PartyType type);
    std::optional<Party>& TemporaryEditParty() { return temporaryEditParty; }
    // Says why the party under edit can't take this place in its list, if it can't. One without heroes goes.
    using PartyTest = std::function<std::string_view(const Party& edited)>;
    std::string_view AcceptEditedParty(std::vector<Party>& list, int32_t index, const PartyTest& whyNot = {});
    int32_t StoreEditedParty(std::vector<Party>& list, int32_t index) const;        // its place in the list; -1 when it has gone
    using PartyReport = void (IMetricsTracker::*)(const EquippedHero&, const std::string& party, int32_t slot);
    void ReportHeroes(const Party& party, int32_t index, PartyReport report) const;

    // --- lent heroes (party_engine_reinforcements.cpp) ---
    FriendId FindFriendWithHero(const HeroId& hero) const;                  // empty when nobody offers it
    Friend* GetFriend(const FriendId& id) const;                            // null when it is nobody's
    Routine AddReinforcementRoutine(const AddReinforcementAction& action);
    Routine RemoveReinforcementRoutine(const RemoveReinforcementAction& action);
    Routine InviteReinforcementRoutine(bool wonDungeon);
    void SetNotifyFriendsFullSeen(bool seen);
private:
    bool ReinforcementLeads() const;
    int32_t& CurrentIndex(PartyType type);
    void ClampIndices();                                                    // to the parties that there are
    Party EmptyParty() const;
    void SendParties(std::optional<std::string> before, int32_t selected, int32_t edited);
    static constexpr PartyType ListedTypes[] = {PartyType::Normal, PartyType::PvP, PartyType::GuildBoss};       // they share one list
    void TrackEditedParty(int32_t edited);

    std::vector<Party> parties;
    std::optional<Party> temporaryEditParty;
    int32_t temporaryEditPartyIndex = -1;
    int32_t currentPartyIndex = 0, currentPvpPartyIndex = 0, currentGuildBossPartyIndex = 0;
    bool creatingNewParty = false;
    std::vector<int32_t> previousIndices;                                   // of the three kinds, while a party is created
    std::set<FriendId> declined;                                            // as friends, in this session: nobody is asked about them again
};

}

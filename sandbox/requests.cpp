/*
 * Turns the bytes of a request into a checked record, the player's new state and the answers to
 * it. TakeRequest finds the handler for the id; that handler, Take, reads the record, stores the
 * state that came with it, and gathers what the Answer overloads and the neighbours have to say.
 * The client has worked out the result itself, so many answers are empty and a few name what they
 * find in its state. A request without an Answer is still taken.
 */
#include "sandbox/requests.h"

#include "core/format.h"
#include "protocol/codec.h"
#include "protocol/messages.h"

#include <stdexcept>

namespace Qor::Sandbox {

using namespace Pb::Messages;
using Pb::Game::PlayerState;

// --- the answers: one each, since a screen waits for it ---

static S2C_GameStartedResponse Answer(const C2S_GameStarted&, const PlayerState&) { return {}; }
static S2C_VerifyConnectionResponse Answer(const C2S_VerifyConnection& request, const PlayerState&) { return {.Index = request.Index}; }

static S2C_SummonResponse Answer(const C2S_SummonHonor&, const PlayerState&) { return {}; }
static S2C_SummonResponse Answer(const C2S_SummonHonorFree&, const PlayerState&) { return {}; }
static S2C_SummonResponse Answer(const C2S_SummonRare&, const PlayerState&) { return {}; }
static S2C_SummonResponse Answer(const C2S_SummonRareFree&, const PlayerState&) { return {}; }
static S2C_SummonResponse Answer(const C2S_SummonGuildShopElement&, const PlayerState&) { return {}; }
static S2C_SummonResponse Answer(const C2S_SummonPvPShopElement&, const PlayerState&) { return {}; }

static S2C_SimulateDungeonResponse Answer(const C2S_SimulateDungeon&, const PlayerState&) { return {}; }

static S2C_AwakenHeroSkillResponse Answer(const C2S_AwakenHeroSkill&, const PlayerState&) { return {}; }
static S2C_CraftHeroResponse Answer(const C2S_CraftHero&, const PlayerState&) { return {}; }
static S2C_CraftSuperiorHeroResponse Answer(const C2S_CraftSuperiorHero&, const PlayerState&) { return {}; }
static S2C_CraftRandomHeroResponse Answer(const C2S_CraftRandomHero&, const PlayerState& player) {
    // This has to be the state after the request, which Take has stored by now; in the one before
    // it the last hero would be an older one.
    auto* collection = player.HeroCollection.get();                         // the client has drawn the hero and put him last
    if (!collection || collection->Heroes.empty() || !collection->Heroes.back()->Value) throw std::runtime_error("Nobody was crafted");
    return {.HeroDataId = collection->Heroes.back()->Value->BaseHeroId};
}

static S2C_CraftRuneResponse Answer(const C2S_CraftRune&, const PlayerState& player) {
    return {.RuneId = player.RunesInCrafting.at(player.RunesInCrafting.size() - 1)->RuneId};
}
static S2C_ResetRuneBonusResponse Answer(const C2S_ResetRuneBonus&, const PlayerState&) { return {}; }
static S2C_ResetRuneResponse Answer(const C2S_ResetRune&, const PlayerState&) { return {}; }

static S2C_DailyQuestClaimResponse Answer(const C2S_DailyQuestClaim& request, const PlayerState&) {
    return {.DailyQuestId = request.DailyQuestId};
}
static S2C_DailyBoostClaimResponse Answer(const C2S_DailyBoostClaim& request, const PlayerState&) {
    return {.DailyBoostId = request.DailyBoostId};
}
static S2C_VoucherClaimResponse Answer(const C2S_VoucherClaim& request, const PlayerState&) { return {.VoucherId = request.VoucherId}; }
static S2C_DynamicEventBuyItemResponse Answer(const C2S_DynamicEventBuyItem&, const PlayerState&) { return {}; }
static S2C_MazeShopBuyResponse Answer(const C2S_MazeShopBuy&, const PlayerState&) { return {}; }

// --- reading ---

template<class Record>
static Record ReadStrictly(std::string_view bytes) {
    auto record = Pb::Read<Record>(bytes);
    // Writing the record again shows what reading has passed over: 40 bytes that come back as 37
    // are refused. Coming back longer is allowed, hence < and not !=.
    if (Pb::Write(record).size() < bytes.size())                            // a text left out is read as an empty one, which adds to it
        throw std::runtime_error(Format("{0} holds more than it may", Record::RecordTable().FullName));
    return record;
}

template<class Request>
static Answers Take(std::string_view record, std::string& playerState, Neighbours& neighbours) {
    auto request = ReadStrictly<Request>(record);
    if constexpr (requires { request.StateBefore; }) {
        // A StateBefore that was sent is only checked. It does not replace the kept state;
        // StateAfter does.
        if (request.StateBefore.IsSet()) ReadStrictly<PlayerState>(request.StateBefore.Get());
        else request.StateBefore = playerState;                             // nothing has changed since the last request
    }
    if constexpr (requires { request.StateAfter; })
        if (request.StateAfter.IsSet()) {
            // Checked before it is stored, so playerState is still the old one if this throws.
            ReadStrictly<PlayerState>(request.StateAfter.Get());
            playerState = request.StateAfter;
        }
    // Parsed only now, so that Answer and the neighbours see the state after the request.
    auto player = Pb::Read<PlayerState>(playerState);
    Answers answers;
    if constexpr (requires { Answer(request, player); }) answers = Say(Answer(request, player));
    // The request's own answer goes in front, then what the neighbours reply to it, then what Meet
    // brings. A request with neither of the first two still gets to Meet.
    if constexpr (requires { neighbours.Take(request, player); }) answers = First(std::move(answers), neighbours.Take(request, player));
    return First(std::move(answers), neighbours.Meet(player));
}

// All the Take functions have one signature, so a single pointer can hold whichever fits. The fold
// compares the id with each type of the list; the pointer stays null if none has it, and if two
// had the same id the later one would win.
template<class... Requests>
static auto Find(uint32_t id, TypeList<Requests...>) {
    Answers (*take)(std::string_view, std::string&, Neighbours&) = nullptr;
    ((Requests::MessageId == id ? void(take = &Take<Requests>) : void()), ...);
    return take;
}

Answers TakeRequest(uint32_t id, std::string_view record, std::string& playerState, Neighbours& neighbours) {
    auto* take = Find(id, Requests());
    if (!take) throw std::runtime_error(Format("There is no request {0:X2}", id));
    return take(record, playerState, neighbours);
}

// Keeps what follows the last dot: a.b.C2S_TuneRune becomes C2S_TuneRune. Without a dot rfind
// gives npos, and npos + 1 is 0, which keeps the whole name. An unknown id comes back as its
// number.
std::string MessageName(uint32_t id) {
    auto* record = Pb::FindMessage(id);
    return record ? std::string(record->FullName.substr(record->FullName.rfind('.') + 1)) : Format("{0}", id);
}

}

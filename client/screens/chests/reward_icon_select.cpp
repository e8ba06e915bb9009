/*
 * Plays rewards as a queue of pieces that appear one after the other. Instantiate plays the sound
 * or starts the particles, turns the reward into pieces and starts a routine if none is running; a
 * reward that arrives meanwhile only lengthens the queue. ShowAll takes pieces from the front
 * until none is left and then destroys its view.
 */
#include "client/screens/chests/reward_icon_select.h"

#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/visuals/reward_flights.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"
#include "protocol/game.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;
using Pb::Game::DynamicEventPointsReward, Pb::Game::QuestPoints;

struct RewardIconSelect::Parts : ViewOf<RewardIconSelect::Parts> {
    static inline const Strings Of{"Rewards/Flight", "Rewards/Purchase"};
    Links<Object> Slots{*this, "Slot*"};                                    // two that take turns
};
RewardIconSelect::RewardIconSelect(MetaClient& client) : ClientBase(client) {}
RewardIconSelect::~RewardIconSelect() = default;

static void JoinPoints(RewardData& reward) {                                // those of an event fly in together
    for (auto& points : reward.DynamicEventPoints) {
        int64_t sum = 0;
        for (auto& record : points->Points) sum += record->Amount;
        // The reward is a copy, but its points are shared pointers, so a fresh record takes the
        // sum; changing the old one would alter the caller's reward. Amounts of 5, 10 and 20
        // become one of 35.
        points = std::make_shared<DynamicEventPointsReward>(*points);
        points->Points = {std::make_shared<QuestPoints>(QuestPoints{.Amount = sum})};
    }
}

void RewardIconSelect::Add(RewardData reward, bool isPurchase) {
    using Kind = decltype(RewardItem::Kind);
    reward.ChestId = {};                                                    // it opens by itself
    JoinPoints(reward);
    auto items = meta.Rewards->ItemsOf(reward);
    std::ranges::stable_sort(items, {}, &RewardItem::Kind);
    for (auto& item : items) {
        bool isSingle = item.Kind == Kind::Item || item.Kind == Kind::Hero || item.Kind == Kind::Rune;   // each has its own turn
        bool isGood = isPurchase && (item.Kind == Kind::RuneStone || item.Kind == Kind::PortalKey);
        // Three copies of a hero become three pieces without a number; 500 gold stays one piece
        // that says 500.
        auto turns = isSingle ? item.Count : 1;
        if (isSingle || isGood) item.Count = 0;
        pieces.insert(pieces.end(), size_t(turns), item);
    }
}

void RewardIconSelect::Instantiate(const RewardData& reward, bool isPurchase) {
    if (isPurchase) CreateParticles(reward);                                // the shops have sounds of their own
    else world.The<Audio>().Play("UIReward", {.Variation = "Small"});
    Add(reward, isPurchase);
    if (!showing && !pieces.empty()) showing = hub.Start("Reward", ShowAll(isPurchase));
}

Routine RewardIconSelect::ShowAll(bool isPurchase) {
    constexpr float each = 0.8f, last = 1.6f;
    Parts parts;
    parts.Bind(world.The<Content>().Make(Parts::Of[isPurchase], hub.DialogCanvas));
    for (size_t turn = 0; !pieces.empty(); turn++) {
        auto piece = std::move(pieces.front());
        pieces.pop_front();
        // Turns 0, 2 and 4 use the first slot, 1, 3 and 5 the second, so the piece before stays in
        // place while the new one appears.
        auto &slot = parts.Slots[turn % 2], &other = parts.Slots[(turn + 1) % 2];
        slot.SetActive(true);
        ShowPiece(slot, piece);
        slot.GetOrAdd<Animator>().SetTrigger("Appear");
        if (turn > 0) other.GetOrAdd<Animator>().SetTrigger("Bump");
        co_yield WaitSeconds(each);
        // Only the last piece waits here, up to 1.6 seconds more; a reward added meanwhile fills
        // the queue and ends the wait, and the same loop goes on with it.
        for (float left = last; left > 0 && pieces.empty(); left -= world.Time.Delta) co_yield Nothing;
    }
    parts.Root().Destroy();
}

void RewardIconSelect::ShowPiece(Object& slot, const RewardItem& piece) {
    constexpr float portrait = 1.6f;                                        // heroes are shown larger than things
    auto& icon = *slot.Search("Icon");
    auto place = icon.Place();
    // Set back to 1 for things, since the slot may have held a hero two turns ago.
    place.Scale = piece.Hero.IsEmpty() ? 1 : portrait;
    icon.SetPlace(place);
    meta.Rewards->ShowPicture(icon, piece);
    slot.Search("Amount")->GetOrAdd<Text>().SetText(piece.Count > 0 ? Format("{0}", piece.Count) : "");
    slot.Search("Name")->GetOrAdd<Text>().SetText(meta.Rewards->Caption(piece));
}

void RewardIconSelect::CreateParticles(const RewardData& reward) {
    // Each step includes its upper bound: 300 gems give 10, 301 give 14, 1000 still 14 and 7001
    // give 20. The energies below pass their amount itself.
    int32_t gems = reward.Gems > 7000 ? 20 : reward.Gems > 1000 ? 18 : reward.Gems > 300 ? 14 : 10;
    if (reward.Gems > 0) InstantiateFlight(hub, "Effects/GemRewardFxLarge", "GemsGroup/Icon", gems);
    if (reward.PvPEnergy > 0) InstantiateFlight(hub, "Effects/PVPIconFx", "PlayerInfo/Player", reward.PvPEnergy);
    if (reward.GuildBossEnergy > 0) InstantiateFlight(hub, "Effects/DarkEnergyFx", "PlayerInfo/Player", reward.GuildBossEnergy);
}

}

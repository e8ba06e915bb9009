/*
 * Puts runes on heroes and takes them off again, in two stages. The Try routines yield a question
 * about the rune's removal cost, and the call attached to it runs EquipRune or UnequipRune after
 * the player has answered. Those two look everything up again, check it, make the change through
 * RuneEngine and send it together with the player's state from before. They post a result event on
 * success and on failure, and also return the success, which lets a replacement chain a removal
 * and a second attempt.
 */
#include "engine/config/rune_data.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/runes/rune_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- questions before it is done ---

static int32_t RemovalCost(const Rune& rune) { return rune.RuneRarityGlobals().RemoveCost; }

Routine InventoryEngine::TryEquipRune(const TryEquipRuneAction& action) {
    auto chosen = player.GetCollectedRune(action.RuneId);
    // A rune that isn't found asks with a cost of 0, and EquipRune then reports it as gone.
    auto question = Info("Rune.Bind", {chosen ? RemovalCost(*chosen) : 0});
    question->Calls.push_back([this, rune = action.RuneId, hero = action.HeroId] { EquipRune(rune, hero); });
    co_yield question;
}

Routine InventoryEngine::TryUnequipRune(const TryUnequipRuneAction& action) {
    auto rune = player.GetCollectedRune(action.RuneId);
    if (!rune) {
        // With no such rune this ends in the "is gone" branch, before any gold is touched.
        UnequipRune(action.RuneId, action.HeroId, true, false);             // says why not
        co_return;
    }
    int32_t cost = RemovalCost(*rune);
    auto question = Info("Rune.Unbind", {cost, cost});
    question->Calls.push_back([this, rune = action.RuneId, hero = action.HeroId] { UnequipRune(rune, hero, true, false); });
    co_yield question;
}

// --- doing it ---

// A rune in the way is taken out first, if the player pays for that.
bool InventoryEngine::EquipRune(const RuneId& id, const HeroId& heroId) {
    auto rune = player.GetCollectedRune(id);
    auto* hero = metagame.HeroEngine->TryGetHero(heroId);
    auto result = std::make_shared<EquipRuneEvent>();
    result->RuneId = id;
    if (!rune || !hero) {                                                   // sold while the player was asked
        result->Reason = Format("Rune {0} or hero {1} is gone", id, heroId);
    } else if (rune->Slot < 0 || rune->Slot >= Hero::RuneSlots) {
        result->Reason = Format("Invalid slot '{0}'", rune->Slot);
    } else if (rune->IsEquipped()) {
        result->Reason = Format("Rune is already equipped on hero {0}!", rune->EquippedHeroId());
    } else {
        auto scope = callbacks.UseTrackingInstance(TrackingInstance::equip_rune);
        if (auto held = hero->GetRuneInSlot(rune->Slot)) {
            int32_t cost = RemovalCost(*held);
            auto warning = Info("Rune_ReplaceExistingWarning", {cost, cost});
            // This attempt ends as a failure, and the swap is left to the warning's call. There
            // the old rune comes out first, so that the second EquipRune finds the slot free. If
            // the gold doesn't suffice, UnequipRune returns false and the hero keeps the old rune.
            warning->Calls.push_back([this, id, heroId, old = held->Id()] {
                if (UnequipRune(old, heroId, true, true)) EquipRune(id, heroId);
            });
            Post(warning);
            result->Reason = Format("Slot {0} already has a rune ({1})! Replace?", rune->Slot, held->Id());
        } else {
            auto before = player.StateBefore();
            // Read before the rune goes in, so that RuneSetActivated is true just for the rune
            // that completes a set: inactive before and active after gives true, active before
            // gives false.
            bool wasActive = RuneUtils::IsRuneSetActive(hero->Runes(), *rune);
            metagame.RuneEngine->EquipRune(id, heroId);
            result->RuneSetActivated = !wasActive && RuneUtils::IsRuneSetActive(hero->Runes(), *rune);
            Pb::Messages::C2S_RuneEquip request;
            request.RuneId = id.StringValue();
            request.HeroId = heroId.StringValue();
            SendChange(std::move(before), std::move(request));
            result->Success = true;
            result->Reason = Format("Succesfully equipped hero {0} with rune {1}", heroId, id);
        }
    }
    Post(result);
    return result->Success;
}

bool InventoryEngine::UnequipRune(const RuneId& id, const HeroId& heroId, bool requireGold, bool replace) {
    auto rune = player.GetCollectedRune(id);
    auto result = std::make_shared<UnequipRuneEvent>();
    result->RuneId = id;
    result->Slot = rune ? rune->Slot : -1;
    result->Replace = replace;
    if (!rune) {
        result->Reason = Format("Rune {0} is gone", id);
    } else if (!rune->IsEquipped()) {
        result->Reason = "Rune is already unequipped!";
    } else {
        auto scope = callbacks.UseTrackingInstanceIfNotActive(TrackingInstance::unequip_rune);
        auto before = player.StateBefore();
        int32_t cost = RemovalCost(*rune);
        // Looked up while the rune still names its hero, which it needs to be equipped for.
        auto& kind = metagame.HeroEngine->GetHero(rune->EquippedHeroId()).HeroDataId;
        // The state was saved before the gold is taken, so payment and removal go out as one
        // change. When requireGold is false, the short circuit skips the payment.
        if (requireGold && !player.TryConsumeGold(cost, {TrackingSource::rune_menu, "unequip_rune", kind.StringValue(), TargetCategory::card})) {
            Refuse("NotEnoughGold", {cost, player.Gold()});
            result->Reason = "Not enough gold!";
            result->ReasonId = "NotEnoughGold";
        } else {
            metagame.RuneEngine->UnequipRune(id);
            Pb::Messages::C2S_RuneUnEquip request;
            request.RuneId = id.StringValue();
            request.HeroId = heroId.StringValue();
            request.RequireGold = requireGold;
            SendChange(std::move(before), std::move(request));
            result->Success = true;
            result->Reason = Format("Succesfully unequipped rune {0} from hero {1}!", id, heroId);
        }
    }
    Post(result);
    return result->Success;
}

}

/*
 * Opens chests of the different kinds and tells the screens about it. The player's state changes
 * at once, but for timer, free and grand chests the event is held back: it waits in a Held until
 * ProcessAction gets the server's response and Release yields it. Star and shop chests post their
 * event directly, and a reward chest's event goes back to the caller. Where a chest is created
 * here, its number comes from the player's running count, and it must exist before
 * player.OpenChest.
 */
#include "core/log.h"
#include "core/type_name.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

template<class Request>
static Request About(const Chest& chest, std::shared_ptr<Pb::Game::Timestamp> time) {
    Request request;
    request.ChestId = chest.IdNumber;
    request.Time = std::move(time);
    return request;
}

// The defaults are read from a fresh Event, so each event type keeps its own back screen and tab
// when the caller names none.
template<class Event>
static std::shared_ptr<Event> OpeningOf(const ChestId& chest, ScreenType backScreen = Event().BackScreen, int32_t tab = Event().TabIndex) {
    auto event = std::make_shared<Event>();
    event->ChestId = chest;
    event->Success = true;
    event->BackScreen = backScreen;
    event->TabIndex = tab;
    return event;
}

// Unlike OpeningOf, this does not touch Success, which stays at the event's default.
template<class Event>
static std::shared_ptr<Event> FailedOpening(std::string reason, std::string reasonId) {
    auto event = std::make_shared<Event>();
    event->Reason = std::move(reason);
    event->ReasonId = std::move(reasonId);
    return event;
}

// --- chests that take time ---

Routine InventoryEngine::UnlockChestRoutine(ChestId id) {
    // The id is passed by value because this is a coroutine: it may still run when a reference
    // from its caller would have ended.
    auto& chest = GetChest(id);
    auto before = player.StateBefore();
    chest.Unlock();
    SendChange(std::move(before), About<Pb::Messages::C2S_TimerChestUnlocked>(chest, Now()));
    auto unlocked = std::make_shared<UnlockTimerChestEvent>();
    unlocked->ChestId = id;
    co_yield unlocked;
}

bool InventoryEngine::PayToOpen(const Chest& chest, const std::function<void()>& retry) {
    int32_t cost = GetChestOpenCost(chest.Id());
    EngineLog.Debug("Opening timer chest with gems! {0} {1}", chest.Id(), cost);
    if (player.TryConsumeGems(cost, {TrackingSource::hub, "chest_open_now", chest.ChestData.Id.StringValue(), TargetCategory::chest})) return true;
    EngineLog.Debug("Not enough gems to open timer chest with gems! {0} {1}", chest.Id(), cost);
    // The shop gets the retry, which calls OpenTimerChest again with the same arguments. Nothing
    // has been paid or opened at this point.
    metagame.ShopEngine->AskForGems(cost, retry);
    return false;
}

// The first chest of several that unlock at once is the one which would have done so anyway; the main menu marks the others.
void InventoryEngine::RememberNormalUnlock(const Chest& chest, const std::vector<ChestId>& unlocking) {
    auto key = Format("{0}_NormalUnlockChestId", player.Id());
    auto stored = callbacks.PreferencesGetString(key);
    // The stored chest keeps its place as long as it is among those unlocking. If 7 is stored and
    // 7 and 9 are unlocking, nothing is written; if 4 is stored, the new chest replaces it. The
    // key contains the player's id, so players on one device don't share it.
    bool isTaken = !stored.empty() && std::ranges::find(unlocking, ChestId(stored)) != unlocking.end();
    if (!isTaken) callbacks.PreferencesSetString(key, chest.Id().StringValue());
}

// An unlocked chest opens. One that unlocks, or can't because others do, opens for gems. Any other begins to unlock.
InventoryEngine::TimerChestStep InventoryEngine::AdvanceTimerChest(Chest& chest, std::vector<ChestId>& unlocking, const std::function<void()>& retry) {
    // Taken before PayToOpen, so that the change sent for an opened chest includes the gems spent
    // on it.
    auto before = player.StateBefore();
    auto status = chest.ChestStatus();
    if (status == ChestStatus::Locked) {
        // Copied before BeginUnlock, so the list holds the chests that were unlocking before this
        // one. It is the list of the caller's event and is filled for a locked chest only.
        unlocking = player.UnlockingChests();
        if (!player.IsChestUnlocking()) {
            EngineLog.Debug("Starting to unlock timer chest {0}", chest.Id());
            chest.BeginUnlock();
            SendChange(std::move(before), About<Pb::Messages::C2S_TimerChestUnlock>(chest, Now()));
            RememberNormalUnlock(chest, unlocking);
            return TimerChestStep::Unlocking;
        }
    }
    // Covers both a chest that is still unlocking and a locked one that could not begin. An
    // unlocked chest skips PayToOpen altogether.
    bool isExpedited = status != ChestStatus::Unlocked;
    if (isExpedited && !PayToOpen(chest, retry)) return TimerChestStep::NotEnoughGems;
    player.OpenChest(chest, isExpedited);
    SendChange(std::move(before), About<Pb::Messages::C2S_TimerChestOpen>(chest, Now()));
    return TimerChestStep::Opened;
}

void InventoryEngine::OpenTimerChest(const ChestId& id, ScreenType backScreen, int32_t tab, std::function<void()> callback) {
    if (heldTimerChest.Opened) {                                            // one answer at a time: another touch, or gems bought for another chest
        if (callback) callback();
        return;
    }
    auto& chest = GetChest(id);
    EngineLog.Debug("Opening timer chest {0} status {1}", id, chest.ChestStatus());
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::timer_chest_open);
    auto opened = OpeningOf<OpenTimerChestEvent>(id, backScreen, std::max(0, tab));
    // The lambda may run long after this method has returned, so it captures by value. Its copy of
    // the callback also leaves the original free to be moved into the held entry. A retry starts
    // from the top and passes the check for a waiting chest again.
    auto step = AdvanceTimerChest(chest, opened->UnlockingChestIds, [this, id, backScreen, tab, callback] { OpenTimerChest(id, backScreen, tab, callback); });
    if (step == TimerChestStep::Opened) {
        // The same two settings from which BoostChest makes its extra: a percentage of the gold or
        // a pool to draw from.
        opened->AdBoostAvailable = chest.ChestData.AdGoldPercentage > 0 || !chest.ChestData.AdPool.IsEmpty();
        // From here on the callback belongs to the held entry and runs in Release. In the other
        // outcomes it runs before this method ends.
        heldTimerChest = {std::move(opened), std::move(callback)};
        return;
    }
    // OpeningOf has set Success, which is right for an opened chest only. When the chest has just
    // begun to unlock, no reason is filled in, and the event carries the list of the others
    // unlocking.
    opened->Success = false;
    if (step == TimerChestStep::NotEnoughGems) {
        opened->Reason = "Not enough gems to unlock the chest!";
        opened->ReasonId = "NotEnoughGems";
    }
    if (callback) callback();
    Post(std::move(opened));
}

// --- free chests, and those for keys and stars ---

// Asked before anything is given for it.
static bool Exists(const QorConfig& conf, const ChestDataId& kind) {
    if (conf.chests.Contains(kind)) return true;
    EngineLog.Error("Nobody can open a chest of the unknown kind '{0}'!", kind);
    return false;
}

void InventoryEngine::OpenFreeChest(std::function<void()> callback) {
    auto before = player.StateBefore();
    // Has to be read before TryConsumeFreeChest lowers the count.
    bool wasFull = player.FreeChestCount() == conf.globals->FreeChestMax;
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::free_chest_open);
    auto& ofLevel = player.CurrentPlayerProgressionData().FreeChestId;
    auto& kind = ofLevel.IsEmpty() ? conf.globals->FreeChestDataId : ofLevel;
    // The order matters: the kind is checked first, because TryConsumeFreeChest already takes a
    // free chest from the player.
    if (!Exists(conf, kind) || !player.TryConsumeFreeChest()) {
        if (callback) callback();
        return Post(FailedOpening<OpenFreeChestEvent>("No free chests to open!", "Chest.NoFreeChests"));
    }
    auto chest = CreateChest(player.IncrementAndGetRunningChestId(), kind);
    player.OpenChest(GetChest(chest), false);
    auto now = Now();
    // The time is set only when the store was full. With a maximum of 2, going from 2 to 1 starts
    // the wait now, while going from 1 to 0 leaves the running wait as it is.
    if (wasFull) player.SetFreeChestUpdatedTimestamp(clock.Time());         // the next one comes from here on
    Pb::Messages::C2S_FreeChestClaim request;
    request.Time = now;
    SendChange(std::move(before), std::move(request));
    heldFreeChest = {OpeningOf<OpenFreeChestEvent>(chest), std::move(callback)};
}

void InventoryEngine::OpenGrandChest(std::function<void()> callback) {
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::grand_chest_open);
    auto& ofLevel = player.CurrentPlayerProgressionData().GrandChestId;
    auto& kind = ofLevel.IsEmpty() ? conf.globals->GrandChestDataId : ofLevel;
    bool hasKeys = player.GrandChestKeyCount() >= conf.globals->GrandChestKeyRequirement;
    // Just the lack of keys is shown as a refusal. An unknown kind is logged by Exists, and both
    // end in the same failed event.
    if (!hasKeys) Refuse("Chest.NotEnoughKeys");
    if (!hasKeys || !Exists(conf, kind)) {
        if (callback) callback();
        return Post(FailedOpening<OpenGrandChestEvent>("Not enough keys to open grand chest!", "Chest.NotEnoughKeys"));
    }
    // Taken once the checks are done and before the running chest number goes up, so that the new
    // number is part of the change.
    auto before = player.StateBefore();
    auto chest = CreateChest(player.IncrementAndGetRunningChestId(), kind);
    player.OpenChest(GetChest(chest), false);
    Pb::Messages::C2S_GrandChestClaim request;
    request.Time = Now();
    SendChange(std::move(before), std::move(request));
    heldGrandChest = {OpeningOf<OpenGrandChestEvent>(chest), std::move(callback)};
}

bool InventoryEngine::TryOpenStarChest() {
    std::shared_ptr<OpenStarChestEvent> opened;
    auto kind = AtOrLast(conf.globals->StarChestIds, player.StarChestsClaimedCount());
    bool hasStars = metagame.DungeonEngine->GetMapStarCount() >= metagame.DungeonEngine->GetRequiredMapStarCount();
    if (!hasStars) Refuse("Chest.NotEnoughStars");
    if (!hasStars || !Exists(conf, kind)) {
        opened = FailedOpening<OpenStarChestEvent>("Not enough stars to open star chest!", "Chest.NotEnoughStars");
    } else {
        auto scope = callbacks.UseTrackingInstance(TrackingInstance::star_chest_open);
        auto before = player.StateBefore();
        auto chest = CreateChest(player.IncrementAndGetRunningChestId(), kind);
        player.OpenChest(GetChest(chest), false);
        SendChange(std::move(before), Pb::Messages::C2S_StarChestClaim());
        opened = OpeningOf<OpenStarChestEvent>(chest);
    }
    // Set for success and failure alike, in place of the event's default.
    opened->BackScreen = ScreenType::Map;
    // Passed as a copy of the pointer, not moved, because Success is still read for the return
    // value.
    Post(opened);
    return opened->Success;
}

// --- chests that come with something else, which also tells the server ---

void InventoryEngine::OpenShopChest(const ChestId& chest, ScreenType backScreen, int32_t tab) {
    // The chest must have been created before, as GetChest throws for an unknown id. No request is
    // sent from here.
    player.OpenChest(GetChest(chest), false);
    Post(OpeningOf<OpenShopChestEvent>(chest, backScreen, std::max(0, tab)));
}

std::shared_ptr<OpenRewardChestEvent> InventoryEngine::OpenRewardChest(const ChestDataId& kind, ScreenType backScreen, int32_t tab) {
    auto chest = CreateChest(player.IncrementAndGetRunningChestId(), kind);
    // An unknown kind gives an empty id, for which GetChest would throw. Callers have to expect
    // null before they post the event.
    if (chest.IsEmpty()) return nullptr;
    player.OpenChest(GetChest(chest), false);
    return OpeningOf<OpenRewardChestEvent>(chest, backScreen, tab);
}

// --- the server's answers: after a broken line one may come once more, when nobody waits for it ---

template<class Event, class Response>
Routine InventoryEngine::Release(Held<Event>& held, const Response& response) {
    // Both parts are taken out before the callback runs and the event is yielded. The entry is
    // then free, so the callback can open the next chest without being turned away by
    // OpenTimerChest.
    auto opened = std::exchange(held.Opened, nullptr);
    auto done = std::exchange(held.Done, nullptr);
    if (!opened) {
        EngineLog.Debug("Received {0} but pending event is not {1}!", TypeName(typeid(Response)), TypeName(typeid(Event)));
        co_return;
    }
    opened->DynamicEventPointsReward = response.DynamicEventPointsReward;
    // The callback runs before the event goes out, the same order as in OpenTimerChest when
    // nothing is held.
    if (done) done();
    co_yield opened;
}

Routine InventoryEngine::OpenTimerChestResponse(const Engine::OpenTimerChestResponse& action) {
    // An answer for another chest leaves the held one waiting: with 7 held, an answer for 5 is
    // only logged. If nothing is held, Release deals with it.
    if (heldTimerChest.Opened && heldTimerChest.Opened->ChestId != action.ChestId) {
        EngineLog.Debug("Received OpenTimerChestResponse but chest id doesn't match! Pending: {0} - Response: {1}", heldTimerChest.Opened->ChestId,
                        action.ChestId);
        co_return;
    }
    co_await Release(heldTimerChest, action);
}

static Routine NothingLeftToDo() { co_return; }

// The routines returned keep a reference to the action or response, so the caller must keep the
// action alive until the routine has finished. An action of another type gets a routine that ends
// at once, which spares the caller a special case.
Routine InventoryEngine::ProcessAction(const InventoryAction& action) {
    if (auto* equip = dynamic_cast<const TryEquipRuneAction*>(&action)) return TryEquipRune(*equip);
    if (auto* unequip = dynamic_cast<const TryUnequipRuneAction*>(&action)) return TryUnequipRune(*unequip);
    if (auto* timer = dynamic_cast<const Engine::OpenTimerChestResponse*>(&action)) return OpenTimerChestResponse(*timer);
    if (auto* free = dynamic_cast<const OpenFreeChestResponse*>(&action)) return Release(heldFreeChest, *free);
    if (auto* grand = dynamic_cast<const OpenGrandChestResponse*>(&action)) return Release(heldGrandChest, *grand);
    return NothingLeftToDo();
}

}

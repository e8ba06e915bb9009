#include "engine/battle/battle_engine.h"
#include "engine/battle/player_turn.h"
#include "engine/battle/room.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/globals.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_actions.h"
#include "engine/messages/battle_events.h"
#include "engine/player/player.h"
#include "engine/rules/events/achievement_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/shop/shop_engine.h"
#include "protocol/messages.h"

#include <algorithm>

namespace Qor::Engine {

// For a button: makes the move when it is called. It may outlive the battle.
template<class Action>
static std::function<void()> Sends(BattleEngine& battle, int32_t roomIndex = 0) {
    return [battle = battle.weak_from_this(), roomIndex] {
        auto running = battle.lock();
        if (!running) return;
        auto action = std::make_shared<Action>();
        action->RoomIndex = roomIndex;
        running->SendAction(std::move(action));
    };
}

// The slide of a won room, until the player has closed it. It is shown as long as the next dungeon has not been finished.
Routine Room::DungeonWin() {
    if (Data.WinSlideId.IsEmpty()) co_return;
    auto& next = battle.DungeonData.NextDungeonId;
    auto* nextDungeon = next.IsEmpty() ? nullptr : battle.Metagame.DungeonEngine->GetDungeon(next);
    if (nextDungeon && nextDungeon->IsFinished()) co_return;

    auto closed = std::make_shared<bool>(false);
    auto slide = std::make_shared<BattleSlideEvent>();
    slide->SlideId = Data.WinSlideId;
    slide->DisableCalls.push_back([closed] { *closed = true; });
    slide->ForceCalls = true;
    slide->HideHeroes = FinalRoom;
    slide->PrerequisiteEvents = {typeid(StandEvent), typeid(SpellCastEvent)};
    battle.Events.Post(std::move(slide));
    while (!*closed) co_yield Nothing;
}

// --- the party has fallen: go on for gems, or lose the dungeon ---

// Each continue of a run costs the next price; the last one repeats.
static const std::vector<int32_t>& ContinuePrices(const BattleEngine& battle) {
    auto& globals = *battle.Conf.globals;
    return battle.IsGuildBossDungeon() ? globals.DungeonContinueGemCostGB : globals.DungeonContinueGemCost;
}
static int32_t ContinuePrice(const BattleEngine& battle) { return AtOrLast(ContinuePrices(battle), battle.ContinuesUsed); }

static std::shared_ptr<BattleEvent> MakeContinueOffer(BattleEngine& battle, int32_t price) {
    auto offer = std::make_shared<BattleInfoEvent>();
    auto& texts = offer->AdditionalDescriptions;
    texts.emplace_back("CurrentGems", Format("{0}", battle.Game.Player().Gems()));
    texts.emplace_back("UseCurrencyButton", Format("{0} {1}", battle.Metagame.GetLocalization("word.use.cap"), price));
    offer->DescriptionVariables = {price};
    offer->Calls = {Sends<ContinueAction>(battle, battle.CurrentRoomIndex), Sends<ForfeitAction>(battle, battle.CurrentRoomIndex)};
    offer->DeclineLoses = true;
    if (battle.IsGuildBossDungeon()) {
        offer->NotificationId = NotificationDataId("GuildBoss.Death");
    } else {
        offer->NotificationId = NotificationDataId("Dungeon.Death");
        texts.emplace_back("Gold", Format("{0}", battle.DungeonRewards->TotalGold()));
        offer->Heroes = battle.DungeonRewards->Heroes();
    }
    return offer;
}

// In a tutorial, closing the slide wins the dungeon.
static std::shared_ptr<BattleEvent> MakeDeathSlide(BattleEngine& battle, const TutorialSlideDataId& slideId) {
    auto slide = std::make_shared<BattleSlideEvent>();
    slide->SlideId = slideId;
    slide->DisableCalls.push_back(Sends<CheatWinRoomAction>(battle));
    return slide;
}

// What can fell a party: the monsters' turn, their arrival, a status, what its own cast or strike brought upon it.
static std::vector<std::type_index> Blows() {
    return {typeid(PostOpponentTurnEvent), typeid(PeriodicDamageEvent), typeid(PlayerStatusEffectsEvent), typeid(RoomEnteredEvent),
            typeid(SpellCastEvent), typeid(StandEvent), typeid(MonsterDiedEvent)};
}

static void PostActionPrompt(BattleEngine& battle) {
    auto prompt = std::make_shared<PlayerActionEvent>();
    prompt->Actions = {typeid(ContinueAction), typeid(ForfeitAction), typeid(CheatWinRoomAction)};
    prompt->CombinedHeroStatuses = battle.GetCombinedHeroStatuses();
    prompt->PrerequisiteEvents = Blows();
    battle.Events.Post(std::move(prompt));
}

Routine Room::DungeonEnd() {
    if (Data.DeathSlideId.IsEmpty() && ContinuePrices(battle).empty()) co_return;          // nothing to offer: it is lost
    decision = Decision::Open;
    OfferToContinue();
    while (decision == Decision::Open) {
        PostActionPrompt(battle);
        do co_yield Nothing; while (battle.ActionQueue.empty());
        Decide(*battle.TakeAction());
    }
    co_yield Nothing;
}

// As often as an answer has led nowhere: without this question the player could not go on.
void Room::OfferToContinue() {
    if (decision != Decision::Open) return;
    auto offer = Data.DeathSlideId.IsEmpty() ? MakeContinueOffer(battle, ContinuePrice(battle)) : MakeDeathSlide(battle, Data.DeathSlideId);
    offer->PrerequisiteEvents = Blows();
    battle.Events.Post(std::move(offer));
}

void Room::Decide(const BattleAction& action) {
    if (typeid(action) == typeid(ForfeitAction)) decision = Decision::Forfeit;
    else if (typeid(action) == typeid(CheatWinRoomAction)) decision = Decision::Win;
    else if (typeid(action) == typeid(ContinueAction)) TryContinue(ContinuePrice(battle));
    else if (auto* left = dynamic_cast<const GiveUpDungeonAction*>(&action)) {             // in the menu
        decision = Decision::Forfeit;
        playerTurn->GiveUp = true;
        ExitScreen = left->ExitScreen;
    }
}

// The player has too few gems. Whatever he answers but a purchase, he is asked again whether to go on.
void Room::AskForGems(int32_t price) {
    auto askAgain = [battle = battle.weak_from_this()] {
        if (auto running = battle.lock(); running && running->Room()) running->Room()->OfferToContinue();
    };
    UseGemsBattleNotificationData missing;
    missing.GemCost = price;
    missing.AvailableGems = battle.Game.Player().Gems();
    missing.OnSuccessAction = Sends<ContinueAction>(battle, battle.CurrentRoomIndex);
    missing.OnFailureAction = [askAgain, battle = battle.weak_from_this()](std::shared_ptr<BattleInfoEvent> notice) {
        notice->Calls = {askAgain};
        if (auto running = battle.lock()) running->EventsPost(std::move(notice));
    };
    auto question = battle.Metagame.ShopEngine->UseGemsBattleNotification(missing);
    question->Calls.push_back(askAgain);                                    // "Not now", or the only button where nothing is sold
    battle.Events.Post(std::move(question));
}

void Room::TryContinue(int32_t price) {
    auto& game = battle.Game;
    auto& player = game.Player();
    bool isGuildBoss = battle.IsGuildBossDungeon();
    auto scope = game.Callbacks.UseTrackingInstance(TrackingInstance::revive, battle.BattleId);
    auto before = player.StateBefore();
    Econ revive = {TrackingSource::battle, "revive", battle.DungeonData.Id.ToString(),
                   isGuildBoss ? TargetCategory::raid : TargetCategory::challenge};
    if (!player.TryConsumeGems(price, revive)) return AskForGems(price);

    std::shared_ptr<ContinueDungeonEvent> continued;
    if (isGuildBoss) {
        Pb::Messages::C2S_GuildBossContinueDungeon request;
        request.EventId = battle.GuildBossEventId.ToString();
        request.ContinuesUsed = battle.ContinuesUsed;                       // without this one
        battle.SendChange(before, std::move(request));
        auto event = std::make_shared<GuildBossContinueDungeonEvent>();
        event->GuildBossEventId = battle.GuildBossEventId;
        continued = std::move(event);
    } else {
        Pb::Messages::C2S_ContinueDungeon request;
        request.DungeonId = battle.DungeonData.Id.ToString();
        battle.SendChange(before, std::move(request));
        continued = std::make_shared<ContinueDungeonEvent>();
    }
    continued->ContinuesUsed = ++battle.ContinuesUsed;
    battle.Events.Post(std::move(continued));
    battle.Metagame.AchievementEngine->ProgressAllValid("Reviver", 1, TrackingSource::battle, "revive");
    decision = Decision::Continue;
}

}

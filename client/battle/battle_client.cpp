/*
 * Shows a battle that the rules have already worked out. Post queues an event, LateUpdate steps
 * the schedule, which starts Show, and Show awaits the animation that React picks. Whatever is
 * started goes through Start, which records it in running and marks the table as unsettled. Once
 * nothing runs or waits and the player may act, Settle redraws the table from the rules. Loading
 * must finish first; the ready flag keeps LateUpdate and Finishing away from parts that don't
 * exist yet.
 */
#include "client/battle/battle_client.h"

#include "client/battle/ability_menu.h"
#include "client/battle/ability_scene.h"
#include "client/battle/battle_chat.h"
#include "client/battle/battle_controls.h"
#include "client/battle/battle_hero.h"
#include "client/battle/battle_items.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_music.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/board.h"
#include "client/battle/damage_preview.h"
#include "client/battle/deck.h"
#include "client/battle/dungeon_events.h"
#include "client/battle/field_rewards.h"
#include "client/battle/hero_events.h"
#include "client/battle/hero_field.h"
#include "client/battle/loot_counters.h"
#include "client/battle/monster_attack_events.h"
#include "client/battle/monster_damage_events.h"
#include "client/battle/monster_events.h"
#include "client/battle/monster_field.h"
#include "client/battle/monster_info.h"
#include "client/battle/monster_turn_events.h"
#include "client/battle/party_bars.h"
#include "client/battle/party_events.h"
#include "client/battle/pause_menu.h"
#include "client/battle/player_turn_events.h"
#include "client/battle/progression_meter.h"
#include "client/battle/room_events.h"
#include "client/battle/skill_sounds.h"
#include "client/battle/spell_events.h"
#include "client/battle/stand_events.h"
#include "client/dungeon/dungeon.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/settings_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/ui_screen.h"
#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/dungeon_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_events.h"
#include "engine/player/player.h"
#include "engine/rules/events/event_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "platform/content/content.h"

namespace Qor::Client {

// The schedule starts events through Start, so that they count as running for Settle like
// everything else.
BattleClient::BattleClient() : events([this](BattleEventPtr event) { return Start(Show(std::move(event))); }) {}
BattleClient::~BattleClient() = default;

void BattleClient::OnDestroy() {
    // The battle may end before Init or in the middle of Loading, so table and rules are each
    // tested.
    if (table) table->Destroy();
    if (!rules) return;
    if (auto& bundle = rules->DungeonData.DungeonSceneBundle; !bundle.empty()) AssetLog.Debug("Unloading dungeon asset bundle {0}", bundle);
    ClientLog.Debug("Exited Battle Routine");
}

Platform::Running BattleClient::Init(ClientHandler& newHub, std::shared_ptr<Engine::BattleEngine> battle, Hold polling) {
    // Hub and rules are set before Loading starts, because it uses both.
    hub = &newHub;
    rules = std::move(battle);
    Polling = std::move(polling);
    return Start(Loading());
}

Routine BattleClient::Loading() {
    co_await OpenScenes(*hub, rules->DungeonData.DungeonSceneBundle);
    Dungeon = std::make_unique<Client::Dungeon>(Owner());
    Dungeon->Build(rules->DungeonData.DungeonSceneId, rules->NumRoomsInDungeon());
    co_yield Nothing;
    table = World().The<Platform::Content>().Make("Battle/Table", hub->ScreenHandler->Screen(Engine::ScreenType::Battle).Owner());
    screen = std::make_unique<BattleScreenView>();
    screen->Bind(*table);
    // Needs the bound screen: each part takes a reference to it in its constructor.
    MakeParts();
    auto& meta = rules->Metagame;
    auto& dungeon = rules->DungeonData;
    screen->ChatButton->Owner().SetActive(meta.GuildEngine->IsGuildMember());
    // The autoplay button is missing only while the tutorial is unfinished in a dungeon that is no
    // event and has a Normal party.
    BattleControls->AllowAutoPlay(hub->Game.Player().GetTutorialStage() == Engine::TutorialStage::Finished ||
                                  meta.EventEngine->IsEventDungeon(dungeon.Id) || dungeon.PartyKind() != Engine::PartyType::Normal);
    // Comes last, since from here on LateUpdate plays events, and these use the parts.
    ready = true;
}

void BattleClient::MakeParts() {
    // Part is deduced from the member, so one call per member is enough. The order counts: a
    // constructor that uses another part needs that one to be made earlier in this list.
    auto make = [this]<class Part>(std::unique_ptr<Part>& part) { part = std::make_unique<Part>(*this); };
    make(BattleControls);
    make(Board);
    make(Deck);
    make(PartyBars);
    make(LootCounters);
    make(HeroField);
    make(MonsterField);
    make(AbilityMenu);
    make(AbilityScene);
    make(FieldRewards);
    make(BattleItems);
    make(MonsterInfo);
    make(DamagePreview);
    make(BattleChat);
    make(PauseMenu);
    make(ProgressionMeter);
    make(BattleMusic);
    make(SkillSounds);

    make(DungeonEvents);
    make(RoomEvents);
    make(PlayerTurnEvents);
    make(StandEvents);
    make(HeroEvents);
    make(SpellEvents);
    make(PartyEvents);
    make(MonsterEvents);
    make(MonsterDamageEvents);
    make(MonsterTurnEvents);
    make(MonsterAttackEvents);
}

// The references are taken once and kept, so hub, rules and screen have to exist before any part
// is made and must not be replaced while it lives.
BattlePart::BattlePart(BattleClient& battle)
    : battle(battle), hub(battle.Hub()), rules(battle.Rules()), screen(battle.Screen()), world(battle.World()) {}

BattleHero& BattleClient::Hero(const Engine::BattleHeroId& hero) const { return HeroField->Find(hero); }
BattleMonster& BattleClient::Monster(const Engine::BattleMonsterId& monster) const { return MonsterField->Find(monster); }

void BattleClient::Post(BattleEventPtr event) {
    // Logged before the move, after which event is empty.
    if (hub->DebugSettings.EventsEvenMore) ClientLog.Debug("Posted BattleEvent {0}", event->ToString());
    events.Post(std::move(event));
}

Routine BattleClient::Show(BattleEventPtr event) {
    if (!event) co_return;
    auto& debug = hub->DebugSettings;
    // Dumped before React is called, so the log shows the rules as they were when the event's turn
    // came. The dump is made only if both debug flags are set.
    auto state = debug.Events && debug.State ? rules->DumpState() : "";
    if (debug.EventsEvenMore) ClientLog.Debug("Starting Routine {0}", event->ToString());
    // React stands inside the try as well, so a failure to build the animation is caught like one
    // while it plays, and the finish is still logged.
    try {
        auto animation = React(*event);
        if (debug.Events && animation) ClientLog.Debug("BattleEvent: {0}{1}", event->ToString(), state);
        if (debug.Events && !animation) ClientLog.Warning("BattleEvent {0} did not have a corresponding handler!{1}", event->ToString(), state);
        co_await std::move(animation);
    } catch (...) {
        Platform::LogCaught(TypeName(typeid(*event)));
    }
    if (debug.EventsEvenMore) ClientLog.Debug("Finished Routine {0}", event->ToString());
}

void BattleClient::LateUpdate() {
    if (!ready) return;
    // Step goes before Settle: an event that begins in this frame then already counts as running,
    // and the table isn't redrawn just ahead of its animation.
    events.Step();
    Settle();
    if (hub->DebugSettings.CurrentRoutines && !events.Empty()) ClientLog.Debug("{0}", events.ToString());
}

Platform::Running BattleClient::Start(Routine routine) {
    // Anything that starts may change the table, so it has to be settled again afterwards.
    isSettled = false;
    return running.emplace_back(Coroutines().Start("Battle", std::move(routine)));
}

void BattleClient::Settle() {
    // Finished routines are dropped first, or they would hold back the redraw.
    std::erase_if(running, [](auto& one) { return !one; });
    // The flag limits the redraw to once per quiet spell; without it, ShowState would run every
    // frame while the player thinks.
    if (isSettled || !running.empty() || !events.Empty() || !BattleControls->CanAct()) return;
    ShowState();
    isSettled = true;
}

void BattleClient::ShowFigures() {
    for (auto& id : rules->Heroes()) Hero(id).Refresh();
    for (auto& id : rules->LiveMonsters()) Monster(id).Refresh();
}

void BattleClient::ShowState() {
    PartyBars->Refresh();
    ShowFigures();
    LootCounters->RefreshTopMenuStatsPvPProgress(rules->DungeonRewards->PvpHeroDamageDonePercentage);
    LootCounters->RefreshTopMenuStatsPvPPoints(rules->DungeonRewards->PvPPoints);
}

// Counted from the beginning, so that long frames do not add up.
Routine BattleClient::RunAll(std::vector<Routine> routines, float between, float delay) {
    // This local list hides the member of the same name. It holds only this call's routines, while
    // Start adds them to the member too.
    std::vector<Platform::Running> running;
    double begin = Time().Now + delay;
    for (auto& routine : routines) {
        // The size of the list is the index of the routine about to start. With delay 1 and
        // between 0.5, the third is due 1 + 0.5 * 2 = 2 seconds after the call. If that time has
        // passed, it starts without a wait.
        double wait = begin + between * double(running.size()) - Time().Now;
        if (wait > 0) co_yield WaitSeconds(float(wait));
        running.push_back(Start(std::move(routine)));
    }
    for (auto& one : running) co_yield one.Wait();
}

// No event is left when nothing waits and nothing is shown.
Routine BattleClient::Finishing() {
    // Before Loading is done there may be no Board to clear and no DungeonEvents to ask.
    if (!ready) co_return;
    Board->ClearAtOnce();
    while (!events.Empty()) co_yield Nothing;
    hub->MetaClient->SettingsClient->ClosePauseMenu();
    DungeonEvents->CloseQuestion();                                         // the player may have left just before it came
}

}

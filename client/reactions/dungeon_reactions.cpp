/*
 * Leads the player into a battle and out of it again. Both events become routines of the event
 * pump: Enter builds the BattleClient and hands it the battle of the rules; Leave winds it up,
 * shows the result, destroys it and goes on by outcome and tutorial stage. The result travels
 * through the routines of the way out as one shared copy, so it stays alive across their waits. A
 * simulated dungeon has no battle to wind up and ends at its rewards.
 */
#include "client/reactions/dungeon_reactions.h"

#include "client/battle/battle_client.h"
#include "client/battle/battle_controls.h"
#include "client/battle/battle_music.h"
#include "client/battle/battle_screen_view.h"
#include "client/battle/room_events.h"
#include "client/screens/arena/pvp_menu.h"
#include "client/screens/chests/chest_graphics.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/reinforcements.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/dungeon_reward.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/shop/shop_client.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/event_pump.h"
#include "client/shell/loading_bar.h"
#include "client/shell/menu_mix.h"
#include "client/shell/power_manager.h"
#include "client/shell/screen_handler.h"
#include "client/shell/ui_screen.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "core/log.h"
#include "engine/config/chest_data.h"
#include "engine/config/dungeon_data.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_events.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/scene/world.h"

namespace Qor::Client {

using namespace Engine;

namespace {

// Serves both overlays named in Of. ShowVictory binds it anew for each result, so it keeps nothing
// between battles.
struct ResultView : Platform::ViewOf<ResultView> {                          // the moment after a battle
    static inline const Platform::Strings Of{"Overlays/Victory", "Overlays/SimulationCompleted"};
    Platform::Link<Platform::Object> Victory{*this, "MainPanel"}, Defeat{*this, "DefeatPanel"}, Pedestal{*this, "Pedestal"},
        Chest{*this, "Chest"}, Lost{*this, "Lost"};
    Platform::Link<Platform::Image> ChestIcon{*this, "ChestIcon"};
    Platform::Link<Platform::Animator> Clips{*this, "Content"};
};

}

static constexpr float mourning = 2;                                        // seconds, to take a defeat in

// Whatever the player has just opened comes first: a way on that is asked for meanwhile would be refused, and nobody asks again.
static Routine UntilScreensRest(const ScreenHandler& screens) {
    while (screens.ScreenChangeInProgress()) co_yield Nothing;
}

// --- in -------------------------------------------------------------------------------------------------------------------

void DungeonReactions::HandleEvent(const DungeonEnteredEvent& event) {
    // The pump is paused while the arguments are put together, before the routine exists. The hold
    // then travels through Enter into BattleClient::Init, so it isn't given back between this
    // event and the loading of the battle.
    hub.EventPump->RunAfter("DungeonEntered", Enter(event.Battle, hub.EventPump->Pause()));
}

// Both parameters are taken by value: the routine is suspended several times, and references to
// the caller's objects could be dead by then.
Routine DungeonReactions::Enter(std::shared_ptr<BattleEngine> battle, Hold polling) {
    co_await UntilScreensRest(*hub.ScreenHandler);
    hub.MetaClient->DungeonClient->ResetSelectedDungeon();
    hub.LoadingBar->SetMaximum(6);
    hub.LoadingBar->Message("Entering room...");
    bool isStory = hub.Game.Player().GetTutorialStage() == TutorialStage::TutorialDungeon;             // it goes straight on into its battle
    // The story keeps its screen and only gets an overlay on top; otherwise the loading screen
    // must stand before the battle is built.
    if (isStory) hub.ScreenHandler->EnableOverlay(OverlayTypes::Loading);
    else co_yield hub.ScreenHandler->GoToScreen(ScreenType::Loading).Wait();
    hub.World.The<Platform::Audio>().BlendTo(BattleMix, 0.2f);
    hub.LoadingBar->Message("Creating Battle Client...");
    // The hub knows the new client before Init runs, so whatever is called during loading can find
    // it there.
    hub.BattleClient = hub.World.Root.AddChild("Battle").Add<BattleClient>();
    auto loading = hub.BattleClient->Init(hub, std::move(battle), std::move(polling));
    co_yield loading.Wait();
}

// --- out ------------------------------------------------------------------------------------------------------------------

// The rules may reuse their event before the result has been looked at.
template<class... Kinds>
static std::shared_ptr<const BaseDungeonFinishedEvent> CopyOf(const BaseDungeonFinishedEvent& event) {
    // The exact type is compared, so the copy keeps the fields of its kind: a
    // PvPDungeonFinishedEvent passes two comparisons and is copied by the third. An event of a
    // kind that isn't listed, even one derived from a listed kind, is copied as the base and loses
    // its own fields. A new kind whose fields matter on the way out belongs in the list of the
    // caller.
    std::shared_ptr<const BaseDungeonFinishedEvent> copy;
    ((typeid(event) == typeid(Kinds) ? void(copy = std::make_shared<Kinds>(static_cast<const Kinds&>(event))) : void()), ...);
    return copy ? copy : std::make_shared<BaseDungeonFinishedEvent>(event);
}

void DungeonReactions::HandleEvent(const BaseDungeonFinishedEvent& event) {
    auto result = CopyOf<NormalDungeonFinishedEvent, GuildBossDungeonFinishedEvent, PvPDungeonFinishedEvent, MazeDungeonFinishedEvent>(event);
    hub.EventPump->RunAfter("DungeonFinished", Leave(std::move(result)));
}

Routine DungeonReactions::Leave(Result result) {
    auto& screens = *hub.ScreenHandler;
    ClientLog.Debug("Dungeon {0} has ended; reckoned only: {1}", result->DungeonId, result->Simulation);
    hub.LoadingBar->SetMaximum(1);
    hub.LoadingBar->Message("");
    // A simulation has only overlays to close. Without a simulation and without a battle client
    // there is nothing to end, and the routine goes on to the result.
    if (result->Simulation) screens.DisableOverlays();
    else if (hub.BattleClient) co_await EndBattle(result);
    // The battle may have run at another speed; menus and the waits below start from the normal
    // one.
    hub.World.The<PowerManager>().SetTimeScale(1);
    hub.World.The<Platform::Audio>().BlendTo(MenuMix, 0.1f);
    hub.InfoClient->CloseCurrentInfo();
    co_await UntilScreensRest(screens);
    screens.DisableWindows();

    auto& dungeon = *hub.Game.Metagame().DungeonEngine->GetDungeon(result->DungeonId)->Data;
    // Two examples: a lost PvP battle has a result, so it gets the overlay and later counts as a
    // victory in GoOn; a lost normal dungeon has none, so it goes to the loading screen and then
    // the way of a defeat.
    bool hasResult = dungeon.IsPvPDungeon() || dungeon.IsMazeDungeon;       // won or lost
    if (!result->Won && !hasResult) co_yield screens.GoToScreen(ScreenType::Loading).Wait();
    else if (result->TutorialStage != TutorialStage::InitialHeroSelection) co_await ShowVictory(result, dungeon);

    // The player never left the menu for a simulation, so no battle is destroyed and no next
    // screen is chosen.
    if (result->Simulation) {
        hub.MetaClient->DungeonReward->ShowDungeonRewards(result);
        co_return;
    }
    // Not earlier, since the overlay with the result stands above the battle. The pointer is
    // tested again because the routine has waited in between.
    if (hub.BattleClient) hub.BattleClient->Owner().Destroy();
    if (result->Restart) co_return;                                         // the rules enter it again
    // Giving up turns a won normal dungeon into a defeat here, though its victory has been shown;
    // PvP and maze go the way of a victory regardless.
    co_await GoOn(result, (result->Won && !result->GiveUp) || hasResult);
}

// Shows what is left of it.
Routine DungeonReactions::EndBattle(Result result) {
    co_yield hub.BattleClient->Finish().Wait();
    // The battle client may have gone while its end was awaited, so it is looked up again before
    // its parts are touched.
    if (!hub.BattleClient) co_return;
    hub.BattleClient->RoomEvents->AwaitedResult = {};
    hub.BattleClient->BattleMusic->StopMusic(*result);
    hub.BattleClient->BattleControls->DisableAutoPlay();
    hub.BattleClient->Screen().AutoPlay->SetActive(false);
}

// The dungeon's data is held by reference across the waits, so it must stay in place until the
// overlay has been seen.
Routine DungeonReactions::ShowVictory(Result result, const DungeonData& dungeon) {
    PlayVictoryMusic();
    // A simulation that brought no chest ends with the music alone.
    if (result->Simulation && result->RewardChest.IsEmpty()) co_return;
    auto type = result->Simulation ? OverlayTypes::SimulationCompleted : OverlayTypes::Victory;
    auto& overlay = hub.ScreenHandler->GetOverlay(type);
    // With a chest of the player's own the picture comes from his inventory; otherwise the event
    // names graphic and icon, and the overlay marks the chest as lost.
    bool isOwn = !result->RewardChest.IsEmpty();
    auto& inventory = *hub.Game.Metagame().InventoryEngine;
    auto picture = isOwn ? ChestPicture(inventory.GetChest(result->RewardChest).ChestData.GraphicId, inventory.GetChestIconId(result->RewardChest))
                         : ChestPicture(result->ChestGraphicId, result->ChestIconId);
    // Without a picture the pedestal is hidden as well, and the clip further down is skipped.
    bool hasChest = !dungeon.IsGuildBossDungeon && !dungeon.IsMazeDungeon && !picture.empty();
    ResultView view;
    view.Bind(overlay);
    view.Pedestal->SetActive(hasChest);
    view.Chest->SetActive(hasChest);
    view.ChestIcon->Sprite = picture;
    view.Lost->SetActive(!isOwn);
    // The panels for victory and defeat are left alone for a simulation. Otherwise exactly one of
    // them is on, which is how a lost PvP battle shows its defeat here.
    if (!result->Simulation) {
        view.Victory->SetActive(result->Won);
        view.Defeat->SetActive(!result->Won);
    }
    // Switched on after its parts are set, so it doesn't open with the result of the battle
    // before.
    hub.ScreenHandler->EnableOverlay(type);
    auto keys = hub.BackKeys->Pause();                                      // the menu of the battle is still there below
    constexpr float word = 0.5f, look = 0.9f;                               // seconds until it stands, and until all have seen it
    // Without a chest this takes 0.5 + 0.9 = 1.4 seconds; with one, the clip runs in between.
    co_yield WaitSeconds(word);
    if (hasChest) co_yield view.Clips->Play("ShowChest");
    co_yield WaitSeconds(look);
}

// Crosses from the main playlist to the second one. That one is silenced before its music changes,
// so the change isn't heard; then the main music fades out fast and the victory music rises
// slowly, which leaves room for the single sound.
void DungeonReactions::PlayVictoryMusic() {
    auto& audio = hub.World.The<Platform::Audio>();
    auto &music = audio.Playlist(MainMusic), &victory = audio.Playlist(SecondMusic);
    victory.FadeTo(0, 0);
    victory.Change("Victory", false);
    audio.Play("BattleVictory");
    victory.Restart();
    music.FadeTo(0, 0.2f);
    victory.FadeTo(1, 6.5f);
}

// Chooses the way on and then refreshes what the dungeon may have changed: heroes, offers, shop,
// markers and the PvP history.
Routine DungeonReactions::GoOn(Result result, bool isVictory) {
    hub.MetaClient->Reinforcements->Leave();
    co_await UntilScreensRest(*hub.ScreenHandler);
    if (isVictory) {
        co_await GoOnAfterVictory(result);
    } else if (result->TutorialStage == TutorialStage::TutorialDungeon) {
        co_yield WaitSeconds(mourning);
        // Losing the tutorial dungeon starts the tutorial over, so the refreshes at the end are
        // skipped.
        GameExts::StartTutorial(hub.Game);
        co_return;
    } else {
        co_await GoOnAfterDefeat(result);
    }
    hub.MetaClient->HeroCollection->InitHeroCollection();
    hub.Game.Metagame().OfferEngine->UpdateOffers();
    hub.MetaClient->ShopClient->RefreshProducts();
    hub.MarkerManager->RefreshAllMarkers();
    hub.MetaClient->PvPMenu->MarkPvPHistoryApplied();
}

Routine DungeonReactions::GoOnAfterVictory(Result result) {
    auto &meta = *hub.MetaClient;
    auto& screens = *hub.ScreenHandler;
    if (result->TutorialStage == TutorialStage::PlayerCreation) {
        // Runs long after this routine has ended. The captured references lead to objects that the
        // hub holds, not to locals, and the callback below takes its own copy of this lambda.
        auto createPlayer = [&screens] { screens.GoToScreen(ScreenType::PlayerCreation, {.Force = true, .Instant = true}); };
        // Hung on the main menu before the rewards are shown, to run once when that screen is next
        // enabled.
        screens.Screen(ScreenType::MainMenuNavigation).EnabledOnce.Add([&meta, createPlayer] {
            // If the slide opens, it gets the step to player creation as its call; if it doesn't,
            // the step is taken at once, or the player would be left without a name.
            if (!meta.TutorialClient->OpenSlide(TutorialSlideDataId("Name"), {}, {createPlayer})) createPlayer();
        });
    }
    if (result->TutorialStage != TutorialStage::InitialHeroSelection) {
        meta.DungeonReward->ShowDungeonRewards(result);
    } else {
        // Added before the change of screen, so the slide can't miss the moment when the screen is
        // enabled.
        screens.Screen(ScreenType::InitialHeroSelection).EnabledOnce.Add([&meta] { meta.TutorialClient->OpenSlide(TutorialSlideDataId("storyslide3")); });
        screens.GoToScreen(ScreenType::InitialHeroSelection);
    }
    // Nothing else here waits. Without this line the function would be no coroutine and would have
    // no Routine to return.
    co_yield Nothing;
}

// A lost first dungeon leads to the heroes after a wait of its own; elsewhere the same two seconds
// are passed along as the delay of the screen change. After the second dungeon the main menu comes
// next, whatever ExitScreen says.
Routine DungeonReactions::GoOnAfterDefeat(Result result) {
    if (result->TutorialStage == TutorialStage::FirstDungeon) {
        co_yield WaitSeconds(mourning);
        hub.MetaClient->HeroCollection->GoToHeroCollection();
    } else {
        auto next = result->TutorialStage == TutorialStage::SecondDungeon ? ScreenType::MainMenuNavigation : result->ExitScreen;
        auto opening = hub.ScreenHandler->GoToScreen(next, {.Delay = mourning});
        co_yield opening.Wait();
    }
    hub.ResumeMenuMusic();
}

}

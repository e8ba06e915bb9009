/*
 * Shows what a finished dungeon brought. ShowDungeonRewards ends what is left of the previous
 * result and stores the new one with its dungeon; Begin then fills the pages and starts Play. Fill
 * and its helpers read result and dungeon, so both must be set by then. The home button first
 * turns to a waiting page, then skips the playback, then leaves. Leave stops the routines and
 * tells of new levels; it runs when the player goes to another screen and before the next result.
 */
#include "client/screens/map/dungeon_reward_view.h"
#include "engine/game/metagame.h"

#include "client/screens/chests/chest_graphics.h"
#include "client/screens/chests/chest_opening.h"
#include "client/screens/chests/rewards.h"
#include "client/screens/guild/guild_boss_milestones.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/maze_bosses.h"
#include "client/screens/map/reward_leaderboards.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/info_client.h"
#include "engine/battle/dungeon_rewards.h"
#include "engine/config/chest_data.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/hero_data.h"
#include "engine/config/reward_data.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

DungeonReward::DungeonReward(MetaClient& client)
    : ClientBase(client, ScreenType::DungeonReward), parts(Bound<Parts>()), sale(meta, screen->Owner(), [this] { ShowSale(); }) {
    OnTap(*parts->Hurry, [this] { SkipRewards = true; }, "");
    // Takes the value of playing, so a tap after the playback leaves no skip behind for the next
    // one.
    OnTap(*parts->Anywhere, [this] { SkipRewards = playing; }, "");         // also while something in front can be touched
    for (auto* wayOn : {&parts->Hurry, &parts->HomeButton}) hub.BackKeys->Add(*wayOn, 100);
    OnTap(*parts->HomeButton, [this] { HomeButtonAction(); }, "");
    // This button and the next bring the map's selection in line with the dungeon before they
    // enter it.
    OnTap(*parts->ReplayButton, [this] {
        meta.DungeonClient->SelectedDungeonId = dungeon->Id;
        Enter(dungeon->Id);
    }, "");
    OnTap(*parts->NextDungeonButton, [this] {
        meta.DungeonClient->SelectNextDungeon(dungeon->Id);
        Enter(dungeon->NextDungeonId);
    }, "");
    // isHere is the handler's own memory between calls. A chest opened from here returns early and
    // leaves it untouched, so the trip there and back does not count as leaving. Leave runs once,
    // on the step from this screen to another.
    screens.OnScreenChanged.Add(*this, [this, isHere = false](ScreenType now) mutable {
        bool isPrize = now == ScreenType::ChestOpening || meta.ChestOpening->IsReturningTo(ScreenType::DungeonReward);
        if (isPrize) return;                                                // after which the player is here again
        bool wasHere = std::exchange(isHere, now == ScreenType::DungeonReward);
        if (!wasHere || isHere) return;
        Leave();
        if (now != ScreenType::Reinforcements && now != ScreenType::Loading) hub.ResumeMenuMusic();
    });
}
DungeonReward::~DungeonReward() = default;

void DungeonReward::ShowDungeonRewards(std::shared_ptr<const BaseDungeonFinishedEvent> event) {
    hub.InfoClient->CloseCurrentInfo();
    // Tells the levels of the previous result, which Begin would otherwise overwrite with the new
    // count.
    Leave();
    result = std::move(event);
    dungeon = metagame.DungeonEngine->GetDungeon(result->DungeonId)->Data;
    if (screens.CurrentScreen() == ScreenType::DungeonReward) return Begin();       // one result follows the other
    // If another result arrives before the screen is enabled, the handler of the earlier one finds
    // result changed and does nothing, so Begin runs for the newest alone.
    screen->EnabledOnce.Add(*this, [this, own = result] {
        if (result == own) Begin();
    });
    screens.GoToScreen(ScreenType::DungeonReward, {.Instant = true});
}

void DungeonReward::Begin() {
    for (auto victory : {OverlayTypes::Victory, OverlayTypes::SimulationCompleted}) screens.DisableOverlay(victory);
    Fill();
    // Only noted here; TellNewLevel brings the dialog, at the latest when the player leaves.
    newLevels = result->DungeonRewards->LevelsGained;
    WaitingForFriendInvite = result->WaitForFriendInvite;
    playback = hub.Start("PlayDungeonRewards", Play());
}

void DungeonReward::Leave() {
    // Runs also when nothing has been played yet. The level dialog does not repeat, because
    // TellNewLevel sets its count to zero.
    playback.Stop();
    extraOffer.Stop();
    NextPage = {};
    TellNewLevel();
}

void DungeonReward::TellNewLevel() {
    // Zeroed before the dialog is triggered, so that a call in between finds nothing to tell.
    if (int32_t levels = std::exchange(newLevels, 0)) meta.Dialogs->TriggerLevelUp(player, levels);
}

void DungeonReward::HomeButtonAction() {
    // Emptied before it is called, so that show can set the page after it. Skipping and leaving
    // have their turn only when no page waits.
    if (auto show = std::exchange(NextPage, {})) {
        show();
        world.The<Input>().IgnoreSecondTap();                               // the same button leads away now
    } else if (playing) SkipRewards = true;
    else Exit();
}

// --- before it plays ---

void DungeonReward::Fill() {
    auto* boss = dynamic_cast<const GuildBossDungeonFinishedEvent*>(result.get());
    auto* maze = dynamic_cast<const MazeDungeonFinishedEvent*>(result.get());
    // Each kind excludes the ones before it: PvP, then guild boss, then maze, and ordinary is the
    // rest. So exactly one of the four is true, even if the dungeon's flags and the type of the
    // event point to different ones.
    bool isPvP = dungeon->IsPvPDungeon(), isBoss = !isPvP && (dungeon->IsGuildBossDungeon || boss);
    bool isMaze = !isPvP && !isBoss && (dungeon->IsMazeDungeon || maze), isOrdinary = !isPvP && !isBoss && !isMaze;
    // The steps below add cards and slots, so the old ones have to go first.
    Clear();
    FillGains();
    ChoosePage(isPvP, isBoss);
    parts->Title->SetText(Localized(maze && !result->Won ? "dungeonrewards.title.fail" : "dungeonrewards.title"));
    parts->DungeonName->SetText(isPvP ? "" : result->DungeonRewards->DungeonName);
    parts->GoldAndExperience->SetActive(!isMaze);
    // Depends on the event, not on isMaze, since the party and the bosses are filled from it.
    parts->MazePartyInfo->SetActive(maze);
    parts->MazeLevelBoss->SetActive(maze);
    if (isOrdinary) {
        for (auto& hero : result->DungeonRewards->Heroes())
            if (!hero.IsEmpty()) cards.push_back(&AddHero(hero));           // else he could not join the player
        AddExtraCard();
        FillFound();
    }
    parts->SellPlace->SetActive(!heroes.empty() || extraCard);              // kept free, so that nothing moves below a finger
    parts->ExtraPlace->SetActive(bool(extraCard));
    // Has to follow FillFound, whose slots are counted here; without any there is no title.
    parts->FoundTitle->SetActive(parts->NormalRewards->ChildCount() > 0);
    if (maze) FillMaze(*maze);
    if (isBoss) {
        // A boss dungeon that ended with another type of event still gets its milestones, with an
        // empty event id.
        meta.GuildBossMilestones->Init(boss ? boss->GuildBossEventId : GuildBossEventDataId());
        meta.RewardLeaderboards->Init();
    }
}

void DungeonReward::Clear() {
    heroes.clear();
    extraCard = {};
    sale.Finds.clear();
    cards.clear();
    for (auto* place : {&*parts->Heroes, &*parts->MazeHeroes, &*parts->NormalRewards, &*parts->MazeLevelBossRewards, &*parts->MazeItems})
        DespawnChildren(*place);
    sale.End();
    // Comes after sale.End, because ShowSale can switch the buttons on, and they have to be hidden
    // when the playback starts.
    for (auto* later : {&*parts->MazePartRewards, &*parts->MazeGuildRewards, &*parts->ExtraCard, &*parts->SellUI, &*parts->Buttons})
        later->SetActive(false);
    parts->Hurry->Owner().SetActive(true);
}

static void ShowAmount(Object& place, int32_t amount, const char* icon) {
    // Zero hides the place; icon and number are set all the same.
    place.SetActive(amount > 0);
    place.Search("Icon")->GetOrAdd<Image>().Sprite = icon;
    place.Search("Amount")->GetOrAdd<Text>().SetText(amount);
}

void DungeonReward::FillGains() {
    auto& rewards = *result->DungeonRewards;
    parts->Place->Sprite = dungeon->IllustrationId;
    parts->Glow->SetActive(result->Won);
    parts->Experience->SetText(Format("+{0}", rewards.Experience));
    parts->Gold->SetText(rewards.TotalGold());
    parts->EvolveCurrencies->SetActive(rewards.EvolveCurrency > 0 || rewards.PremiumEvolveCurrency > 0);
    ShowAmount(*parts->EvolveCurrency, rewards.EvolveCurrency, "EvolveCurrency");
    ShowAmount(*parts->PremiumEvolveCurrency, rewards.PremiumEvolveCurrency, "PremiumEvolveCurrency");
    ShowExperienceBefore(rewards, parts->ExperienceRequired->Owner().GetOrAdd<RollingNumber>(), *parts->ExperienceMeter, *parts->Rank);
}

// What was gained stands on the page that is shown first.
void DungeonReward::ChoosePage(bool isPvP, bool isBoss) {
    parts->MainPage->SetActive(!isPvP && !isBoss);
    parts->PvPContent01->SetActive(isPvP);
    parts->MilestoneRewards->SetActive(isBoss);
    for (auto* later : {&*parts->PvPContent02, &*parts->GuildLeaderboard, &*parts->PvPLeaderboard}) later->SetActive(false);
    // The same two objects serve both pages and are moved, not copied, so they have to be brought
    // back to the main page after a boss.
    for (auto* gain : {&*parts->GoldAndExperience, &*parts->EvolveCurrencies}) gain->SetParent(isBoss ? *parts->MilestoneRewards : *parts->MainPage);
    if (isBoss) return;
    // A position counts among siblings, so it is set after the change of parent. Gold and
    // experience take the place of the found title, the currencies the one after the found
    // rewards.
    parts->GoldAndExperience->SetSiblingIndex(parts->FoundTitle->SiblingIndex());
    parts->EvolveCurrencies->SetSiblingIndex(parts->NormalRewards->SiblingIndex() + 1);
}

void DungeonReward::ShowExperienceBefore(const DungeonRewards& rewards, RollingNumber& needed, ProgressBar& bar, Text& rank) {
    // The player already has the gains, so the state before is worked out backwards. At level 5
    // with 30 experience, after 100 gained, one level up and 120 required at level 4: 30 - 100 =
    // -70, plus 120 gives 50. The bar starts at 50 of 120 and the number at 70.
    int32_t level = player.Level() - rewards.LevelsGained, experience = player.Experience() - rewards.Experience;
    // Each level passed has used up its requirement, which is added back here.
    for (int32_t passed = level; passed < player.Level(); passed++) experience += player.GetPlayerLevelProgressionData(passed).ExperienceRequired;
    int32_t required = player.GetPlayerLevelProgressionData(level).ExperienceRequired;
    rank.SetText(level);
    bar.SetInstant(float(experience), float(required), 0);
    needed.Reset(std::max(required - experience, 0));
}

void DungeonReward::FillFound() {
    auto& rewards = *result->DungeonRewards;
    auto& content = world.The<Content>();
    auto add = [&]() -> Object& { return content.Make("Menu/RewardSlot", *parts->NormalRewards); };
    auto addPicture = [&](const std::string& sprite, int32_t count) {
        auto& slot = add();
        slot.Search("Icon")->GetOrAdd<Image>().Sprite = sprite;
        slot.Search("Amount")->GetOrAdd<Text>().SetText(count);
    };
    // An empty id means that no chest was found.
    if (auto& chest = result->RewardChest; !chest.IsEmpty()) {
        auto& inventory = *metagame.InventoryEngine;
        addPicture(ChestPicture(inventory.GetChest(chest).ChestData.GraphicId, inventory.GetChestIconId(chest)), 1);
    }
    // Runes get a slot each and no number. Items are counted by id first, so three of the same
    // give one slot with a 3.
    for (auto& rune : rewards.Runes()) meta.RunePictures->InstantiateRuneImage(*add().Search("Icon"), *rune);
    OrderedMap<ItemDataId, int32_t> items;
    for (auto& item : rewards.Items()) items[item]++;
    for (auto& [item, count] : items) addPicture(item.StringValue(), count);
}

// --- a part of the maze ---

static void AddMazeRewards(Rewards& pictures, Object& place, const DungeonRewards& rewards) {
    auto& content = place.World().The<Content>();
    auto add = [&](int32_t count) -> Object& {
        auto& slot = content.Make("Menu/RewardSlot", place);
        slot.Search("Amount")->GetOrAdd<Text>().SetText(count);
        return *slot.Search("Icon");
    };
    if (rewards.MazePoints > 0) add(rewards.MazePoints).GetOrAdd<Image>().Sprite = "DarkToken";
    // front needs at least one piece; of several, the first is shown.
    if (rewards.HeroPieces().empty()) return;
    auto& piece = rewards.HeroPieces().front();
    pictures.ShowPicture(add(piece->Count), {.Piece = piece});
}

void DungeonReward::FillMaze(const MazeDungeonFinishedEvent& maze) {
    // The index starts at 0, the title at 1.
    parts->MazePartyInfo->Search("PartyTitle")->InChildren<Text>(true)->SetText(Format("{0} {1}", Localized("word.mazeparty"), maze.PartyIndex + 1));
    // Without a maximum the bar stands at 1 of 1, thus full, and the division has no zero below
    // it.
    parts->PartyHealth->SetInstant(float(maze.PartyMaxHealth < 1 ? 1 : maze.PartyHealth), float(std::max(maze.PartyMaxHealth, 1)), 0);
    for (auto& id : maze.PartyHeroes) {
        // A hero of the party may be gone by now; he is left out.
        auto* hero = metagame.HeroEngine->TryGetHero(id);
        if (!hero) continue;
        auto card = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
        auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
        callbacks->IsPartyLeader = callbacks->IsPartyMember = [](auto&) { return false; };
        card->ResetHeroLayoutSmall(hero->Id, hero->HeroDataId, true, callbacks);
        card->Owner().SetParent(*parts->MazeHeroes);
    }
    UpdateBossInfo(*parts->MazeLevelBoss, maze.BossStates, metagame);
    parts->MazeLevelFound->SetActive(maze.BossStates.empty());
    AddMazeRewards(*meta.Rewards, *parts->MazeLevelBossRewards, *result->DungeonRewards);
    // Asked after AddMazeRewards, as it counts the slots made there. With neither bosses nor
    // rewards the whole part is hidden again, though Fill had shown it.
    parts->MazeLevelBoss->SetActive(!maze.BossStates.empty() || parts->MazeLevelBossRewards->ChildCount() > 0);
    // The part's own rewards need all three: a victory, the mark that they were received, and the
    // rewards themselves. Clear has hidden their place, so returning here leaves it so.
    if (!maze.Won || !maze.ReceivedSectionRewards || !maze.SectionRewards) return;
    parts->MazePartRewards->SetActive(true);
    AddMazeRewards(*meta.Rewards, *parts->MazeItems, *maze.SectionRewards);
    // The guild's share may be missing and then counts as 0, which hides its place below.
    int32_t points = maze.GuildRewards ? maze.GuildRewards->MazePoints : 0, gems = maze.GuildRewards ? maze.GuildRewards->Gems : 0;
    parts->MazeGuildRewards->SetActive(metagame.GuildEngine->IsGuildMember() && (points > 0 || gems > 0));
    ShowAmount(*parts->MazeGuildRewards->Search("Reward1"), points, "DarkToken");
    ShowAmount(*parts->MazeGuildRewards->Search("Reward2"), gems, "Gems");
}

Object& DungeonReward::AddHero(const HeroId& id) {
    auto& hero = metagame.HeroEngine->GetHero(id);
    auto& card = world.The<Content>().Make("RewardCard", *parts->Heroes);
    auto layout = hub.HeroHandler->InstantiateMenuHeroLayoutSmall();
    auto callbacks = sale.Cards();
    // Replaces one callback of the sale's set; the others stay as the sale made them.
    callbacks->IsNew = [this](auto& found) { return metagame.HeroEngine->GetHero(AsHero(found)).IsNew; };
    layout->ResetHeroLayoutSmall(id, hero.HeroDataId, true, callbacks);
    layout->HeroElement->InitElement(id.StringValue(), HeroElementFunctions::Collection);
    layout->Owner().SetParent(*card.Search("HeroCard"));
    // Needs the parent set in the line above.
    ScaleToParent(layout->Owner());
    ShowMember(*card.Search("Rarity"), hero.Rarity());
    // The layout is kept for ShowSale to refresh and the id goes to the sale, so both lists have
    // to be emptied together, as Clear does.
    heroes.push_back(layout);
    sale.Finds.push_back(id);
    return card;
}

void DungeonReward::ShowSale() {
    // During the playback the buttons are left alone; afterwards they give way while a sale is on.
    if (!playing) parts->Buttons->SetActive(!sale.IsOn());
    // A card may have been despawned since it was added, so its reference is tested first.
    for (auto& card : heroes)
        if (card) card->Refresh();
}

}

/*
 * Leads the player from a chosen dungeon through the last screen before the battle.
 * GoToReinforcements turns the dungeon into a content, and that one value decides which party is
 * edited, which parts of the screen show and where the back button leads. Until Leave empties it,
 * the dungeon marks that the player is on the way; Leave also drops the borrowed hero and sets the
 * party editor back to the normal party. The refresh methods keep no copy of the rules' state but
 * ask the engines anew each time, so they can be called whenever something may have changed.
 */
#include "client/screens/heroes/reinforcements.h"

#include "client/screens/arena/pvp_menu.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/heroes/reinforcement_list.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/map/maze_bosses.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/runes/item_inventory.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "core/log.h"
#include "engine/config/dungeon_data.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/maze_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Bound twice by the constructor, to this screen and to the heroes page, so that RefreshEnergyCost
// can write the same price in both places.
struct Reinforcements::Price : ViewOf<Reinforcements::Price> {
    static inline const Strings Of{"Pages/HeroCollection", "Screens/Reinforcements"};
    Link<Text> Cost{*this, "EnergyCost/Cost"};
    Link<Image> Icon{*this, "EnergyCost/Icon"};
};

struct Reinforcements::Parts : ViewOf<Reinforcements::Parts> {
    static inline const Strings Of{"Screens/Reinforcements"};
    Link<Button> BackButton{*this, "BackButton"}, QuestButton{*this, "QuestButton"}, JoinGuild{*this, "JoinGuildButton"};
    Link<Object> Party{*this, "Party"}, FriendContent{*this, "FriendContent"}, GuildCost{*this, "GuildCost"}, GuildTeaser{*this, "GuildTeaser"},
        PvP{*this, "PvP"}, ItemsUI{*this, "ItemsUI"}, MazeInfo{*this, "MazeInfo"}, Traits{*this, "MazeInfo/SectionTraits"}, Hint{*this, "MazeInfo/Hint"},
        PieceCard{*this, "Reward2/Card"}, UniversalCard{*this, "Reward3/Card"};
    Link<Text> GuildReinforcementCost{*this, "GuildReinforcementCost"}, Points{*this, "Reward1/Amount"}, Pieces{*this, "Reward2/Amount"},
        UniversalPieces{*this, "Reward3/Amount"};
    Link<ReinforcementList> Friends{*this, "Friends"};
    // These two don't hang on this view like the links above. Each needs a Bind to the owner of
    // its own screen before the first refresh writes to it.
    Price Here, OnHeroesPage;
};

void Reinforcements::RegisterTypes(Types& types) {
    ReinforcementList::RegisterTypes(types);
}

// Binds both prices before anything can refresh them, then ties the buttons and the screen's
// events to the methods below.
Reinforcements::Reinforcements(MetaClient& client) : ClientBase(client, ScreenType::Reinforcements), parts(Bound<Parts>()) {
    parts->Here.Bind(screen->Owner());
    parts->OnHeroesPage.Bind(screens.Screen(ScreenType::HeroCollection).Owner());
    OnBack(*parts->BackButton, 100, [this] { GoBack(); });
    OnTap(*parts->QuestButton, [this] { EnterDungeon(); });
    OnTap(*parts->JoinGuild, [this] { JoinGuild(); });
    // Runs whenever the screen comes into view. Return relies on it: when the screen isn't open
    // yet, it only goes there and leaves the drawing to this handler.
    screen->Enabled.Add(*this, [this] {
        world.The<Input>().DelaySecondTap();                                // what spends energy lies where the way here was
        RefreshReinforcements();
        parts->Friends->Get<WexlScrollRect>()->ResetPosition();
    });
    screen->Disabled.Add(*this, [this] { meta.ItemInventory->CloseInventory(true); });
    // Reaching the map ends the way, and so does the main menu, unless the party is being edited
    // there. In that case the dungeon and the borrowed hero must stay, or Return would find no
    // dungeon to come back to.
    screens.OnScreenChanged.Add(*this, [this](ScreenType now) {
        if (now == ScreenType::Map || (now == ScreenType::MainMenuNavigation && !meta.PartyEditor->EditingParty())) Leave();
    });
}
Reinforcements::~Reinforcements() = default;

bool Reinforcements::IsOpen() const { return screens.CurrentScreen() == ScreenType::Reinforcements; }

// The tests go in order and the first that holds wins: a rival's dungeon, then the guild boss,
// then the maze. What is none of these counts as a plain dungeon with heroes to borrow.
static ReinforcementContent ContentOf(const DungeonData& dungeon) {
    if (dungeon.IsPvPDungeon()) return ReinforcementContent::PvP;
    if (dungeon.IsGuildBossDungeon) return ReinforcementContent::GuildReinforcements;
    return dungeon.IsMazeDungeon ? ReinforcementContent::Maze : ReinforcementContent::Reinforcements;
}

// Plain reinforcements fall under the default and use the normal party. The party editor and
// ShowParty both choose through this, so the party edited is the party shown.
static PartyType PartyOf(ReinforcementContent content) {
    switch (content) {
        case ReinforcementContent::GuildReinforcements: return PartyType::GuildBoss;
        case ReinforcementContent::PvP: return PartyType::PvP;
        case ReinforcementContent::Maze: return PartyType::Maze;
        default: return PartyType::Normal;
    }
}

// --- ways in and out ---

void Reinforcements::GoToReinforcements(const DungeonId& chosen, ScreenType from) {
    auto* found = metagame.DungeonEngine->GetDungeon(chosen);
    // An unknown dungeon ends here, before anything of the present way is touched.
    if (!found) return;
    // Must come before the new values are set, since it empties the dungeon and sets the party
    // type to normal. It also gives back a hero borrowed for the way before.
    Leave();
    dungeon = chosen;
    content = ContentOf(*found->Data);
    backScreen = from;
    meta.PartyEditor->SetType(PartyOf(content));
    bool knowsHelp = metagame.DungeonEngine->HasFinished(DungeonId("dung3"));
    // Picks a hero only for plain dungeons, and only once dung3 is finished. It stands before the
    // price is refreshed, because a borrowed hero can add to the price.
    if (content == ReinforcementContent::Reinforcements && knowsHelp) AutoSelectReinforcement();
    if (content != ReinforcementContent::PvP) metagame.InventoryEngine->AutoEquipItems();
    // Return redraws this screen only if it is open already. Called here, the price is right on
    // the heroes page too, whatever screen is active now.
    RefreshEnergyCost();
    Return();
    if (screens.CurrentWindowScreen() == ScreenType::None) meta.TutorialClient->OpenSlide(TutorialSlideDataId("Reinforcements"));
}

// Does nothing for who is on no way. If the screen is open already there is no change of screen to
// trigger a refresh, so the windows are closed and the refresh is called directly.
void Reinforcements::Return() {
    if (dungeon.IsEmpty()) return;
    if (!IsOpen()) return void(screens.GoToScreen(ScreenType::Reinforcements));
    screens.DisableWindows();                                               // it was chosen in one
    RefreshReinforcements();
}

// Can be called repeatedly: with the dungeon already empty it returns at once and touches neither
// the borrowed hero nor the party type. The content and backScreen keep their values, which GoBack
// still reads afterwards.
void Reinforcements::Leave() {
    if (dungeon.IsEmpty()) return;
    dungeon = {};
    GameExts::RemoveReinforcement(game);
    meta.PartyEditor->SetType(PartyType::Normal);
}

// The first source that applies wins: the tutorial's dungeon during its two dungeon stages, then
// the one on this way, then the one selected on the map, then the current one. The result may
// still be empty, so both callers here check it before they look the dungeon up.
DungeonId Reinforcements::NextDungeon() const {
    auto stage = player.GetTutorialStage();
    if (stage == TutorialStage::FirstDungeon || stage == TutorialStage::TutorialDungeon) return game.GetTutorialDungeonId();
    if (!dungeon.IsEmpty()) return dungeon;
    auto& selected = meta.DungeonClient->SelectedDungeonId;
    return selected.IsEmpty() ? metagame.DungeonEngine->GetCurrentDungeonId() : selected;
}

void Reinforcements::AutoSelectReinforcement() {
    // Takes the first in the engine's order who has a friend entry and is available, then stops.
    // If nobody qualifies, no hero is borrowed.
    for (auto& id : metagame.FriendEngine->SortedReinforcementIds())
        if (auto* lender = metagame.PartyEngine->GetFriend(id); lender && metagame.FriendEngine->GetFriendAvailability(id))
            return GameExts::AddReinforcement(game, id, lender->HeroId);
}

ScreenType Reinforcements::PlaceOfChoice() const {
    switch (content) {
        case ReinforcementContent::PvP: return ScreenType::PvpOpponents;
        case ReinforcementContent::GuildReinforcements: return ScreenType::GuildBossMenu;
        // The maze may have run out while this screen was open. Then its own screen is no place to
        // go back to, and the map takes its stead.
        case ReinforcementContent::Maze: return metagame.MazeEngine->IsCurrentMazeValid() ? ScreenType::Maze : ScreenType::Map;
        default: return backScreen;
    }
}

// Leaves first, so that the change of screen below finds the dungeon empty and the handler's own
// Leave does nothing. The place is worked out from the content, which outlasts Leave.
void Reinforcements::GoBack() {
    Leave();
    auto place = PlaceOfChoice();
    // For a maze, the map as the place can only mean that the maze is no longer valid, and the
    // player is told so. A plain dungeon with the map as backScreen gets there without a message.
    bool isPvP = content == ReinforcementContent::PvP, isMazeOver = content == ReinforcementContent::Maze && place == ScreenType::Map;
    if (isMazeOver) hub.NotificationHandler->Send(NotificationDataId("Maze.EndingOrEnded"));
    if (place == ScreenType::Map) return void(screens.GoToScreen(place));
    if (isPvP) meta.Navigation->OpenTab(MainMenuPage::Arena);
    // Any other place opens over a base screen, so that one comes first: the main menu with the
    // arena tab for a rival, the map for the rest. The routine started below then opens the place
    // itself.
    screens.GoToScreen(isPvP ? ScreenType::MainMenuNavigation : ScreenType::Map, {.Force = true, .Instant = !isPvP});
    Start("GoToMenuAfterMapTutorial", meta.DungeonClient->GoToScreenAfterMapTutorial(place));
}

void Reinforcements::JoinGuild() {
    meta.Navigation->OpenTab(MainMenuPage::Guild);
    screens.GoToScreen(ScreenType::MainMenuNavigation);
}

void Reinforcements::EnterDungeon() {
    meta.TutorialClient->NextSlideOnAction("");
    auto next = NextDungeon();
    auto* found = next.IsEmpty() ? nullptr : metagame.DungeonEngine->GetDungeon(next);
    if (!found) return;
    if (found->Data->IsPvPDungeon() && !metagame.PvPEngine->GetSelectedPvPOpponentInfo()) return GoBack();         // others have come meanwhile
    auto& maze = *metagame.MazeEngine;
    // Other dungeons pass by the first test alone. A maze dungeon is entered only while the maze
    // is valid and not still starting.
    if (!found->Data->IsMazeDungeon || (maze.IsCurrentMazeValid() && !maze.StartingMaze())) {
        game.TryEnterDungeon(next);
        return;
    }
    // Only a maze gets here. If it is valid it must still be starting, otherwise it is over, and
    // each case has its message. Going to the map then also ends this way, through the handler in
    // the constructor.
    hub.NotificationHandler->Send(NotificationDataId(maze.IsCurrentMazeValid() ? "Maze.ProcessingStart" : "Maze.EndingOrEnded"));
    screens.GoToScreen(ScreenType::Map, {.Force = true, .Instant = true});
}

// --- what it shows ---

bool Reinforcements::LacksGuild() const {
    // False for every content but the guild's, so a player without a guild can still borrow for
    // plain dungeons.
    return content == ReinforcementContent::GuildReinforcements && !metagame.GuildEngine->IsGuildMember();
}

// Shows and hides each part by the content, then fills those in view. On an inactive screen it
// does nothing, as the Enabled handler calls it again when the screen opens.
void Reinforcements::RefreshReinforcements() {
    if (!screen->IsActive()) return;
    ClientLog.Debug("Refresh Reinforcements - {0}", content);
    // Heroes are lent for plain dungeons and for the guild boss, not against a rival or in the
    // maze. For the guild boss without a guild, the teaser takes the place of the list.
    bool isGuild = content == ReinforcementContent::GuildReinforcements, hasLenders = isGuild || content == ReinforcementContent::Reinforcements;
    bool lacksGuild = LacksGuild();
    parts->FriendContent->SetActive(hasLenders && !lacksGuild);
    parts->GuildTeaser->SetActive(lacksGuild);
    parts->GuildCost->SetActive(isGuild);
    parts->GuildReinforcementCost->SetText(GuildBossEngine::GuildBossReinforcementCost);
    // The order of the two tests matters: the battle preparation is refreshed only for a rival's
    // dungeon, and the panel stays hidden if that returns false.
    parts->PvP->SetActive(content == ReinforcementContent::PvP && meta.PvPMenu->RefreshPvPBattlePreparation());
    parts->ItemsUI->SetActive(content != ReinforcementContent::PvP);
    parts->MazeInfo->SetActive(content == ReinforcementContent::Maze);
    if (hasLenders && !lacksGuild) parts->Friends->Init(isGuild);
    if (content == ReinforcementContent::Maze) ShowMaze();
    ShowParty();
    RefreshEnergyCost();
}

// Builds the faces anew each time, so the old ones are removed first or they would pile up with
// every refresh.
void Reinforcements::ShowParty() {
    DespawnChildren(*parts->Party);
    auto party = metagame.PartyEngine->GetCurrentParty(PartyOf(content)).Heroes();
    // The list is a copy, so adding the borrowed hero as the last face leaves the engine's party
    // as it is.
    if (!metagame.PartyEngine->PartyFriendHero.IsEmpty()) party.push_back(metagame.PartyEngine->PartyFriendHero);
    for (auto& id : party) {
        auto* hero = id.IsEmpty() ? nullptr : metagame.HeroEngine->TryGetHero(id);
        // Empty places in the party, and ids without a hero, get no face.
        if (!hero) continue;
        auto& face = world.The<Content>().Make("Menu/HeroFace", *parts->Party);
        ShowMember(face, First(hero->Elements()));
        face.Search("Portrait")->GetOrAdd<Image>().Sprite = Format("{0}_Portrait", PortraitOf(metagame, hero->HeroDataId));
        if (id == metagame.PartyEngine->PartyFriendHero) face.Search("Guest")->SetActive(true);
    }
}

// Who waits at the end of this part of the maze, and what that one guards.
void Reinforcements::ShowMaze() {
    auto& rules = *metagame.MazeEngine;
    auto maze = rules.GetCurrentMazeId();
    UpdateBossInfo(*parts->MazeInfo, rules.GetBossStates(dungeon), metagame);
    int32_t index = rules.GetSectionIndex(maze, rules.GetDungeonSectionId(maze, dungeon));
    auto sections = rules.GetMazeSections(maze);
    // The boss info is up to date by now. Without a valid section there are no traits or rewards
    // to look up, so the rest keeps what it showed.
    if (index < 0 || index >= int32_t(sections.size())) return;
    auto traits = sections[size_t(index)]->Traits;
    hub.HeroHandler->InstantiateTraits(*parts->Traits, traits);
    parts->Hint->SetActive(traits != Traits::None);

    auto& rewards = rules.GetMazeRewards(maze, index);
    // Joins the first and the last value, without looking for the smallest or largest: 5, 10, 20
    // gives "5-20", 5, 5 gives "5", and an empty list gives "0".
    auto range = [](const std::vector<int32_t>& values) {
        if (values.empty()) return std::string("0");
        return values.front() == values.back() ? Format("{0}", values.front()) : Format("{0}-{1}", values.front(), values.back());
    };
    // Empties the card before it adds the new layout, because each refresh of a maze passes
    // through here again.
    auto showPieces = [&](Object& card, HeroPieceType type) {
        DespawnChildren(card);
        hub.HeroHandler->InstantiateHeroPieceLayout({.Type = type, .Stars = rewards.RandomPieceStars})->Owner().SetParent(card);
    };
    parts->Points->SetText(range(rewards.MazePoints));
    parts->Pieces->SetText(range(rewards.RandomPieceAmount));
    parts->UniversalPieces->SetText(range(rewards.RandomPieceAmount));
    showPieces(*parts->PieceCard, HeroPieceType::Random);
    showPieces(*parts->UniversalCard, HeroPieceType::Universal);
}

void Reinforcements::RefreshPlayer() { RefreshEnergyCost(); }
void Reinforcements::RefreshTimers() {
    // The teaser's state tells what the last refresh found, so comparing it with the present state
    // reveals a change of membership. If nothing changed, only the price is renewed. After losing
    // the guild the teaser is still hidden while LacksGuild is true: the borrowed hero is dropped,
    // and the refresh then draws the screen without that hero.
    if (parts->GuildTeaser->ActiveSelf() == LacksGuild()) return RefreshEnergyCost();       // an event that halves it may end
    if (LacksGuild()) GameExts::RemoveReinforcement(game);                  // sent away by a leader: the rules don't tell of it
    RefreshReinforcements();
}

// Doesn't ask whether this screen is active, because the heroes page shows the price as well.
// Without a dungeon both prices keep their last text.
void Reinforcements::RefreshEnergyCost() {
    auto next = NextDungeon();
    ClientLog.Debug("SelectedId: {0}", next);
    auto* found = next.IsEmpty() ? nullptr : metagame.DungeonEngine->GetDungeon(next);
    if (!found) return;
    auto& data = *found->Data;
    auto due = metagame.DungeonEngine->PriceOf(data);
    // The borrowed hero's share is shown only when there is one: an entry of 6 and a share of 2
    // give "6+2", with a share of 0 just "6".
    auto cost = Format(due.BorrowedHero > 0 ? "{0}+{1}" : "{0}", due.Entry, due.BorrowedHero);
    for (auto* price : {&parts->Here, &parts->OnHeroesPage}) {
        price->Cost->SetText(cost);
        price->Icon->Sprite = data.IsGuildBossDungeon ? "ChaosEnergy" : data.IsPvPDungeon() ? "PvPEnergy" : "Energy";
    }
}

}

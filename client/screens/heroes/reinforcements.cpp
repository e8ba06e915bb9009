#include "client/screens/heroes/reinforcements.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/menu/pvp_menu.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/lists/rows.h"
#include "client/ui/tap.h"
#include "client/visuals/client_utils.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/info_client.h"
#include "engine/config/ability_data.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/hero_data.h"
#include "engine/game/game_exts.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/events/config_event_engine.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/maze_engine.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct Reinforcements::Row : View {
    static inline const Strings Of{"ReinforcementLayout"};
    Link<Object> HeroCard{*this, "HeroCard"}, Friend{*this, "Friend"}, Cooldown{*this, "Cooldown"}, SelectedMark{*this, "SelectedMark"};
    Link<Text> PlayerName{*this, "PlayerName"}, Rank{*this, "Rank"}, CooldownText{*this, "CooldownText"};
    Link<Object> FriendSkillIcon{*this, "FriendSkillIcon"}, SkillIcon{*this, "SkillIcon"}, ComboSkillIcon{*this, "ComboSkillIcon"};
    Link<Button> Touch{*this, ""};
};

struct Reinforcements::Parts : View {
    static inline const Strings Of{"Screens/Reinforcements"};
    Link<Button> BackButton{*this, "BackButton"}, QuestButton{*this, "QuestButton"};
    Link<Object> Party{*this, "Party"}, FriendContent{*this, "FriendContent"}, GuildFriendContent{*this, "GuildFriendContent"},
        GuildTeaser{*this, "GuildTeaser"}, PvP{*this, "PvP"}, ItemsUI{*this, "ItemsUI"}, NoReinforcementsFound{*this, "NoReinforcementsFound"};
    Link<Text> AttackPower{*this, "AttackPower"}, Cost{*this, "Cost"}, GuildReinforcementCost{*this, "GuildReinforcementCost"};
    Link<Image> CostIcon{*this, "EnergyCost/Icon"};
    Link<UScrollList> Friends{*this, "Friends"};
    Rows<FriendId, Row> Lenders;
};

void Reinforcements::RegisterTypes(Types& types) {
    types.AddView<Row>();
    types.AddView<Parts>();
}

Reinforcements::Reinforcements(MetaClient& meta) : ClientBase(meta, ScreenType::Reinforcements), parts(Bound<Parts>()) {
    OnBack(*parts->BackButton, 100, [this] { GoBack(); });
    OnTap(*parts->QuestButton, [this] { Fight(); });
    screen->Enabled.Add(*this, [this] { RefreshReinforcements(); });
}
Reinforcements::~Reinforcements() = default;

bool Reinforcements::IsOpen() const { return screens.CurrentScreen() == ScreenType::Reinforcements; }

static PartyType PartyOf(ReinforcementContent content) {
    switch (content) {
        case ReinforcementContent::GuildReinforcements: return PartyType::GuildBoss;
        case ReinforcementContent::PvP: return PartyType::PvP;
        case ReinforcementContent::Maze: return PartyType::Maze;
        default: return PartyType::Normal;
    }
}

void Reinforcements::GoToReinforcements(ScreenType from, ReinforcementContent newContent, int32_t fromTab) {
    content = newContent;
    backScreen = from;
    backTab = fromTab;
    if (content == ReinforcementContent::Reinforcements) ChooseDefault();
    if (content != ReinforcementContent::PvP) metagame.InventoryEngine->AutoEquipItems();
    RefreshEnergyCost();
    screens.GoToScreen(ScreenType::Reinforcements);
}

void Reinforcements::GoBack() {
    GameExts::RemoveReinforcement(game);
    if (backScreen == ScreenType::MainMenuNavigation) meta.Navigation->OpenTab(backTab);
    bool isMazeOver = content == ReinforcementContent::Maze && !metagame.MazeEngine->IsCurrentMazeValid();
    if (isMazeOver) hub.NotificationHandler->Send(NotificationDataId("Maze.EndingOrEnded"));
    bool isWindow = content != ReinforcementContent::Reinforcements && !isMazeOver;
    screens.GoToScreen(content == ReinforcementContent::PvP ? backScreen : isWindow ? ScreenType::Map : backScreen, {.Force = isWindow});
    if (!isWindow) return;
    if (content == ReinforcementContent::PvP) meta.DungeonClient->SelectedDungeonId = {};
    ScreenType window = content == ReinforcementContent::PvP     ? ScreenType::PvpOpponents
                        : content == ReinforcementContent::Maze ? ScreenType::Maze
                                                                 : ScreenType::GuildBossMenu;
    Start("GoToMenuAfterMapTutorial", meta.DungeonClient->GoToScreenAfterMapTutorial(window));
}

void Reinforcements::Fight() {
    meta.TutorialClient->NextSlideOnAction("EnterDungeon");
    game.TryEnterDungeon(meta.DungeonClient->SelectedDungeonId);
}

// --- what it shows ---

void Reinforcements::RefreshEnergyCost() {
    auto& selected = meta.DungeonClient->SelectedDungeonId;
    auto stage = player.GetTutorialStage();
    if (stage == TutorialStage::FirstDungeon || stage == TutorialStage::TutorialDungeon) selected = game.GetTutorialDungeonId();
    else if (selected.IsEmpty()) selected = metagame.DungeonEngine->GetCurrentDungeonId();
    auto* dungeon = selected.IsEmpty() ? nullptr : metagame.DungeonEngine->GetDungeon(selected);
    if (!dungeon) return;
    auto& data = *dungeon->Data;
    auto show = [this](const std::string& cost, const char* icon) {
        parts->Cost->SetText(cost);
        parts->CostIcon->Sprite = icon;
    };
    if (data.IsGuildBossDungeon) {
        bool isLent = !metagame.PartyEngine->PartyFriendHero.IsEmpty();
        show(Format("{0}{1}", data.EnergyCost, isLent ? Format("+{0}", GuildBossEngine::GuildBossReinforcementCost) : ""), "GuildBossEnergy");
    } else if (data.IsPvPDungeon()) {
        show(Format("{0}", data.EnergyCost), "PvPEnergy");
    } else {
        show(Format("{0}", metagame.ConfigEventEngine->GetDungeonEnergyCost(data.EnergyCost)), "Energy");
    }
}

void Reinforcements::ShowParty() {
    DespawnChildren(*parts->Party);
    auto party = metagame.PartyEngine->GetCurrentParty(PartyOf(content));
    for (auto& id : party) {
        auto* hero = id.IsEmpty() ? nullptr : metagame.HeroEngine->TryGetHero(id);
        if (!hero) continue;
        auto& face = world.The<Content>().Make("Menu/HeroFace", *parts->Party);
        ShowMember(face, First(hero->Elements()));
        face.Search("Portrait")->GetOrAdd<Image>().Sprite = Format("{0}_Portrait", PortraitOf(metagame, hero->HeroDataId));
    }
    parts->AttackPower->SetText(Format("{0}", metagame.HeroEngine->GetPartyPower(party.Heroes(), content == ReinforcementContent::GuildReinforcements)));
}

void Reinforcements::RefreshReinforcements() {
    if (!IsOpen() && !screen->IsActive()) return;
    bool isGuild = content == ReinforcementContent::GuildReinforcements, isInGuild = metagame.GuildEngine->IsGuildMember();
    parts->FriendContent->SetActive(content == ReinforcementContent::Reinforcements || (isGuild && isInGuild));
    parts->GuildFriendContent->SetActive(isGuild && !isInGuild);
    parts->GuildTeaser->SetActive(isGuild && !isInGuild);
    parts->PvP->SetActive(content == ReinforcementContent::PvP && meta.PvPMenu->RefreshPvPBattlePreparation());
    parts->ItemsUI->SetActive(content != ReinforcementContent::PvP);
    parts->GuildReinforcementCost->SetText(Format("{0}", GuildBossEngine::GuildBossReinforcementCost));
    ShowParty();
    RefreshEnergyCost();
    if (parts->FriendContent->ActiveSelf()) Fill();
}

// --- heroes to borrow ---

void Reinforcements::Fill() {
    bool isGuild = content == ReinforcementContent::GuildReinforcements;
    auto lenders = isGuild ? metagame.GuildEngine->GetSortedGuildReinforcementIds() : metagame.FriendEngine->SortedReinforcementIds();
    parts->NoReinforcementsFound->SetActive(lenders.empty());
    parts->Lenders.Fill(*parts->Friends, std::move(lenders), [this](auto& id, Row& row) {
        OnTap(*row.Touch, [this, id] { Choose(id); });
        Show(id, row);
    });
}

void Reinforcements::Show(const FriendId& id, Row& row) {
    auto* lender = metagame.PartyEngine->GetFriend(id);
    auto* hero = lender ? metagame.HeroEngine->TryGetHero(lender->HeroId) : nullptr;
    if (!hero) return;
    auto card = row.HeroCard->InChildren<HeroLayout>(true);
    if (!card) {
        card = hub.HeroHandler->InstantiateMenuHeroLayoutSmall(&row.Root().GetOrAdd<PooledInstance>());
        card->Owner().SetParent(*row.HeroCard);
        ScaleToParent(card->Owner());
    }
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    callbacks->IsLevelActive = [](auto&) { return false; };
    callbacks->OnClick = [this](auto& chosen, auto&) { meta.HeroInfo->OpenHeroInfo(HeroId(chosen.StringValue()), {.ShowAvailability = true}); };
    card->ResetHeroLayoutSmall(hero->Id, hero->HeroDataId, true, callbacks);

    bool isFriend = lender->Status == FriendStatus::Friend, isGuild = content == ReinforcementContent::GuildReinforcements;
    bool isFree = isGuild || metagame.FriendEngine->GetFriendAvailability(id);
    row.PlayerName->SetText(ShownName(lender->Name, lender->BetaPlayer));
    row.Rank->SetText(Format("{0}", lender->Rank));
    row.Friend->SetActive(isFriend && !isGuild);
    row.SelectedMark->SetActive(metagame.PartyEngine->PartyFriendHero == lender->HeroId);
    row.Cooldown->SetActive(!isFree);
    row.CooldownText->SetText(Format("{0}:{1}", Localized("reinforcement.availablein"),
                                     FormatToTime(metagame, int32_t(metagame.FriendEngine->GetFriendCoolDownSeconds(id)), false, false, Str::TimeFormat::Short)));
    ShowSkills(id, hero->Id, row);
}

// Grayed where the skill does not serve: a stranger's leader skill, a combo without its partners.
void Reinforcements::ShowSkills(const FriendId& id, const HeroId& heroId, Row& row) {
    auto& hero = metagame.HeroEngine->GetHero(heroId);
    auto show = [](Object& icon, const std::string& sprite, bool serves, std::string_view info, std::string description) {
        icon.SetActive(!sprite.empty());
        icon.Search("Icon")->GetOrAdd<Image>().Sprite = sprite;
        icon.GetOrAdd<VisibilityGroup>().Gray = !serves;
        auto& button = icon.GetOrAdd<InfoButton>();
        button.InfoId = InfoDataId(info);
        button.DescriptionVariables = {std::move(description)};
    };
    auto* lender = metagame.PartyEngine->GetFriend(id);
    bool serves = lender->Status == FriendStatus::Friend || content == ReinforcementContent::GuildReinforcements;
    auto* skill = conf.skills.Find(hero.HeroData().LeaderSkill);
    show(*row.FriendSkillIcon, skill ? skill->IconId : "", serves, serves ? "Ability.Description" : "FriendSkill.Unavailable", skill ? skill->Description() : "");
    auto& abilities = hero.HeroData().Abilities;
    auto* ability = abilities.empty() ? nullptr : conf.abilities.Find(abilities.front());
    show(*row.SkillIcon, ability ? ability->IconId : "", true, "Ability.Description",
         ability ? FormatAbilityDescription(metagame, *ability, hero.AbilityLevel()) : "");
    auto* combo = metagame.HeroEngine->GetHeroComboAbility(heroId);
    bool isComplete = combo && std::ranges::all_of(ComboGroups(metagame, *combo, hero.HeroDataId), [&](auto& group) {
        return std::ranges::find(group, hero.HeroDataId) != group.end() || !OwnComboHero(metagame, group, true).IsEmpty();
    });
    show(*row.ComboSkillIcon, combo ? combo->IconId : "", isComplete, isComplete ? "Ability.Description" : "ComboSkill",
         combo ? FormatAbilityDescription(metagame, *combo, hero.ComboAbilityLevel()) : "");
}

void Reinforcements::Choose(const FriendId& id) {
    auto* lender = metagame.PartyEngine->GetFriend(id);
    if (!lender) return;
    bool isChosen = metagame.PartyEngine->PartyFriendHero == lender->HeroId;
    if (isChosen) GameExts::RemoveReinforcement(game);
    else GameExts::AddReinforcement(game, id, lender->HeroId);
    meta.TutorialClient->NextSlideOnAction("SelectReinforcement");
}

void Reinforcements::ChooseDefault() {                                      // the best who is free, once the player has learnt of it
    if (!metagame.PartyEngine->PartyFriendHero.IsEmpty() || !metagame.DungeonEngine->HasFinished(DungeonId("dung3"))) return;
    for (auto& id : metagame.FriendEngine->SortedReinforcementIds())
        if (auto* lender = metagame.PartyEngine->GetFriend(id); lender && metagame.FriendEngine->GetFriendAvailability(id))
            return GameExts::AddReinforcement(game, id, lender->HeroId);
}

}

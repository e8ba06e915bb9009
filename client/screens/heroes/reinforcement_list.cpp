/*
 * Lists the lenders whose hero can help in battle, from the friends or from the guild, and lets
 * the player take one or give the choice back. Init must come first: it stores the hub through
 * which the other methods reach the rules, and Populate reports failure until then. Populate hands
 * over the ids in the order the rules sorted them, and Show fills a row for each. The chosen hero
 * is not stored here but read from PartyEngine, where Show and Choose both look it up.
 */
#include "client/screens/heroes/reinforcement_list.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "client/visuals/combo_heroes.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/info_client.h"
#include "client/visuals/texts.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/game/game_exts.h"
#include "engine/game/metagame.h"
#include "engine/player/friend.h"
#include "engine/player/hero.h"
#include "engine/rules/guild/friend_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct ReinforcementList::Row : ViewOf<ReinforcementList::Row> {
    static inline const Strings Of{"ReinforcementLayout"};
    Link<Object> HeroCard{*this, "HeroCard"}, Friend{*this, "Friend"}, Cooldown{*this, "Cooldown"}, SelectedMark{*this, "SelectedMark"},
        Choice{*this, "Choice"};
    Link<Text> PlayerName{*this, "PlayerName"}, Rank{*this, "Rank"}, CooldownText{*this, "CooldownText"};
    Link<InfoButton> FriendSkillIcon{*this, "FriendSkillIcon"}, SkillIcon{*this, "SkillIcon"}, ComboSkillIcon{*this, "ComboSkillIcon"};
    Link<Button> Touch{*this, ""};
};

void ReinforcementList::RegisterTypes(Types& types) {
    types.Add<ReinforcementList>("ReinforcementList").Field("EmptyComponent", &ReinforcementList::EmptyComponent);
}

ReinforcementList::ReinforcementList()
    : lenders(std::make_unique<TemplateRows<FriendId, Row>>(*this, [this](auto& id, auto& row, int32_t) { Show(row, id); })) {}
ReinforcementList::~ReinforcementList() = default;

void ReinforcementList::Init(bool fromGuild) {
    hub = ClientHandler::Of(World());
    // The flag selects the source of ids, the test for availability and the texts, so it has to be
    // set before Refresh draws anything.
    isGuild = fromGuild;
    Refresh();
}

bool ReinforcementList::Populate() {
    // False means that Init has not run yet; a list without lenders still returns true.
    if (!hub) return false;
    auto& metagame = hub->Game.Metagame();
    for (auto& id : isGuild ? metagame.GuildEngine->GetSortedGuildReinforcementIds() : metagame.FriendEngine->SortedReinforcementIds()) AddItem(*lenders, id);
    return true;
}

bool ReinforcementList::IsAvailable(const FriendId& id) const {
    auto& metagame = hub->Game.Metagame();
    return isGuild ? metagame.GuildEngine->IsGuildFriendAvailable(id) : metagame.FriendEngine->GetFriendAvailability(id);
}

void ReinforcementList::Choose(const FriendId& id) {
    // Lender and availability are checked again at the tap, because either may have changed since
    // the row was drawn.
    auto* lender = hub->Game.Metagame().PartyEngine->GetFriend(id);
    if (!lender || !IsAvailable(id)) return;
    World().The<Input>().IgnoreSecondTap();                                 // it would take back what the first one did
    // The comparison is by hero, so a tap on the lender whose hero is already chosen takes the
    // choice back. The tutorial moves on only after a hero was added.
    if (hub->Game.Metagame().PartyEngine->PartyFriendHero == lender->HeroId) return GameExts::RemoveReinforcement(hub->Game);
    GameExts::AddReinforcement(hub->Game, id, lender->HeroId);
    hub->MetaClient->TutorialClient->NextSlideOnAction("SelectReinforcement");
}

void ReinforcementList::Show(Row& row, const FriendId& id) {
    auto& metagame = hub->Game.Metagame();
    auto* lender = metagame.PartyEngine->GetFriend(id);
    auto* hero = lender ? metagame.HeroEngine->TryGetHero(lender->HeroId) : nullptr;
    // Without a lender or a hero the row is left before anything is written to it; from here on
    // both pointers can be used freely.
    if (!hero) return;
    auto card = row.HeroCard->InChildren<HeroLayout>(true);
    // A row may come back with the card of an earlier lender. A new card is made only where there
    // is none, or cards would pile up in the row; an existing one is just reset to the new hero.
    if (!card) {
        card = hub->HeroHandler->InstantiateMenuHeroLayoutSmall(&row.Root().GetOrAdd<PooledInstance>());
        card->Owner().SetParent(*row.HeroCard);
        ScaleToParent(card->Owner());
    }
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    callbacks->IsLevelActive = [](auto&) { return false; };
    // A tap on the card opens the hero's details, while a tap on the row itself makes the choice.
    callbacks->OnClick = [this](auto& chosen, auto&) {
        hub->MetaClient->HeroInfo->OpenHeroInfo(HeroId(chosen.StringValue()), {.ShowAvailability = true});
    };
    card->ResetHeroLayoutSmall(hero->Id, hero->HeroDataId, true, callbacks);

    bool isNobodys = lender->Status == FriendStatus::Dummy;                 // who knows nobody yet is helped all the same
    row.PlayerName->SetText(isNobodys ? hero->HeroData().Name() : ShownName(lender->Name, lender->BetaPlayer));
    row.Rank->SetText(lender->Rank);
    row.Friend->SetActive(!isGuild && lender->Status == FriendStatus::Friend);
    row.SelectedMark->SetActive(metagame.PartyEngine->PartyFriendHero == lender->HeroId);
    bool isFree = IsAvailable(id);
    row.Cooldown->SetActive(!isFree);
    row.Choice->SetActive(isFree);
    // Lenders from the guild get a fixed text; for friends the remaining time is asked only while
    // they are not free.
    if (isGuild) row.CooldownText->SetText(metagame.GetLocalization("reinforcement.alreadyused"));
    else if (!isFree) {
        auto left = FormatToTime(metagame, int32_t(metagame.FriendEngine->GetFriendCoolDownSeconds(id)), false, false, Str::TimeFormat::Short);
        row.CooldownText->SetText(Format("{0}:{1}", metagame.GetLocalization("reinforcement.availablein"), left));
    }
    ShowSkills(row, *lender);
    // Set on each drawing, since the row may now stand for another lender; the id is copied into
    // the function for that reason. A lender who is not free keeps a handler too, and Choose turns
    // the tap down.
    OnTap(*row.Touch, [this, id] { Choose(id); }, isFree ? "UITap" : "");
}

// Gray where it does not serve here: a stranger's leader skill, a combo without its partners.
void ReinforcementList::ShowSkills(Row& row, const Friend& lender) {
    auto& metagame = hub->Game.Metagame();
    auto& hero = metagame.HeroEngine->GetHero(lender.HeroId);
    // Writes every part of the icon, even when an empty sprite hides it, so nothing of an earlier
    // lender stays behind. An icon that does not serve turns gray but keeps its info.
    auto show = [](InfoButton& icon, const std::string& sprite, bool serves, const char* info, std::string description) {
        icon.Owner().SetActive(!sprite.empty());
        icon.Owner().Search("Icon")->GetOrAdd<Image>().Sprite = sprite;
        icon.Owner().GetOrAdd<VisibilityGroup>().Gray = !serves;
        icon.InfoId = InfoDataId(info);
        icon.DescriptionVariables = {std::move(description)};
    };
    // In the guild list each leader skill serves; among friends it takes the status Friend, and
    // otherwise the info says that the skill is unavailable.
    bool leads = isGuild || lender.Status == FriendStatus::Friend;
    auto* skill = metagame.Conf.skills.Find(hero.HeroData().LeaderSkill);
    show(*row.FriendSkillIcon, skill ? skill->IconId : "", leads, leads ? "Ability.Description" : "FriendSkill.Unavailable",
         skill ? skill->Description() : "");
    auto* ability = metagame.Conf.abilities.Find(hero.AbilityId());
    show(*row.SkillIcon, ability ? ability->IconId : "", true, "Ability.Description",
         ability ? FormatAbilityDescription(metagame, *ability, hero.AbilityLevel()) : "");

    AbilityDataId none("None");
    auto* combo = metagame.HeroEngine->GetHeroComboAbility(lender.HeroId);
    // The entry called None is treated like a missing combo, so the checks below see one case
    // only. Its icon and text are fetched again at the end for a hero without a combo.
    if (combo && combo->Id == none) combo = nullptr;
    // A group is covered by the lent hero's own kind or by a hero that OwnComboHero finds for it.
    auto isCovered = [&](auto& group) { return std::ranges::count(group, hero.HeroDataId) > 0 || !OwnComboHero(metagame, group, true).IsEmpty(); };
    auto groups = combo ? ComboGroups(metagame, *combo, hero.HeroDataId) : std::vector<std::vector<HeroDataId>>();
    // all_of is true for an empty list, so both hero lists are tested for content first. With the
    // groups {A, B} and {C}, a lent A and an own C complete the combo; without C it is gray. A
    // hero without a combo counts as complete, so its icon is not grayed.
    bool isComplete = !combo || (!combo->ComboHeroes.empty() && !combo->ComboHeroes2.empty() && std::ranges::all_of(groups, isCovered));
    if (!combo) combo = metagame.Conf.abilities.Find(none);
    show(*row.ComboSkillIcon, combo ? combo->IconId : "", isComplete, isComplete ? "Ability.Description" : "ComboSkill",
         combo ? FormatAbilityDescription(metagame, *combo, hero.ComboAbilityLevel()) : "");
}

}

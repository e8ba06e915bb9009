/*
 * Lets the player look at a hero's places for awakened skills, open one, and give up another hero
 * for a new skill in it. The path runs from ShowSlots over OpenInfo and OpenSacrifices to
 * TryAwaken, Awaken and Finish, which opens the result. Three fields tie the steps together: hero
 * is taken from the hero details by ShowSlots, slot is the open place or -1, and chosen is the
 * hero to be given up. The views are redrawn from these and from the rules, so a change of hero or
 * slot has to come before the drawing.
 */
#include "client/screens/heroes/awakening.h"

#include "client/screens/heroes/awaken_skill_list.h"
#include "client/screens/heroes/hero_collection_list.h"
#include "client/screens/heroes/hero_info.h"
#include "client/screens/heroes/sacrifice_panel.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/hero_stars.h"
#include "client/visuals/info_client.h"
#include "core/log.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/awaken_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/audio/audio.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// The three inner views look for their links below their own objects, which are links of this
// outer view. So the outer one is bound first and the inner ones in the constructor.
struct Awakening::Parts : ViewOf<Awakening::Parts> {
    static inline const Strings Of{"Screens/HeroInfo"};
    struct Places : View {
        // The position in this collection is the slot number that the rules are asked about.
        Links<Object> All{*this, "Slot0*"};
    };
    struct Info : ViewOf<Info> {
        static inline const Strings Of{"Heroes/AwakenPanel"};
        Link<Panel> Root{*this, ""};
        Link<Button> Background{*this, "Background"}, CloseButton{*this, "CloseButton"}, AwakenSkillButton{*this, "AwakenSkillButton"};
        Link<Object> Icon{*this, "SkillIcon"}, PoolInfo{*this, "PoolInfo"}, PoolList{*this, "PoolList"}, ButtonArea{*this, "ButtonArea"},
            SacrificePortrait{*this, "SacrificePortrait"};
        Link<Text> Name{*this, "Name"}, Rank{*this, "Rank"}, Description{*this, "Description"}, PoolName{*this, "PoolName"},
            PoolDescription{*this, "PoolDescription"}, SacrificeInfo{*this, "SacrificeInfo"}, SacrificeAmount{*this, "SacrificeAmount"},
            AwakenCost{*this, "AwakenCost/Amount"}, ButtonLabel{*this, "AwakenSkillButton/Text"};
    };
    struct Sacrifices : ViewOf<Sacrifices> {
        static inline const Strings Of{"Heroes/AwakenSacrificePanel"};
        Link<Panel> Root{*this, ""};
        Link<Button> CloseButton{*this, "CloseButton"}, AwakenButton{*this, "AwakenButton"};
        Link<HeroCollectionList> List{*this, "SacrificeList"};
        Link<Object> OldSkill{*this, "OldSkill"}, SkillArrow{*this, "SkillArrow"}, NewSkill{*this, "NewSkill"},
            StarsRequired{*this, "StarsRequired"}, NormalHint{*this, "NormalMaterialHint"}, ReinforceHint{*this, "ReinforceMaterialHint"},
            ConvertHint{*this, "ConvertMaterialHint"};
        Link<Text> Description{*this, "SkillDescription"}, SelectedCount{*this, "SelectedCount"}, RequiredCount{*this, "RequiredCount"},
            AwakenCost{*this, "AwakenCost"}, ButtonLabel{*this, "AwakenButton/Text"};
    };
    Link<Object> SkillSlots{*this, "SkillSlots"}, AwakenPanel{*this, "AwakenPanel"}, SacrificePanel{*this, "AwakenSacrificePanel"};
    Places Slots;
    Info Panel;
    Sacrifices Picker;
};

Awakening::Awakening(MetaClient& client) : ClientBase(client, ScreenType::HeroInfo), parts(Bound<Parts>()), result(meta) {
    parts->Slots.Bind(*parts->SkillSlots);
    parts->Panel.Bind(*parts->AwakenPanel);
    parts->Picker.Bind(*parts->SacrificePanel);
    OnBack(*parts->Panel.CloseButton, 250, [this] { CloseInfo(); });
    OnTap(*parts->Panel.Background, [this] { CloseInfo(); });
    OnTap(*parts->Panel.AwakenSkillButton, [this] { OpenSacrifices(); });
    OnBack(*parts->Picker.CloseButton, 300, [this] { parts->Picker.Root->Hide(); });
    OnTap(*parts->Picker.AwakenButton, [this] { TryAwaken(); });

    auto& info = *meta.HeroInfo;
    info.Opened.Add(*this, [this] { ShowSlots(); });
    // The open place is closed before ShowSlots may take another hero, so slot never refers to a
    // place of the one shown before.
    info.TabOpened.Add(*this, [this](auto&) {
        CloseInfo();
        ShowSlots();
    });
    info.Closed.Add(*this, [this] { CloseInfo(); });
    meta.HeroesChanged.Add(*this, [this] {
        // Nothing is drawn while the screen is away; Opened draws the places when it comes back.
        if (!screen->IsActive()) return;
        // The places come first, since ShowSlots also sets the hero that ShowInfo reads. ShowInfo
        // does nothing by itself when no place is open.
        ShowSlots();
        ShowInfo();
    });
}
Awakening::~Awakening() = default;

// Looked up at each use instead of being kept, so no reference has to outlast a change among the
// player's heroes.
const Hero& Awakening::TheHero() const { return metagame.HeroEngine->GetHero(hero); }

// --- the places for skills ---

void Awakening::ShowSlots() {
    hero = meta.HeroInfo->CurrentHeroId();
    if (hero.IsEmpty()) return parts->SkillSlots->SetActive(false);         // a kind of hero has none
    for (size_t i = 0; i < parts->Slots.All.size(); i++) ShowSlot(int32_t(i), parts->Slots.All[i]);
    // The row goes away when none of its places is in use. This reads each place's own flag, which
    // ShowSlot has just set and which doesn't depend on whether the row itself is visible.
    parts->SkillSlots->SetActive(std::ranges::any_of(parts->Slots.All, [](auto& place) { return place->ActiveSelf(); }));
}

// The status decides between three outcomes: no place at all, a locked icon that only explains
// itself when touched, or an icon that opens the place. The last shows the skill if there is one
// and otherwise its pool.
void Awakening::ShowSlot(int32_t index, Object& place) {
    auto& rules = *metagame.AwakenEngine;
    auto status = rules.HeroAwakenStatus(hero, index);
    // Cleared before the early return, so that a place that is hidden now doesn't come back later
    // with an old icon.
    DespawnChildren(place);
    place.SetActive(status != AwakenStatus::None && status != AwakenStatus::Unavailable);
    if (!place.ActiveSelf()) return;

    if (status == AwakenStatus::Locked || status == AwakenStatus::ComingSoon) {
        bool isAnnounced = status == AwakenStatus::ComingSoon;
        // Being locked settles the picture whatever the pool is; what sets an announced place
        // apart is the missing requirement and the other text on touch.
        auto& icon = InstantiateAwakenSkillPool(place, isAnnounced ? "ComingSoon" : rules.GetHeroAwakenSkillPool(hero, index), true);
        int32_t stars = AwakenEngine::AwakenSkillStarRequirement(index);
        icon.Search("Requirement")->SetActive(!isAnnounced);
        icon.Search("StarsNeeded")->GetOrAdd<Text>().SetText(stars);
        OnTap(icon.GetOrAdd<Button>(), [this, &icon, isAnnounced, stars] {
            if (isAnnounced) hub.InfoClient->InstantiateInfo(InfoDataId("AwakenSkill.ComingSoon"), icon);
            else hub.InfoClient->InstantiateInfo(InfoDataId("AwakenSkill.Locked"), icon, {LocalizedRarity(stars), stars});
        });
        return;
    }
    // Null for every status but Awakened, and the pool's icon then takes the skill's place.
    auto skill = status == AwakenStatus::Awakened ? TheHero().GetAwakenSkillData(index) : nullptr;
    auto& icon = skill ? InstantiateAwakenSkillIcon(place, skill->IconId, skill->Rank)
                       : InstantiateAwakenSkillPool(place, rules.GetHeroAwakenSkillPool(hero, index), false);
    OnTap(icon.GetOrAdd<Button>(), [this, index] { OpenInfo(index); });
}

// --- what one of them holds and could hold ---

void Awakening::OpenInfo(int32_t index) {
    meta.ForgetActivityUI();                                                // every opening is reported
    meta.SetActivityUI("awaken_info");
    // Set before ShowInfo, which gives up at once while slot is negative.
    slot = index;
    parts->Panel.Root->Show();
    ShowInfo();
}

void Awakening::CloseInfo() {
    parts->Picker.Root->Hide();
    parts->Panel.Root->Hide();
    // This also runs on a change of tab or when the details close, often with no place open. The
    // activity is forgotten only if OpenInfo had set one, so that of another view is left alone.
    if (slot < 0) return;
    slot = -1;
    meta.ForgetActivityUI();
}

void Awakening::ShowInfo() {
    if (slot < 0) return;
    ShowSkill();
    // Without the advanced tabs the skill can be looked at but not changed: pool, price and button
    // are hidden, and the steps that would fill them are skipped.
    bool canChange = meta.HeroInfo->ShowAdvancedTabs();
    parts->Panel.PoolInfo->SetActive(canChange);
    parts->Panel.ButtonArea->SetActive(canChange);
    parts->Panel.AwakenSkillButton->Owner().SetActive(canChange);
    if (!canChange) return;
    ShowPool();
    ShowMaterial();
}

void Awakening::ShowSkill() {
    auto& view = parts->Panel;
    // Null while the place is empty. Name and description then come from the texts for no skill,
    // the rank stays blank, and the pool's icon stands in.
    auto skill = TheHero().GetAwakenSkillData(slot);
    view.Name->SetText(skill ? skill->Name() : Localized("awakenskill.none.name"));
    view.Description->SetText(skill ? skill->Description() : Localized("awakenskill.none.desc"));
    view.Rank->SetText(skill ? skill->RankName() : "");
    DespawnChildren(*view.Icon);
    if (!skill) {
        InstantiateAwakenSkillPool(*view.Icon, metagame.AwakenEngine->GetHeroAwakenSkillPool(hero, slot), false);
        return;
    }
    view.Rank->Color = GetAwakenRankTextColor(skill->Rank);
    InstantiateAwakenSkillIcon(*view.Icon, skill->IconId, skill->Rank);
}

void Awakening::ShowPool() {
    auto pool = metagame.AwakenEngine->GetHeroAwakenSkillPool(hero, slot);
    parts->Panel.PoolName->SetText(AwakenEngine::GetAwakenSkillPoolName(pool));
    parts->Panel.PoolDescription->SetText(AwakenEngine::GetAwakenSkillPoolDescription(pool));
    // Handed to the list, which may call it after this method has ended, so the pool is held by
    // value. A pool that the rules don't know gives an empty list.
    auto getSkills = [this, pool] {
        auto* skills = metagame.AwakenEngine->GetAwakenSkillPool(pool);
        return skills ? *skills : std::vector<AwakenSkillDataId>();
    };
    // The list can ask again after CloseInfo has set slot to -1, hence the test before the hero is
    // asked. Id and rank must both match, or the same skill would be marked in all its ranks.
    parts->Panel.PoolList->GetOrAdd<AwakenSkillList>().Init(getSkills, [this](auto& id, AwakenRank rank) {
        return slot >= 0 && TheHero().GetAwakenSkillId(slot) == id && TheHero().GetAwakenSkillRank(slot) == rank;
    });
    constexpr size_t columns = 6, mostLines = 3, ranks = 3;                 // more can be scrolled
    constexpr float line = 82;
    // Adding columns - 1 rounds up to whole lines. 2 skills make 6 icons and 1 line, 82 high; 5
    // make 15 icons and 3 lines, 246 high; 7 would need 4 lines and are held at 3. An empty pool
    // still keeps 1 line.
    auto lines = std::clamp<size_t>((getSkills().size() * ranks + columns - 1) / columns, 1, mostLines);
    auto place = parts->Panel.PoolList->Place();
    place.H = line * float(lines);
    parts->Panel.PoolList->SetPlace(place);
}

void Awakening::ShowMaterial() {
    auto& view = parts->Panel;
    // Shows the first material that the rules accept for this place as an example; the picker may
    // offer others.
    auto [material, type] = metagame.AwakenEngine->FirstValidAwakenSacrificeType(hero, slot);
    ClientLog.Debug("SacrificeId: {0}, Type: {1}", material, type);
    auto* kind = conf.heroes.Find(material);                                // none where the tables have no material for this place
    // Without a known material nothing is counted, so the amount reads 0/1 and the description
    // stays blank.
    int32_t owned = kind ? metagame.AwakenEngine->AwakenMaterialsOwned(hero, material) : 0;
    view.AwakenCost->SetText(metagame.AwakenEngine->GetAwakenGoldCost(slot));
    view.SacrificeInfo->SetText(kind ? Format(Localized("awaken.sacrificedescription"), kind->Stars, kind->Name()) : "");
    view.SacrificeAmount->SetText(Format("{0}/{1}", owned, 1));
    view.SacrificeAmount->Color = AmountColor(owned > 0);
    hub.HeroHandler->ShowFace(*view.SacrificePortrait, material);
    view.ButtonLabel->SetText(ButtonText(type));
}

std::string Awakening::ButtonText(AwakenSacrificeType type) const {
    // The status comes before the type: a place without an awakened skill says awaken whatever is
    // given up for it. Only then do the three ways to reinforce share one word, and a normal
    // sacrifice falls to the default, reawaken.
    if (metagame.AwakenEngine->HeroAwakenStatus(hero, slot) != AwakenStatus::Awakened) return Localized("word.awaken.cap");
    switch (type) {
        case AwakenSacrificeType::ReinforceSilver:
        case AwakenSacrificeType::ReinforceGold:
        case AwakenSacrificeType::Reinforce: return Localized("word.reinforce.cap");
        case AwakenSacrificeType::Convert: return Localized("word.convert.cap");
        default: return Localized("word.reawaken.cap");
    }
}

// --- who is given up for it ---

void Awakening::OpenSacrifices() {
    // A choice made for another place or an earlier try must not carry over.
    chosen = {};
    auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
    callbacks->IsPartyLeader = callbacks->IsPartyMember = [](auto&) { return false; };      // the mark is that of the chosen one
    // The mark is worked out from chosen at the time of drawing, so Choose only has to change that
    // field and refresh the list.
    callbacks->GetElementState = [this](auto& id) { return AsHero(id) == chosen ? ElementStates::Selected : ElementStates::Normal; };
    callbacks->IsInUse = [this](auto& id) { return !InUseKey(AsHero(id)).empty(); };
    callbacks->GetInUseText = [this](auto& id) {
        auto key = InUseKey(AsHero(id));
        return key.empty() ? key : Localized(key);
    };
    callbacks->OnClick = [this](auto& id, auto&) { Choose(AsHero(id)); };
    auto getHeroes = [this] {
        auto heroes = player.HeroCollection().CollectedHeroes();
        // Heroes who fail on rarity, rank or status alone stay in the list, where InUseKey tells
        // why they can't be taken. Whoever fails for another reason is left out, and so is the
        // hero himself. With no open place the list is empty.
        std::erase_if(heroes, [&](auto& id) {
            return slot < 0 || id == hero ||
                   !metagame.AwakenEngine->IsHeroValidAwakenSacrifice(hero, slot, id, {.Rarity = true, .Rank = true, .Status = true});
        });
        return heroes;
    };
    parts->Picker.Root->Show();
    parts->Picker.List->Init({.GetHeroes = getHeroes, .Callbacks = std::move(callbacks)});
    ShowSacrifices();
}

std::string Awakening::InUseKey(const HeroId& id) const {
    // Something that holds the hero is named before any rule about the sacrifice.
    if (auto hold = WhatHolds(meta, id, false); !hold.empty()) return Format("herolayout.{0}", std::string(hold));
    auto isValid = [&](AwakenAllowances invalid) { return slot >= 0 && metagame.AwakenEngine->IsHeroValidAwakenSacrifice(hero, slot, id, invalid); };
    if (isValid({})) return "";
    // Each test allows one shortcoming less, so the first that fails names the reason: status,
    // then rank, and what is left is rarity. A hero short of both rank and rarity passes with both
    // allowed, fails with rarity alone, and gets the text about rank. With no open place every
    // test fails, so nobody can be chosen.
    if (!isValid({.Rarity = true, .Rank = true})) return "herolayout.awaken_required";
    if (!isValid({.Rarity = true})) return "herolayout.awaken_rank";
    // The key carries the hero's own stars: with 4 of them it is herolayout.4star.
    return Format("herolayout.{0}star", metagame.HeroEngine->GetHero(id).HeroData().Stars);
}

void Awakening::Choose(const HeroId& id) {
    if (!InUseKey(id).empty()) return;
    // Touching the chosen hero again takes the choice back; touching another one replaces it, as
    // only one is given up.
    chosen = id == chosen ? HeroId() : id;
    ShowSacrifices();
    parts->Picker.List->Refresh();
}

void Awakening::ShowSacrifices() {
    auto& view = parts->Picker;
    auto& rules = *metagame.AwakenEngine;
    int32_t stars = AwakenEngine::AwakenSkillStarRequirement(slot);
    ShowExchange();
    RefreshStars(*view.StarsRequired, stars, stars);
    view.AwakenCost->SetText(rules.GetAwakenGoldCost(slot));
    view.SelectedCount->SetText(chosen.IsEmpty() ? "0" : "1");
    // Gray is only the look. A touch still reaches TryAwaken, which passes the empty choice on to
    // the rules.
    view.AwakenButton->Owner().GetOrAdd<VisibilityGroup>().Gray = chosen.IsEmpty();
    view.RequiredCount->SetText("/1");
    // A table filled with nothing but empty ids counts as having no material, so its hint stays
    // hidden.
    auto hasAny = [](auto& materials) { return std::ranges::any_of(materials, [](auto& kind) { return !kind.IsEmpty(); }); };
    auto& globals = *conf.globals;
    view.NormalHint->SetActive(hasAny(globals.AwakenMaterialIds));
    view.ReinforceHint->SetActive(hasAny(globals.AwakenReinforceIds) || hasAny(globals.AwakenReinforceSilverIds) || hasAny(globals.AwakenReinforceGoldIds));
    view.ConvertHint->SetActive(hasAny(globals.AwakenConvertIds));
}

void Awakening::ShowExchange() {
    auto& view = parts->Picker;
    auto skill = TheHero().GetAwakenSkillData(slot);
    // Stays normal until there is both a skill to change and a hero to give up, as the kind of
    // exchange depends on the two together.
    auto type = AwakenSacrificeType::Normal;
    DespawnChildren(*view.NewSkill);
    DespawnChildren(*view.OldSkill);
    InstantiateAwakenSkillPool(*view.NewSkill, "ComingSoon", false);        // which one it will be nobody knows
    if (skill) InstantiateAwakenSkillIcon(*view.OldSkill, skill->IconId, skill->Rank);
    view.OldSkill->SetActive(skill != nullptr);
    view.SkillArrow->SetActive(skill != nullptr);
    if (skill && !chosen.IsEmpty())
        type = metagame.AwakenEngine->GetAwakenSacrificeType(TheHero().HeroDataId, slot, metagame.HeroEngine->GetHero(chosen).HeroDataId);

    // An empty place announces a new skill even when a hero is chosen. With a skill, the text
    // first asks for a sacrifice and then follows the type.
    auto effect = !skill ? "newskill" : chosen.IsEmpty() ? "selectsacrifice" : NameOf(type);
    auto text = Localized(Format("awaken.description.{0}", effect));
    // Only the plain kind of reinforcing names the rank to come, one above the present: value 0
    // leads to the name of value 1.
    if (skill && type == AwakenSacrificeType::Reinforce) text = Format(text, Localized(Format("awakenrank.{0}", AwakenRank(int32_t(skill->Rank) + 1))));
    view.Description->SetText(text);
    view.ButtonLabel->SetText(ButtonText(type));
}

// The same number goes with all that is reported about this try.
static int32_t TrackingNumber(int64_t time) {
    constexpr int64_t fromYearOneTo1970 = 62'135'596'800'000;
    // Keeps the low 32 bits of the milliseconds since year one: time 0 gives 304928768. The
    // numbers repeat after 2^32 ms, nearly 50 days, and half of them are negative, so they tell
    // tries apart but don't order them.
    return int32_t(uint32_t(time + fromYearOneTo1970));
}

void Awakening::TryAwaken() {
    auto& heroes = *metagame.HeroEngine;
    // The empty choice is tested first, so no hero is looked up for it. Heroes who exist only as
    // awakening material go without a question.
    if (chosen.IsEmpty() || heroes.HeroIsAwakenMaterial(heroes.GetHero(chosen).HeroDataId)) return Awaken();
    // CloseInfo sets slot to -1, so closing the place while the question is open also makes a late
    // yes do nothing.
    meta.Dialogs->AskToGiveAway({chosen}, [this, asked = slot] {
        if (slot == asked) Awaken();                                        // or he was led away from the question
    });
}

void Awakening::Awaken() {
    // Hero and slot are copied into the attempt, because the player may have moved on before the
    // answer comes. Finish gets the same number that the rules are given.
    AwakenAttempt attempt{hero, slot, TrackingNumber(game.Clock.MillisecondsSinceEpoch())};
    auto answered = hub.ActionBlocker->Until([this, attempt](bool success) { Finish(attempt, success); });
    metagame.AwakenEngine->TryAwakenHeroSkill(hero, slot, chosen, attempt.TrackingInstance, std::move(answered));
}

void Awakening::Finish(const AwakenAttempt& attempt, bool success) {
    // The picker stays open with its choice, so the player can try again or take another hero.
    if (!success) return ShowSacrifices();                                  // the rules have said why
    parts->Picker.Root->Hide();
    chosen = {};
    // Places and open panel are redrawn with the new skill before the result opens on top of them.
    meta.HeroesChanged();
    hub.RefreshPlayerStats();
    result.Open(attempt);
    auto& audio = world.The<Audio>();
    audio.Play("MonsterAppear", {.Delay = 0.1f, .Variation = "MonsterAppear4"});
    audio.Play("UIReward", {.Variation = "Hero"});
    audio.Play("UIReward", {.Delay = 0.3f, .Variation = "Epic"});
}

}

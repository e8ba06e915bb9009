/*
 * Runs the fort screen: raising the walls, and choosing the party that defends them. When the
 * screen is enabled it refreshes the upgrade figures, builds the hero list if that is stale, and
 * then draws the party. The editing flag is shared by the buttons, the card callbacks and both
 * ways out: it goes up in OpenPvPPartyEdit and comes down when the party is confirmed or, on
 * leaving, reloaded. The party itself is held by PvPEngine; this class sends it changes and
 * redraws from what it answers.
 */
#include "client/screens/arena/fort.h"

#include "client/screens/arena/pvp_menu.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/heroes/hero_collection_list.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/menu_mix.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/text_helpers.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/arena/pvp_shop_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/input.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// The widgets the screen drives, each found by its path in the Screens/Fort view, so an object
// renamed there must be renamed here as well.
struct Fort::Parts : ViewOf<Fort::Parts> {
    static inline const Strings Of{"Screens/Fort"};
    Link<Button> ScreenBackground{*this, "ScreenBackground"}, Upgrade{*this, "UpgradeButton"}, Edit{*this, "PartyEditButton"},
        Ready{*this, "PartyReadyButton"};
    Link<Text> Level{*this, "CurrentLevel"}, MaxLevel{*this, "MaxLevel"}, Buff{*this, "CurrentBuff"}, NextBuff{*this, "NextLevelBuff"},
        RankRequirement{*this, "RankRequirement"}, Cost{*this, "UpgradeCost"}, HeroCount{*this, "HeroCount"}, Power{*this, "PartyPower"},
        Size{*this, "PartySize"}, Health{*this, "HP"}, Defence{*this, "Def"}, Recovery{*this, "Rec"},
        SkillTitle{*this, "LeaderSkill/Title"}, SkillDescription{*this, "LeaderSkill/Description"};
    Link<Image> SkillIcon{*this, "LeaderSkill/Icon"};
    Link<Object> UpgradePanel{*this, "UpgradePanel"}, Slots{*this, "PartySlots"}, Attack{*this, "AttackPower"};
    Link<HeroCollectionList> Heroes{*this, "HeroList"};
    Link<Animator> Look{*this, ""}, Content{*this, "MainContent"};
};

Fort::Fort(MetaClient& client) : ClientBase(client, ScreenType::Fort), parts(Bound<Parts>()), cards(meta) {
    OnBack(*parts->ScreenBackground, 100, [this] { CloseFortScreen(); });
    OnTap(*parts->Upgrade, [this] {
        if (metagame.PvPShopEngine->TryUpgradePvPFort()) {
            hub.RefreshPlayerStats();
            world.The<Audio>().Play("UIReward", {.Variation = "Small"});
            auto& input = world.The<Input>();
            input.IgnoreSecondTap();                                        // the next wall is dearer
            input.DelaySecondTap();
        }
        // Refreshed whether or not the upgrade went through, so a refused tap also ends with
        // figures that match the player's level and gold.
        RefreshFortScreen();
    });
    OnTap(*parts->Edit, [this] { OpenPvPPartyEdit(); });
    OnTap(*parts->Ready, [this] { ConfirmPvPParty(); });
    // Slots are counted from 1 in the view and from 0 in the party, so i = 0 listens on Slot1/BG.
    // A slot the view lacks is passed over. The index is captured by value because the loop
    // variable is gone when a tap comes.
    for (int32_t i = 0; i < metagame.PartyEngine->MaxPartyHeroCount(); i++)
        if (auto ground = parts->Slots->Search(Format("Slot{0}/BG", i + 1))) OnTap(ground->GetOrAdd<Button>(), [this, i] { FillEmptySlot(i); }, "");
    screen->Enabled.Add(*this, [this] {
        auto& audio = world.The<Audio>();
        audio.Play("MakerShop", {.Variation = "Enter"});
        LowerMusic(audio);
        RefreshFortScreen();
    });
    screen->Disabled.Add(*this, [this] { Leave(); });
    // The badge is 1 or 0: PvP unlocked, rank reached, walls below the top level, and gold for the
    // next one. At the top level it is 0 however much gold there is.
    hub.MarkerManager->Add("Fort", [this] {
        auto& shop = *metagame.PvPShopEngine;
        bool mayBuild = metagame.PvPEngine->PvPUnlocked() && player.Level() >= shop.PvPFortRankRequirement() && player.PvPFortLevel() < shop.PvPFortMaxLevel();
        return int32_t(mayBuild && player.Gold() >= shop.PvPFortUpgradeCost());
    });
    meta.HeroesChanged.Add(*this, [this] {
        // A hidden screen needs no redraw here, as the Enabled handler refreshes the party anyway.
        if (screen->IsActive()) RefreshParty();
    });
}
Fort::~Fort() = default;

void Fort::OpenFortScreen() { screens.GoToScreen(ScreenType::Fort); }

void Fort::CloseFortScreen() {
    // A refused party keeps the window open. A confirmed one clears the flag, so Leave does not
    // confirm it a second time.
    if (editing && !ConfirmPvPParty()) return;
    screens.DisableWindow();
    meta.TutorialClient->NextSlideOnAction("CloseFort");
}

void Fort::Leave() {
    // Here the window can no longer be kept open, so a refused party is given up instead of
    // holding the screen in its edit.
    if (editing && !ConfirmPvPParty()) {
        metagame.PvPEngine->LoadPvpParty();                                 // as it was before the edit
        // Comes after the reload, because SetEditing redraws the party from the engine and would
        // otherwise show the refused one.
        SetEditing(false);
    }
    auto& audio = world.The<Audio>();
    audio.Play("MakerShop", {.Variation = "Exit"});
    RaiseMusic(audio, 1);
    meta.SetActivityUI("pvp_hub");
}

// --- the walls ---

void Fort::RefreshFortScreen() {
    meta.TutorialClient->NextSlideOnAction("GoToFort");
    parts->Edit->Owner().SetActive(!editing);
    parts->Ready->Owner().SetActive(editing);
    ShowUpgrade();
    // Must come before RefreshParty, which refreshes the rows of this list.
    if (isStale) InitPvPHeroCollection();
    RefreshParty();
}

void Fort::ShowUpgrade() {
    auto& shop = *metagame.PvPShopEngine;
    int32_t level = player.PvPFortLevel(), most = shop.PvPFortMaxLevel(), rank = shop.PvPFortRankRequirement(), cost = shop.PvPFortUpgradeCost();
    parts->Level->SetText(level);
    parts->MaxLevel->SetText(Format("/{0}", most));
    parts->Buff->SetText(Str::FormatDecimal(shop.PvPGetFortHealthMultiplier(level), "x{0}"));
    parts->NextBuff->SetText(Str::FormatDecimal(shop.PvPGetFortHealthMultiplier(level + 1), "x{0}"));
    bool canGrow = level < most, hasRank = player.Level() >= rank;
    for (auto* part : {&*parts->UpgradePanel, &parts->Upgrade->Owner()}) part->SetActive(canGrow);
    // The rank is named only when it is what stands in the way: not at the top level, and not once
    // the player has reached it.
    parts->RankRequirement->Owner().SetActive(canGrow && !hasRank);
    parts->RankRequirement->SetText(Format(Localized("fort.upgraderankrequired"), rank));
    parts->Cost->SetText(PriceText(cost, player.Gold()));
    // Both conditions count. With rank 12 where 10 is needed, but 500 gold for a cost of 800, the
    // button is shown without the rank text and cannot be pressed.
    parts->Upgrade->Interactable = hasRank && player.Gold() >= cost;
}

// --- who stands on them ---

void Fort::OpenPvPPartyEdit() {
    meta.TutorialClient->NextSlideOnAction("PvPPartyEdit");
    // The engine starts its edit before the flag goes up, since SetEditing redraws at once from
    // the engine's party.
    metagame.PvPEngine->BeginPvpPartyEdit();
    SetEditing(true);
}

bool Fort::ConfirmPvPParty() {
    // Returning before SetEditing leaves the flag and the buttons in edit mode; both
    // CloseFortScreen and Leave rely on the false.
    if (!metagame.PvPEngine->ConfirmPvpParty()) return false;               // the rules say why
    meta.TutorialClient->NextSlideOnAction("PvPPartyEditFinish");
    SetEditing(false);
    return true;
}

void Fort::SetEditing(bool value) {
    // Set first, because the card callbacks read this flag during the RefreshParty below.
    editing = value;
    for (auto* part : {&parts->Look, &parts->Content}) (*part)->SetBool("Choosing", value);
    parts->Content->SetTrigger(value ? "ShowCollection" : "ShowFortContent");
    parts->Edit->Owner().SetActive(!value);
    parts->Ready->Owner().SetActive(value);
    RefreshParty();
    // The arena page shows the same defenders and their power, so it is redrawn along with this
    // screen.
    meta.PvPMenu->RefreshPlayer();
}

// Toggles by present membership: a hero outside the defence is offered to the engine, marked as
// seen and the Heroes badge is recounted; one inside is taken out. Nothing is redrawn here.
void Fort::Touch(const HeroId& hero, bool isPartyClick) {
    auto& pvp = *metagame.PvPEngine;
    if (!pvp.IsPvPPartyMember(hero)) {
        pvp.TryAddToPvpParty(hero);
        metagame.HeroEngine->SetHeroSeen(hero);
        return hub.MarkerManager->RefreshAllMarkers("Heroes");
    }
    pvp.TryRemoveFromPvpParty(hero);
    // Erasing before the push keeps a hero in the list once, at the place of the latest removal:
    // with A and B removed, A put back and tapped out again gives B, A. A hero taken out by a tap
    // elsewhere than on the party is forgotten, so an empty slot will not bring it back.
    std::erase(removed, hero);
    if (isPartyClick) removed.push_back(hero);
}

// Puts the hero last tapped out of the defence into the tapped slot. Entries are not erased when a
// hero returns, so the search skips those already back in the party or no longer owned: with A, B
// removed and B back, A is chosen. Outside an edit the tap does nothing.
void Fort::FillEmptySlot(int32_t index) {
    auto& pvp = *metagame.PvPEngine;
    auto mayReturn = [&](auto& hero) { return player.HeroCollection().HasHero(hero) && !pvp.IsPvPPartyMember(hero); };
    auto last = std::find_if(removed.rbegin(), removed.rend(), mayReturn);
    if (editing && last != removed.rend()) pvp.TryAddToPvpParty(*last, index);
}

void Fort::ShowPartyCost(bool exceeded) { parts->Content->SetTrigger(exceeded ? "PartyCostExceeded" : "PartyCostChanged"); }

// Callbacks for the defenders' own cards. They are kept and called later, so showLevel is copied,
// while editing is read through this at each call and follows the mode without new callbacks.
std::shared_ptr<HeroLayoutCallbacks> Fort::DefenderCards(bool showLevel) const {
    auto callbacks = meta.HeroCollection->OwnCards();
    callbacks->IsLevelActive = [showLevel](auto&) { return showLevel; };
    callbacks->IsPartySizeActive = [this](auto&) { return editing; };
    callbacks->IsPartyLeader = [this](auto& id) { return metagame.PvPEngine->IsPvPPartyLeader(AsHero(id)); };
    // Each card drawn with these already belongs to the defence, so membership is answered with a
    // flat no instead of marking them all.
    callbacks->IsPartyMember = [](auto&) { return false; };
    callbacks->GetPartyText = [this](auto&) { return Localized("herolayout.fort"); };
    callbacks->OnClick = [this](auto& id, auto&) { meta.HeroCollection->HandleHeroClick(AsHero(id), true); };
    callbacks->Recommended = [this](auto& id) { return metagame.HeroEngine->GetHeroRecommendedStatus(AsHero(id), true); };
    return callbacks;
}

// The caller brings its own cards and places, so this screen draws the defence with levels and the
// arena page draws the same party without them.
void Fort::ShowDefence(PartyCards& own, Object& places, bool showLevel) const {
    own.Show(places, metagame.PvPEngine->PvpParty().Heroes(), DefenderCards(showLevel));
}

void Fort::RefreshParty() {
    auto& pvp = *metagame.PvPEngine;
    // Until the engine holds a defence, the cards, the list and the figures stay as they were.
    if (!pvp.HasPvpParty()) return;
    ShowDefence(cards, *parts->Slots, true);
    parts->Heroes->Refresh();
    parts->HeroCount->SetText(meta.HeroCollection->CountText());
    ShowStats();
}

void Fort::ShowStats() {
    auto& pvp = *metagame.PvPEngine;
    auto number = [&](auto& text, RuneStat stat) { text->SetText(pvp.PvPGetTotal(stat)); };
    number(parts->Health, RuneStat::Health);
    number(parts->Defence, RuneStat::Defence);
    number(parts->Recovery, RuneStat::Recovery);
    ShowAttack(*parts->Attack, [&pvp](Elements element) { return pvp.PvPGetTotal(RuneStat::Attack, element); });
    // Null when the party has no known leader skill; title and description are then blanked and
    // the icon hidden. A skill without an icon id also hides the icon.
    auto* skill = conf.skills.Find(pvp.PvpParty().LeaderSkill);
    parts->SkillTitle->SetText(skill ? skill->Name() : "");
    parts->SkillDescription->SetText(skill ? skill->Description() : "");
    parts->SkillIcon->Owner().SetActive(skill && !skill->IconId.empty());
    if (skill) parts->SkillIcon->Sprite = skill->IconId;
    // Given a function, not a finished text, so that cost and limit are read anew whenever it is
    // called.
    parts->Size->Owner().GetOrAdd<TextRefresher>().Set([this] {             // a War Banner may end
        return Format("{0}/{1}", metagame.PvPEngine->PvpParty().Cost(), player.MaxPartySize());
    });
    // The old text is read before it is overwritten. Empty means nothing was shown yet, so the
    // first figure appears without the effect; 1200 followed by 1250 plays it, 1200 followed by
    // 1200 does not.
    auto power = Format("{0}", pvp.PvPGetPartyPower()), before = parts->Power->GetText();
    parts->Power->SetText(power);
    if (!before.empty() && before != power) parts->Content->SetTrigger("PartyPowerChanged");
}

// --- who could stand there ---

void Fort::InitPvPHeroCollection() {
    // A hidden screen only notes that the list is stale, and RefreshFortScreen calls this again
    // once it is shown. The flag starts true, so the first opening builds the list.
    isStale = !screen->IsActive();
    if (!isStale) parts->Heroes->Init({.GetHeroes = [this] { return player.HeroCollection().CollectedHeroes(); },
                                       .Callbacks = ListCards(), .AddEmpties = true});
}

std::shared_ptr<HeroLayoutCallbacks> Fort::ListCards() const {
    auto callbacks = meta.HeroCollection->OwnCards();
    // The lambdas that capture this by reference refer to the engine itself, not to the local
    // name, so they still work after this method returns.
    auto& pvp = *metagame.PvPEngine;
    callbacks->IsPartySizeActive = [this](auto&) { return editing; };
    callbacks->IsNew = [this](auto& id) { return meta.HeroCollection->IsNew(AsHero(id)); };
    // In use changes meaning with the mode: in the defence during an edit, otherwise whatever the
    // hero collection counts as in use. The flag is read at each call, so a refresh of the list is
    // enough when the mode changes.
    callbacks->IsInUse = [this, &pvp](auto& id) { return editing ? pvp.IsPvPPartyMember(AsHero(id)) : meta.HeroCollection->IsInUse(AsHero(id)); };
    callbacks->GetInUseText = [this](auto& id) { return Localized(editing ? "herolayout.fort" : meta.HeroCollection->InUseText(AsHero(id))); };
    callbacks->GetPartyText = [this, &pvp](auto& id) {
        // The first match wins: a hero in both the defence and the normal party is labelled as in
        // the fort, and one in neither gets the maze label.
        return Localized(pvp.IsPvPPartyMember(AsHero(id))                                         ? "herolayout.fort"
                         : metagame.PartyEngine->IsPartyMember(PartyType::Normal, AsHero(id)) ? "herolayout.party"
                                                                                               : "herolayout.maze");
    };
    callbacks->OnClick = [this](auto& id, auto&) { meta.HeroCollection->HandleHeroClick(AsHero(id), false); };
    callbacks->Recommended = [this](auto& id) { return metagame.HeroEngine->GetHeroRecommendedStatus(AsHero(id), true); };
    return callbacks;
}

}

/*
 * Uses up one rune to raise a secondary bonus of another or to reset its modifications.
 * ModificationsLeft decides between the two: above zero the tab enchants, otherwise it gives the
 * modifications back. The state is the chosen bonus and the chosen sacrifice; a choice changes one
 * of them and refreshes, and Show derives the display from both. The button checks the connection,
 * asks for consent and then runs Enchant or GiveModificationsBack. When the rules have accepted,
 * both end in Consume, which clears the choices and tells of the change.
 */
#include "client/screens/runes/rune_enchanting.h"

#include "client/screens/menu/dialogs.h"
#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_element.h"
#include "client/screens/runes/rune_list.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/visuals/texts.h"
#include "engine/config/reward_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/runes/rune_engine.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"

#include <numeric>

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct RuneEnchanting::Parts : ViewOf<RuneEnchanting::Parts> {
    static inline const Strings Of{"RuneUpgrade/Enchant"};
    Link<Object> Image{*this, "RuneImage"}, SelectBonusesTip{*this, "SelectBonusesTip"}, BonusesTip{*this, "BonusesTip"},
        NoBonuses{*this, "NoBonuses"}, SmallBonuses{*this, "SmallBonuses"}, Costs{*this, "Costs"},
        ModificationCost{*this, "ModificationCost"}, SuccessChance{*this, "SuccessChance"},
        SacrificeSlot{*this, "RuneSlot"}, Stats{*this, "Stats"};
    Link<Text> ModificationsLeft{*this, "ModificationsLeft"}, Gold{*this, "GoldCost/Text"}, Modifications{*this, "ModificationCost/Text"},
        Chance{*this, "SuccessChance/Text"}, Requirement{*this, "Requirement"}, Label{*this, "EnchantButton/Text"};
    // Row 0 of Bonuses is the main bonus, so SecondaryBonuses[i] is shown in row i + 1.
    Links<Object> Bonuses{*this, "Bonus0*"}, SacrificeBonuses{*this, "Stat0*"};
    Link<RuneList> Candidates{*this, "RuneList"};
    Link<Animator> Circle{*this, "EnchantCircle"};
    Link<Button> Go{*this, "EnchantButton"};
};

// A short-lived view that ShowBonuses binds to one bonus row after another.
struct RuneEnchanting::BonusMarks : ViewOf<RuneEnchanting::BonusMarks> {
    static inline const Strings Of{"RuneUpgrade/Bonus"};
    Link<Object> Select{*this, "Select"}, Selected{*this, "Selected"}, SelectedBG{*this, "SelectedBG"},
        MaxHiddenRank{*this, "MaxHiddenRank"};
};

RuneEnchanting::RuneEnchanting(MetaClient& client) : RuneUpgradeTab(client), parts(std::make_unique<Parts>()) {
    parts->Bind(*screen->Owner().Search("EnchantPage"));
    // Starts at 1 because the main bonus cannot be chosen; row 3 chooses secondary bonus 2.
    for (size_t i = 1; i < parts->Bonuses.size(); i++)
        OnTap(parts->Bonuses[i].GetOrAdd<Button>(), [this, i] { ChooseBonus(int32_t(i) - 1); }, "");
    OnTap(*parts->Go, [this] {
        hub.VerifyServerConnectionAndDoAction([this] {
            // Looked up inside the callback, so that the rune and the running result are those of
            // the moment when the connection is confirmed.
            auto rune = CurrentRune();
            if (!rune || IsShowingResult()) return;
            // Giving modifications back needs no bonus. An enchantment without one hands an empty
            // id to the dialog, even if a sacrifice is chosen.
            bool enchants = ModificationsLeft(*rune) > 0, isComplete = !enchants || bonus >= 0;
            auto useUp = [this, rune, enchants] { enchants ? Enchant(*rune) : GiveModificationsBack(*rune); };
            meta.Dialogs->AskToUseUp(isComplete ? sacrifice : RuneId(), useUp);
        });
    });
}
RuneEnchanting::~RuneEnchanting() = default;

void RuneEnchanting::Open(const RuneId& rune) {
    // The second callback reads the member when it is called, so the list's answer follows the
    // current choice.
    parts->Candidates->Init([this](RuneElement& touched) { ChooseSacrifice(touched.Id); },
                            [this](const RuneId& id) { return id == sacrifice; });
    RuneUpgradeTab::Open(rune);
}

void RuneEnchanting::Clear() {
    bonus = -1;
    sacrifice = {};
    parts->Candidates->ClearTriggeredSacrifices();
}

// --- choosing ---

void RuneEnchanting::ChooseBonus(int32_t index) {
    auto rune = CurrentRune();
    if (!rune || IsShowingResult()) return;
    // Reset first, so a tap on a bonus of the highest hidden rank, or with no modifications left,
    // leaves nothing chosen.
    bonus = -1;
    if (ModificationsLeft(*rune) > 0 && rune->SecondaryBonuses.at(size_t(index)).HiddenRank < Rune::MaxHiddenRank) bonus = index;
    Refresh();
}

void RuneEnchanting::ChooseSacrifice(const RuneId& rune) {
    if (IsShowingResult() || !player.GetCollectedRune(rune)) return;
    // A second touch on the same rune takes the choice back; the preview of the sacrifice uses
    // this too.
    sacrifice = rune == sacrifice ? RuneId() : rune;
    Refresh();
}

// --- how it looks ---

Object& RuneEnchanting::BonusRow(size_t index) { return parts->Bonuses[index]; }

void RuneEnchanting::Show(Rune& rune) {
    int32_t left = ModificationsLeft(rune);
    meta.RunePictures->InstantiateRuneImage(*parts->Image, rune);
    parts->ModificationsLeft->SetText(left);
    parts->Label->SetText(Localized(left > 0 ? "runes.enchant.cap" : "runes.unlock.cap"));
    // With 2 modifications left both a sacrifice and a bonus are needed; with 0 left the sacrifice
    // is enough.
    parts->Go->Owner().GetOrAdd<VisibilityGroup>().Gray = sacrifice.IsEmpty() || (bonus < 0 && left > 0);
    parts->SelectBonusesTip->SetActive(bonus < 0 && left > 0);
    parts->BonusesTip->SetActive(left > 0);
    parts->NoBonuses->SetActive(rune.SecondaryBonuses.empty());
    parts->SmallBonuses->SetActive(!rune.SecondaryBonuses.empty());
    ShowCosts(rune);
    ShowBonuses(rune);
    ShowCandidates(rune);
    ShowSacrifice();
}

void RuneEnchanting::ShowCosts(const Rune& rune) {
    // The chance needs both choices, because Chance reads the sacrifice's quality and indexes the
    // bonuses with the chosen one.
    bool enchants = ModificationsLeft(rune) > 0, isComplete = enchants && bonus >= 0 && !sacrifice.IsEmpty();
    // While enchanting, the costs wait for a bonus; for a reset they are shown at once.
    parts->Costs->SetActive(!enchants || bonus >= 0);
    parts->Gold->SetText(PriceText(rune.ModificationGoldCost(), player.Gold()));
    parts->ModificationCost->SetActive(enchants);
    parts->Modifications->SetText("1");
    parts->SuccessChance->SetActive(isComplete);
    if (isComplete) parts->Chance->SetText(Format("{0}%", Chance(rune)));
}

// The bonus must be chosen and the sacrifice must be in the collection. The difference in quality
// picks a row of percentages, and the first entries of it, as many as the bonus has hidden ranks,
// are taken from 100. With entries 20 and 30, rank 0 gives 100, rank 1 gives 80 and rank 2 gives
// 50.
int32_t RuneEnchanting::Chance(const Rune& rune) const {
    int32_t difference = int32_t(player.GetCollectedRune(sacrifice)->Quality) - int32_t(rune.Quality);
    auto& chances = metagame.RuneEngine->GetRuneBonusUpgradeChances(difference);
    // Keeps the sum inside the row when the rank is higher than its number of entries.
    auto rank = std::min(size_t(rune.SecondaryBonuses[size_t(bonus)].HiddenRank), chances.size());
    return 100 - std::accumulate(chances.begin(), chances.begin() + ptrdiff_t(rank), 0);
}

void RuneEnchanting::ShowBonuses(const Rune& rune) {
    meta.RunePictures->RefreshBonuses({parts->Bonuses.begin(), parts->Bonuses.end()}, rune, false);
    for (size_t i = 0; i < rune.SecondaryBonuses.size(); i++) {
        bool isBest = rune.SecondaryBonuses[i].HiddenRank >= Rune::MaxHiddenRank, isChosen = bonus == int32_t(i);
        BonusMarks marks;
        marks.Bind(parts->Bonuses[i + 1]);
        marks.MaxHiddenRank->SetActive(isBest);
        // Offered under the same two conditions under which ChooseBonus accepts the row.
        marks.Select->SetActive(!isBest && ModificationsLeft(rune) > 0);
        marks.Selected->SetActive(isChosen);
        marks.SelectedBG->SetActive(isChosen);
    }
}

void RuneEnchanting::ShowCandidates(const Rune& rune) {
    auto& list = *parts->Candidates;
    list.ClearExcludeIds();
    // The rune must not be offered as a sacrifice for itself.
    list.AddExcludeId(rune.Id());
    list.SetRuneRarity(rune.Rarity);
    bool enchants = ModificationsLeft(rune) > 0;
    // A reset asks for a rune of the same rarity and quality at the highest level. Enchanting asks
    // for the rarity alone, so quality and level get neutral values, and the requirement text
    // below names just the rarity.
    list.SetRuneQuality(enchants ? RuneQuality::InvalidQuality : rune.Quality);
    list.SetRuneLevel(enchants ? 0 : Rune::MaxLevel);
    auto rarity = Localized(Format("rarity.{0}", rune.Rarity)), quality = Localized(Format("quality.{0}", rune.Quality));
    auto words = Localized(enchants ? "rune.enchant.sacrificedescription" : "rune.resetmodifications.sacrificedescription");
    parts->Requirement->SetText(enchants ? Format(words, 1, rarity) : Format(words, 1, Rune::MaxLevel, rarity, quality));
}

void RuneEnchanting::ShowSacrifice() {
    auto rune = player.GetCollectedRune(sacrifice);
    // The requirement and the sacrifice's stats take turns: one is seen while nothing is chosen,
    // the other afterwards.
    parts->Requirement->Owner().SetActive(!rune);
    parts->Stats->SetActive(bool(rune));
    // Must come before the return, or the old preview would stay when the choice is taken back.
    DespawnChildren(*parts->SacrificeSlot);
    if (!rune) return;
    preview = world.The<Content>().Make("RunePrefabSlot", *parts->SacrificeSlot);
    ScaleToParent(*preview);
    auto& picture = meta.RunePictures->InstantiateRune(*rune, true, true);
    picture.SetParent(*preview->Search("Rune"));
    ScaleToParent(picture);
    // Captures the id by value, so a touch on the preview passes the chosen rune again and thereby
    // removes it.
    OnTap(*preview->Get<Button>(), [this, id = sacrifice] { ChooseSacrifice(id); });
    meta.RunePictures->RefreshBonuses({parts->SacrificeBonuses.begin(), parts->SacrificeBonuses.end()}, *rune, false);
}

// --- giving it up ---

void RuneEnchanting::Enchant(Rune& rune) {
    auto ask = [this](std::string_view id, std::vector<Value> variables = {}) {
        hub.NotificationHandler->Send(NotificationDataId(id), {.Variables = std::move(variables)});
    };
    // Covers two cases: the rune has no secondary bonuses at all, or the player has not picked
    // one.
    if (bonus < 0) return ask(rune.SecondaryBonuses.empty() ? "Rune.Enchant.NoBonuses" : "Rune.Enchant.SelectBonuses");
    // This pointer keeps the rune for the list's farewell, even when the collection has let it go.
    auto given = player.GetCollectedRune(sacrifice);
    if (!given) return ask("Rune.Enchant.NotEnoughSacrifices", {Localized(Format("rarity.{0}", rune.Rarity))});

    RewardData reward;
    auto result = metagame.RuneEngine->TryUpgradeRuneBonus(rune.Id(), given->Id(), bonus, reward);
    // Fail is a regular outcome and goes on; any other result leaves both choices as they are.
    if (result != RuneModificationResult::Success && result != RuneModificationResult::Fail) return;            // the rules have said why
    bool isBetter = result == RuneModificationResult::Success;
    PlaySound("RuneUp", "Start");
    if (isBetter) PlaySound("RuneAccept", "", 2);
    PlaySound("RuneUp", isBetter ? "Success" : "Fail", isBetter ? 2.5f : 2.3f);
    if (!isBetter) meta.Dialogs->SendRemains(reward, 3);                     // the other rune is not lost altogether
    std::vector<int32_t> raised;
    // Must be noted before Consume, which sets the bonus back to -1.
    if (isBetter) raised.push_back(bonus);
    Consume(given, rune, 3);
    ShowResult(*parts->Go, *parts->Circle, isBetter ? "Success" : "Fail", std::move(raised));
}

// Needs no bonus and has no chance of its own to show. It refreshes the tab directly, where
// Enchant leaves the ending to ShowResult.
void RuneEnchanting::GiveModificationsBack(Rune& rune) {
    auto given = player.GetCollectedRune(sacrifice);
    if (!given) {
        auto rarity = Localized(Format("rarity.{0}", rune.Rarity)), quality = Localized(Format("quality.{0}", rune.Quality));
        std::vector<Value> wanted{Rune::MaxLevel, rarity, quality};
        hub.NotificationHandler->Send(NotificationDataId("Rune.ResetModifications.NotEnoughSacrifices"), {.Variables = std::move(wanted)});
        return;
    }
    // Here only Success goes on; otherwise the sacrifice stays chosen.
    if (metagame.RuneEngine->TryResetRuneModifications(rune.Id(), given->Id()) != RuneModificationResult::Success) return;
    Consume(given, rune, 1);
    Refresh();
}

// Called once the rules have accepted. The choices are cleared before TellChange, so that whatever
// reacts to the change no longer finds the used rune chosen. The delay goes to the list: 3 after
// an enchantment, 1 after a reset.
void RuneEnchanting::Consume(std::shared_ptr<const Rune> gone, const Rune& rune, float delay) {
    bonus = -1;
    sacrifice = {};
    if (preview) preview->Get<Animator>()->SetBool("Sacrificed", true);
    parts->Candidates->AddSacrifices({std::move(gone)});
    parts->Candidates->TriggerSacrifices(delay);
    TellChange(rune.Id());
}

}

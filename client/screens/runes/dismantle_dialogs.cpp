/*
 * Fills the two dialogs around taking runes apart. ShowDismantleYield writes into a question that
 * is already open and shows ranges and possible drops; SendDismantleResult hides that question,
 * sends a dialog of its own and shows the exact amounts from the event. Both bind a view to the
 * dialog's object, hide empty shard amounts through ShowAmount and rebuild the other drops from
 * slots that AddDrop makes and the rune pictures fill.
 */
#include "client/screens/runes/dismantle_dialogs.h"

#include "client/screens/meta_client.h"
#include "client/screens/runes/rune_details.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "engine/config/rune_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

namespace {

struct Question : ViewOf<Question> {
    static inline const Strings Of{"Notifications/Rune.Disenchant"};
    Link<Object> Picture{*this, "RuneImage"}, RuneShine{*this, "RuneShardParticles"}, SoulShine{*this, "SoulShardParticles"},
        RuneShards{*this, "Drops/RuneShards"}, SoulShards{*this, "Drops/SoulShards"}, OtherTitle{*this, "OtherTitle"},
        Other{*this, "Drops/Other"};
    Link<Text> Name{*this, "RuneName"}, Level{*this, "RuneLevel"};
};

struct Result : ViewOf<Result> {
    static inline const Strings Of{"Notifications/Rune.DisenchantResult"};
    Link<Object> RuneShards{*this, "Drops/RuneShards"}, SoulShards{*this, "Drops/SoulShards"}, Other{*this, "Drops/Other"};
};

// An empty text means that there is nothing to show and switches the whole part off, not just its
// number.
void ShowAmount(Object& part, const std::string& amount) {
    part.SetActive(!amount.empty());
    part.Search("Amount")->GetOrAdd<Text>().SetText(amount);
}

// With an amount it makes a slot with a number, without one a bare drop. What counts is whether an
// amount was given, so 0 still gets the numbered slot. The caller draws the picture into the
// returned object.
Object& AddDrop(Object& other, std::optional<int32_t> amount = {}) {
    auto& drop = other.World().The<Content>().Make(amount ? "Menu/CostSlot" : "Menu/RuneDrop", other);
    if (amount) drop.Search("Amount")->GetOrAdd<Text>().SetText(*amount);
    return drop;
}

// Leaves out duplicates and keeps the order in which the values were first met, so ten runes of
// one set give one symbol.
template<class T>
void AddNew(std::vector<T>& all, T value) {
    if (std::ranges::find(all, value) == all.end()) all.push_back(value);
}

// 3 to 3 gives "3", 3 to 7 gives "3-7". A least amount below 1 gives an empty text, with which
// ShowAmount hides the part.
std::string RangeText(ShardRange shards) {
    if (shards.Least < 1) return "";
    return shards.Least == shards.Most ? Format("{0}", shards.Least) : Format("{0}-{1}", shards.Least, shards.Most);
}

}

// Beside shards: what any of them may leave.
static void ShowOtherDrops(Question& view, const Metagame& metagame, const std::vector<std::shared_ptr<Rune>>& runes) {
    std::vector<RuneSetStat> symbols;
    std::vector<RuneEssence> essences;
    for (auto& rune : runes) {
        auto& quality = rune->RuneQualityGlobals();
        auto& ofSet = rune->RuneSet().DismantleEssences;
        // The quality decides whether a symbol can drop, the rune's set decides which.
        if (!quality.SymbolDrops.empty() && quality.SymbolDrops.front() > 0) AddNew(symbols, rune->RuneSetStat);
        // The set's essences and the quality's chances match by position: with chances of 50 and 0
        // the first essence is listed and the second isn't. Entries without a partner are passed
        // over.
        for (size_t i = 0; i < std::min(ofSet.size(), quality.EssenceChances.size()); i++)
            if (quality.EssenceChances[i] > 0) AddNew(essences, ofSet[i]);
    }
    bool hasOthers = !symbols.empty() || !essences.empty();
    view.OtherTitle->SetActive(hasOthers);
    view.Other->SetActive(hasOthers);
    // Clears what an earlier filling left, or the drops would pile up.
    DespawnChildren(*view.Other);
    for (auto set : symbols) ShowRuneSymbol(AddDrop(*view.Other), metagame, set);
    for (auto essence : essences) ShowRuneEssence(AddDrop(*view.Other), metagame, essence);
}

void ShowDismantleYield(Notification& dialog, MetaClient& meta, const std::vector<RuneId>& ids) {
    auto& metagame = meta.Hub.Game.Metagame();
    std::vector<std::shared_ptr<Rune>> runes;
    for (auto& id : ids)
        if (auto rune = metagame.Player.GetCollectedRune(id)) runes.push_back(rune);
    // Ids that the player doesn't own were dropped above. With none left the dialog stays as it
    // is, and runes[0] below can be relied on.
    if (runes.empty()) return;
    Question view;
    view.Bind(dialog.Owner());

    bool isOne = runes.size() == 1;
    DespawnChildren(*view.Picture);
    // Several runes share one neutral picture and a name made from their number, such as 3 and the
    // word for runes.
    auto& picture = isOne ? meta.RunePictures->InstantiateRune(*runes[0], false, true)
                          : meta.RunePictures->InstantiateRune(RuneRarity::Common, RuneQuality::Normal, RuneSetStat::Unknown);
    picture.SetParent(*view.Picture);
    // Needs the parent to be set, since it goes by the parent's size.
    ScaleToParent(picture);
    view.Name->SetText(isOne ? meta.RunePictures->RuneName(*runes[0])
                             : Format("{0} {1}", runes.size(), metagame.GetLocalization("word.runes")));
    view.Level->Owner().SetActive(isOne);
    // For several runes this is the first one's level, but its object has just been switched off.
    view.Level->SetText(Format("{0} {1}", metagame.GetLocalization("abbreviation.level"), runes[0]->Level));

    auto runeShards = DismantlingShards(metagame.Player, ids, RuneShardType::Rune),
         soulShards = DismantlingShards(metagame.Player, ids, RuneShardType::Soul);
    ShowAmount(*view.RuneShards, RangeText(runeShards));
    ShowAmount(*view.SoulShards, RangeText(soulShards));
    view.RuneShine->SetActive(runeShards.Least > 0);
    // Also lit when no rune shards are certain, so at least one of the two shines is on.
    view.SoulShine->SetActive(soulShards.Least > 0 || runeShards.Least < 1);

    ShowOtherDrops(view, metagame, runes);
}

void SendDismantleResult(MetaClient& meta, const DisenchantRuneEvent& event) {
    auto& dialogs = *meta.Hub.NotificationHandler;
    auto& metagame = meta.Hub.Game.Metagame();
    // Which question was open depends on how many runes were taken apart; it may be closed by now.
    if (auto question = dialogs.TryGetNotification(NotificationDataId(event.Multi ? "Rune.MultiDisenchant" : "Rune.Disenchant")))
        question->Hide(false);
    // The dialog's text gets the sum of both kinds: 12 rune shards and 3 soul shards make 15.
    auto dialog = dialogs.Send(NotificationDataId("Rune.DisenchantResult"), {.Variables = {event.RuneShardCount + event.SoulShardCount}});
    if (!dialog) return;
    Result view;
    view.Bind(dialog->Owner());
    ShowAmount(*view.RuneShards, event.RuneShardCount > 0 ? Format("{0}", event.RuneShardCount) : "");
    ShowAmount(*view.SoulShards, event.SoulShardCount > 0 ? Format("{0}", event.SoulShardCount) : "");
    DespawnChildren(*view.Other);
    view.Other->SetActive(event.SymbolCounts.Size() + event.EssenceCounts.Size() > 0);
    // Here the counts are known, so AddDrop gets them and makes numbered slots, unlike in the
    // question.
    for (auto& [set, count] : event.SymbolCounts) ShowRuneSymbol(AddDrop(*view.Other, count), metagame, set);
    for (auto& [essence, count] : event.EssenceCounts) ShowRuneEssence(AddDrop(*view.Other, count), metagame, essence);
}

}

/*
 * Fills dialogs and hands them to hub.NotificationHandler as an id with a Showing, which carries
 * the texts, the variables and the calls for the answers. Send can come back without a dialog, so
 * whatever is added to one afterwards depends on a check first. The questions before a loss look
 * for something dear among the heroes and runes; if there is nothing, or no dialog comes, the
 * action runs at once, otherwise the dialog gets it as its call. Rune questions go through
 * ShowInfo, so that they get the dismantling yield as well.
 */
#include "client/screens/menu/dialogs.h"

#include "client/screens/chests/rewards.h"
#include "client/screens/guild/guild_boss_menu.h"
#include "client/screens/menu/menu_queue.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/settings_client.h"
#include "client/screens/runes/dismantle_dialogs.h"
#include "client/screens/runes/rune_pictures.h"
#include "client/screens/shop/shop_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "engine/config/config.h"
#include "engine/config/globals.h"
#include "engine/config/hero_data.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/messages/battle_events.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/player/rune.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "platform/audio/audio.h"
#include "platform/ui/open_url.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

Dialogs::Dialogs(MetaClient& client) : ClientBase(client) {}

Ref<Notification> Dialogs::ShowInfo(const InfoEvent& event) {
    // The boss waits for its turn in the MenuQueue, so the caller gets an empty Ref although the
    // announcement is still to come. The event's own variables and calls aren't used for it.
    if (event.NotificationId == NotificationDataId("GuildBoss.Appear")) {
        AnnounceGuildBoss();
        return {};
    }
    Showing showing{.Variables = event.DescriptionVariables, .Calls = event.Calls, .Texts = event.AdditionalDescriptions};
    showing.HeroId = event.HeroId;
    showing.HeroIds = event.HeroIds;
    showing.AllowCancel = event.AllowCancel;
    auto dialog = hub.NotificationHandler->Send(event.NotificationId, std::move(showing));
    // Both steps below write into the dialog and need one.
    if (!dialog) return dialog;
    if (!event.RuneIds.empty()) ShowDismantleYield(*dialog, meta, event.RuneIds);
    OfferProduct(*dialog, event.InAppProduct, event.Calls);
    return dialog;
}
// Battle events bring no runes, so there is no yield to show; instead they can say that declining
// loses.
Ref<Notification> Dialogs::ShowInfo(const BattleInfoEvent& event) {
    Showing showing{.Variables = event.DescriptionVariables, .Calls = event.Calls, .Texts = event.AdditionalDescriptions};
    showing.HeroIds = event.Heroes;
    showing.AllowCancel = event.AllowCancel;
    showing.DeclineLoses = event.DeclineLoses;
    auto dialog = hub.NotificationHandler->Send(event.NotificationId, std::move(showing));
    if (dialog) OfferProduct(*dialog, event.InAppProduct, event.Calls);
    return dialog;
}

// The one product that helps: its price takes the place of the confirming button.
void Dialogs::OfferProduct(Notification& dialog, const std::shared_ptr<const IInAppProduct>& product, const std::vector<Action>& calls) {
    // It takes a product, a call to go with it and a dialog that has a ProductItem. If one of them
    // is lacking, the confirming button stays as it is. The check for empty calls also covers
    // calls.front() below.
    auto place = product && !calls.empty() ? dialog.Owner().Search("ProductItem") : nullptr;
    if (!place) return;
    if (auto yes = dialog.Owner().Search("YesButton")) yes->SetActive(false);
    // The place is emptied first, so that the new card stands there alone.
    DespawnChildren(*place);
    meta.ShopClient->InstantiateDialogProduct(*product, calls.front()).SetParent(*place);
}

void Dialogs::AnnounceGuildBoss() { meta.MenuQueue->Add(MainMenuPage::Any, "GuildBoss.Appear", ShowGuildBoss()); }

// Ends right after sending, without waiting for the answer. The co_return makes it a coroutine,
// since the MenuQueue takes a Routine.
Routine Dialogs::ShowGuildBoss() {
    hub.NotificationHandler->Send(NotificationDataId("GuildBoss.Appear"), {.Calls = {[this] { meta.GuildBossMenu->OpenGuildBossMenu(); }}});
    co_return;
}

// --- heroes and runes that are given away ---

static bool IsDear(const Metagame& metagame, const Hero& hero) {
    constexpr int32_t epic = 4;
    auto& rules = *metagame.HeroEngine;
    auto& kind = hero.HeroData();
    // This has to come before the next check: an awaken material stays dear even if it is flagged
    // as a sacrifice or as an experience monster.
    if (rules.HeroIsAwakenMaterial(kind.Id)) return true;
    if (kind.IsExpMonster || kind.IsSacrifice) return false;                // made to be given away
    // More than half of the levels: with a maximum of 40, level 20 isn't enough and 21 is. Without
    // the first condition a hero with a single level would count as trained, because 1 * 2 > 1.
    bool isTrained = hero.Level > 1 && hero.Level * 2 > hero.GetMaxLevel();           // relics have one level only
    // More than one and a half times the other's power, without fractions: against 100, a hero of
    // 150 doesn't count and one of 151 does. Empty slots are passed over, or else a single gap in
    // the party could decide.
    auto isByFarWeaker = [&](auto& other) { return !other.IsEmpty() && rules.GetHeroPower(hero.Id) * 2 > rules.GetHeroPower(other) * 3; };
    // One reason is enough, and one far weaker member of the normal party is enough for the last
    // of them.
    return kind.Stars >= epic || isTrained || !hero.GetAllAwakenSkillDatas().empty() ||
           std::ranges::any_of(metagame.PartyEngine->GetCurrentParty(PartyType::Normal).Heroes(), isByFarWeaker);
}

static bool IsDear(const std::shared_ptr<Rune>& rune) {
    // A rune that isn't found is not dear, so nobody is asked about it. Exactly half of the
    // maximum level doesn't count yet.
    return rune && (rune->Rarity >= RuneRarity::Epic || rune->Level * 2 > Rune::MaxLevel);
}

void Dialogs::AskToGiveAway(const std::vector<HeroId>& heroes, Action giveAway, const std::vector<RuneId>& runes, const char* question) {
    // With runes alone the question is the one for dismantling, and the caller's own question id
    // isn't used.
    if (heroes.empty()) return AskToTakeApart(runes, giveAway);
    std::vector<std::string> names;
    // Heroes come before runes, so the runes are the first to drop out when the list is cut.
    for (auto& id : heroes)
        if (auto& hero = metagame.HeroEngine->GetHero(id); IsDear(metagame, hero)) names.push_back(hero.Name());
    for (auto& id : runes)
        if (auto rune = player.GetCollectedRune(id); IsDear(rune)) names.push_back(meta.RunePictures->RuneName(*rune));
    if (names.empty()) return giveAway();
    constexpr size_t mostNames = 12;                                        // the buttons below them have to stay in sight
    // The min keeps resize from adding empty names to a short list.
    names.resize(std::min(names.size(), mostNames));
    // Counts what isn't named, dear or not. With 20 heroes and 3 runes of which 14 are dear, 12
    // names stay and "+11" follows; with 2 dear ones among 5 it is "+3". There are never more
    // names than heroes and runes together, so the unsigned difference can't wrap.
    if (size_t others = heroes.size() + runes.size() - names.size(); others > 0) names.push_back(Format("+{0}", others));  // they go, too
    Showing asked{.Variables = {Str::Join(names, "\n") + "\n"}, .Calls = {giveAway}};
    // The showing got a copy of giveAway, so it can still be passed on here. The runes are then
    // asked about by themselves.
    if (!hub.NotificationHandler->Send(NotificationDataId(question), std::move(asked))) AskToTakeApart(runes, giveAway);   // the server may not know it
}

void Dialogs::AskToTakeApart(const std::vector<RuneId>& runes, Action takeApart) {
    InfoEvent question;
    question.NotificationId = NotificationDataId(runes.size() > 1 ? "Rune.MultiDisenchant" : "Rune.Disenchant");
    question.RuneIds = runes;                                               // the others go, too
    question.Calls = {takeApart};
    bool isAnyDear = std::ranges::any_of(runes, [this](auto& id) { return IsDear(player.GetCollectedRune(id)); });
    // ShowInfo is reached only with a dear rune. The action thus runs either here or through the
    // dialog's call, and an empty list of runes goes straight to the action.
    if (!isAnyDear || !ShowInfo(question)) takeApart();
}

void Dialogs::AskToUseUp(const RuneId& id, Action useUp, const char* question) {
    auto rune = player.GetCollectedRune(id);
    Showing asked{.Variables = {rune ? meta.RunePictures->RuneName(*rune) : ""}, .Calls = {useUp}};
    // A missing rune leaves the name empty, but that text is never shown, because IsDear is false
    // for it and useUp runs directly.
    if (!IsDear(rune) || !hub.NotificationHandler->Send(NotificationDataId(question), std::move(asked))) useUp();
}

// --- who can't come along ---

void Dialogs::TellPartyCost(const HeroId& refused) {
    auto& party = metagame.PartyEngine->TemporaryEditParty();
    // Without a party being edited there is no cost to compare.
    if (!party) return;
    // The refused hero isn't part of the party yet, so his cost is added: a party of 28 and a hero
    // of 4 give 32, shown beside the player's maximum.
    int32_t cost = party->Cost() + metagame.HeroEngine->GetHero(refused).Cost();
    hub.NotificationHandler->Send(NotificationDataId("ExceedPartyCost"), {.Variables = {cost, player.MaxPartySize()}});
}

// --- what was won ---

static Routine After(float seconds, std::function<void()> call) {
    // The call is taken by value, so the coroutine keeps it, with all it has captured, across the
    // wait.
    co_yield WaitSeconds(seconds);
    call();
}

void Dialogs::SendRewardNotification(const RewardData& reward) {
    if (reward.Valid) SendRewardNotification(meta.Rewards->ItemsOf(reward));
}

void Dialogs::SendRewardNotification(const std::vector<RewardItem>& items, const std::string& titleKey) {
    NamedTexts texts;
    // Without a key no Title is passed, and the dialog keeps its own.
    if (!titleKey.empty()) texts.push_back({"Title", Localized(titleKey)});
    // The sound belongs to the dialog and stays silent if none came.
    if (ShowRewards(items, std::move(texts))) world.The<Audio>().Play("UIReward", {.Variation = "Small"});
}

void Dialogs::SendRemains(const RewardData& reward, float delay) {
    if (!reward.Valid) return;
    // The items are gathered now, not after the delay, and travel inside the closure; the reward
    // is only a reference and may be gone by then.
    Start("SendRemains", After(delay, [this, items = meta.Rewards->ItemsOf(reward)] {
        auto dialog = ShowRewards(items);
        if (!dialog) return;
        // These names and Remains have to exist in the Top.Rewards dialog, since they are used
        // straight away.
        for (auto* part : {"Title", "Description", "Feast"}) dialog->Owner().Search(part)->SetActive(false);
        dialog->Owner().Search("Remains")->SetActive(true);
    }));
}

Ref<Notification> Dialogs::ShowRewards(const std::vector<RewardItem>& items, NamedTexts texts) {
    auto dialog = hub.NotificationHandler->Send(NotificationDataId("Top.Rewards"), {.Texts = std::move(texts), .ForceNew = true});
    auto place = dialog ? dialog->Owner().Search("Rewards") : nullptr;
    // A dialog without a place for rewards is still returned, as the callers take the Ref as the
    // sign that something is shown.
    if (place) meta.Rewards->ShowItems(*place, items, {.Id = "RewardNotification"});
    return dialog;
}

// --- a new level ---

void Dialogs::TriggerLevelUp(const Player& player, int32_t levels) {
    constexpr int32_t ratingLevel = 6;                                      // who comes so far has an opinion
    // The level the player came from: at level 7 after a rise of 2 it is 5. Progression data has
    // to exist for it, as the gains are measured against it.
    int32_t level = player.Level(), before = level - levels;
    auto ask = [this, level] {
        // Compared for equality, so that later levels don't ask again.
        if (level == ratingLevel) AskForRating();
    };
    Showing news{.Variables = {level}, .Calls = {ask}, .AllowCancel = false};
    auto dialog = hub.NotificationHandler->Send(NotificationDataId("LevelUp"), std::move(news));
    if (!dialog) return;
    auto &now = player.CurrentPlayerProgressionData(), &then = player.GetPlayerLevelProgressionData(before);
    int32_t energy = 0;
    // Energy is granted for each level passed, so it is summed up: from 5 to 7 the gains of 6 and
    // 7 count, that of 5 doesn't. The other rows are limits, for which the difference between end
    // and start is enough.
    for (int32_t passed = before + 1; passed <= level; passed++) energy += player.GetPlayerLevelProgressionData(passed).LevelUpEnergyGain;
    struct Gain { const char *Sprite, *Key; int32_t Amount; };
    Gain gains[] = {{"Heroes", "levelup.maxpartysize", player.MaxPartySize() - player.MaxPartySize(before)},
                    {"Energy", "levelup.maxenergy", now.MaxEnergy - then.MaxEnergy},
                    {"Friend", "levelup.maxfriends", now.MaxFriendCount - then.MaxFriendCount},
                    {"Energy", "levelup.energygained", energy}};
    int32_t row = 0;
    for (auto& gain : gains) {
        // The row is raised before it is used, so the names run from Reward01 to Reward04 in the
        // order of the gains. A dialog with fewer rows ends the loop early.
        auto place = dialog->Owner().Search(Format("Reward0{0}", ++row));
        if (!place) return;
        // What didn't grow is hidden and leaves no "+0" behind.
        place->SetActive(gain.Amount > 0);
        place->Search("Icon")->GetOrAdd<Image>().Sprite = gain.Sprite;
        place->Search("Description")->GetOrAdd<Text>().SetText(Localized(gain.Key));
        place->Search("Amount")->GetOrAdd<Text>().SetText(Format("+{0}", gain.Amount));
    }
}

void Dialogs::AskForRating() {
    auto like = [this] {
        hub.NotificationHandler->Send(NotificationDataId("AskForRatingConfirm"), {.Calls = {[this] { OpenUrl(conf.globals->AndroidRatingUrl); }}});
    };
    auto dislike = [this] {
        hub.NotificationHandler->Send(NotificationDataId("AskForFeedback"), {.Calls = {[this] { meta.SettingsClient->LaunchFeedback(""); }}});
    };
    // The order of the calls matches the answers: the first leads to the rating page by way of a
    // confirmation, the second to the feedback.
    hub.NotificationHandler->Send(NotificationDataId("AskForRating"), {.Calls = {like, dislike}});
}

}

#include "client/screens/menu/dialogs.h"

#include "client/screens/chests/rewards.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/settings_client.h"
#include "client/screens/runes/dismantle_dialogs.h"
#include "client/screens/shop/shop_client.h"
#include "client/screens/shop/shop_purchases.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/visuals/hero_handler.h"
#include "core/setting.h"
#include "engine/config/hero_data.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/battle_events.h"
#include "engine/foundation/game_events.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/content.h"
#include "platform/ui/open_url.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct Dialogs::Parts {};
void Dialogs::RegisterTypes(Types&) {}
Dialogs::Dialogs(MetaClient& meta) : ClientBase(meta) {}
Dialogs::~Dialogs() = default;

static void ShowProduct(MetaClient& meta, const Notification& dialog, const IInAppProduct& product, const std::vector<std::function<void()>>& calls) {
    auto place = dialog.Owner().Search("ProductItem");
    if (!place) return;
    DespawnChildren(*place);
    meta.ShopClient->InstantiateDialogProduct(product, calls.empty() ? Action([] {}) : calls.front()).SetParent(*place);
}

static void ShowHeroes(ClientHandler& hub, const Notification& dialog, const std::vector<HeroId>& heroes) {
    auto row = dialog.Owner().Search("Heroes");
    if (!row) return;
    DespawnChildren(*row);
    for (auto& id : heroes)
        if (auto* hero = hub.Game.Metagame().HeroEngine->TryGetHero(id))
            hub.HeroHandler->ShowFace(hub.World.The<Content>().Make("Notifications/Hero", *row), hero->HeroData().Id);
}

Ref<Notification> Dialogs::ShowInfo(const InfoEvent& event) {
    Showing showing{.Variables = event.DescriptionVariables, .Calls = event.Calls, .Texts = event.AdditionalDescriptions};
    showing.HeroId = event.HeroId;
    showing.HeroIds = event.HeroIds;
    auto dialog = hub.NotificationHandler->Send(event.NotificationId, std::move(showing));
    if (dialog) ShowHeroes(hub, *dialog, event.HeroIds);
    if (dialog && !event.RuneIds.empty()) ShowDismantleYield(*dialog, meta, event.RuneIds);
    else if (dialog && event.InAppProduct) ShowProduct(meta, *dialog, *event.InAppProduct, event.Calls);
    return dialog;
}
Ref<Notification> Dialogs::ShowInfo(const BattleInfoEvent& event) {
    Showing showing{.Variables = event.DescriptionVariables, .Calls = event.Calls, .Texts = event.AdditionalDescriptions};
    showing.HeroIds = event.Heroes;
    auto dialog = hub.NotificationHandler->Send(event.NotificationId, std::move(showing));
    if (dialog) ShowHeroes(hub, *dialog, event.Heroes);
    if (dialog && event.InAppProduct) ShowProduct(meta, *dialog, *event.InAppProduct, event.Calls);
    return dialog;
}

// --- what was won ---

static Routine After(float seconds, std::function<void()> call) {
    co_yield WaitSeconds(seconds);
    call();
}

void Dialogs::SendRewardNotification(const RewardData& reward, const std::string& titleKey, float delay) {
    if (!reward.Valid) return;
    if (delay > 0) return Start("SendRewardNotification", After(delay, [this, reward, titleKey] { SendRewardNotification(reward, titleKey); }));
    NamedTexts texts;
    if (!titleKey.empty()) texts.push_back({"Title", Localized(titleKey)});
    auto dialog = hub.NotificationHandler->Send(NotificationDataId("Top.Rewards"), {.Texts = std::move(texts), .ForceNew = true});
    if (!dialog) return;
    if (auto items = dialog->Owner().Search("Rewards")) meta.Rewards->RefreshRewardItems(*items, reward, {.PrioritizeHeroes = true});
    world.The<Audio>().Play("UIReward", {.Variation = "Small"});
}

// --- a new level ---

void Dialogs::TriggerLevelUp(const Player& player, int32_t levels) {
    constexpr int32_t ratingLevel = 6;                                      // who comes so far has an opinion
    int32_t level = player.Level(), before = level - levels;
    auto ask = [this, level] {
        if (level == ratingLevel) AskForRating();
    };
    auto dialog = hub.NotificationHandler->Send(NotificationDataId("LevelUp"), {.Variables = {level}, .Calls = {ask}});
    world.The<Audio>().Play("LevelUp");
    if (!dialog) return;
    auto &now = player.CurrentPlayerProgressionData(), &then = player.GetPlayerLevelProgressionData(before);
    int32_t energy = 0;
    for (int32_t passed = before + 1; passed <= level; passed++) energy += player.GetPlayerLevelProgressionData(passed).LevelUpEnergyGain;
    struct Gain { const char *Sprite, *Key; int32_t Amount; };
    Gain gains[] = {{"Heroes", "levelup.maxpartysize", player.MaxPartySize() - player.MaxPartySize(before)}, {"Energy", "levelup.maxenergy", now.MaxEnergy - then.MaxEnergy},
                    {"Friend", "levelup.maxfriends", now.MaxFriendCount - then.MaxFriendCount}, {"Energy", "levelup.energygained", energy}};
    int32_t row = 0;
    for (auto& gain : gains) {
        auto place = dialog->Owner().Search(Format("Reward0{0}", ++row));
        if (!place) return;
        place->SetActive(gain.Amount > 0);
        place->Search("Icon")->GetOrAdd<Image>().Sprite = gain.Sprite;
        place->Search("Description")->GetOrAdd<Text>().SetText(Localized(gain.Key));
        place->Search("Amount")->GetOrAdd<Text>().SetText(Format("+{0}", gain.Amount));
    }
}

void Dialogs::AskForRating() {
    auto like = [this] {
        hub.NotificationHandler->Send(NotificationDataId("AskForRatingConfirm"), {.Calls = {[] { OpenUrl(Setting("QOR_APP_STORE_PAGE")); }}});
    };
    auto dislike = [this] {
        hub.NotificationHandler->Send(NotificationDataId("AskForFeedback"), {.Calls = {[this] { meta.SettingsClient->LaunchFeedback(""); }}});
    };
    hub.NotificationHandler->Send(NotificationDataId("AskForRating"), {.Calls = {like, dislike}});
}

}

/*
 * Offers reward videos and sees that what they earn reaches the player. The main menu's button and
 * the public play methods lead to Play, which keeps the request in playing while the advert
 * service shows the video. HandleResult then empties playing, claims the reward from the rules and
 * either answers null or leaves the answer in waiting until Finish brings the event. The main
 * menu's video has no claim of that kind: it ends in ShowGift.
 */
#include "client/screens/options/video_ad_client.h"

#include "client/screens/chests/rewards.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/notification.h"
#include "client/shell/notification_handler.h"
#include "client/shell/screen_handler.h"
#include "client/ui/tap.h"
#include "client/visuals/info_client.h"
#include "client/visuals/texts.h"
#include "core/log.h"
#include "engine/config/chest_data.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/overrides.h"
#include "engine/foundation/str.h"
#include "engine/game/metagame.h"
#include "engine/player/chest.h"
#include "engine/player/player.h"
#include "engine/rules/options/video_ad_engine.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

static constexpr auto MainMenuPlace = "Main_Menu", ChestSpeedup = "Chest_Speedup", ChestExtra = "Chest_Extra_Reward", DungeonExtra = "Dungeon_Extra_Card";

// Wait lies inside NotAvailable, so the time disappears together with that cover.
struct VideoAdClient::Parts : ViewOf<VideoAdClient::Parts> {
    static inline const Strings Of{"Pages/MainMenu"};
    Link<Button> VideoAd{*this, "VideoAd"};
    Link<Object> NotAvailable{*this, "VideoAd/NotAvailable"};
    Link<Text> Wait{*this, "VideoAd/NotAvailable/Text"};
};

VideoAdClient::VideoAdClient(MetaClient& client) : ClientBase(client, ScreenType::MainMenu), parts(Bound<Parts>()) {
    if (!metagame.VideoAdEngine->VideoAdEnabled()) ClientLog.Warning("Video adverts are switched off.");
    OnTap(*parts->VideoAd, [this] {
        if (!MayPlay(MainMenuPlace)) {
            // If a video could be shown, the waiting time is what stands in the way, and the info
            // gets that time as its text; otherwise no video is to be had now.
            InfoDataId why(RewardVideoAvailable(MainMenuPlace) ? "VideoAd.VideoAvailableIn" : "VideoAd.VideoNotAvailable");
            return hub.InfoClient->InstantiateInfo(why, parts->VideoAd->Owner(), {parts->Wait->GetText()});
        }
        // Claim and Answer stay empty, because HandleResult turns to ShowGift for this placement
        // before it would use them.
        auto play = [this] { Play({MainMenuPlace, {}, {}}); };
        hub.NotificationHandler->Send(NotificationDataId("VideoAd.Preview"), {.Calls = {play, [this] { meta.SetActivityUI("hub"); }}});
        meta.SetActivityUI("video_ad");
    });
}
VideoAdClient::~VideoAdClient() = default;

// Says nothing of the waiting time, which MayPlay adds. The rules get the placement as it is
// written, the advert service gets it in lower case.
bool VideoAdClient::RewardVideoAvailable(std::string_view placement) const {
    std::string place(placement);
    auto& rules = *metagame.VideoAdEngine;
    return !IsPlaying() && rules.VideoAdEnabled() && rules.VideoAdActive(place) && !ConfigurationOverride::Instance().SimulateVideosNotAvailable &&
           world.The<AdvertService>().IsReady(Str::ToLowerInvariant(place));
}

bool VideoAdClient::MayPlay(std::string_view placement) const {
    return RewardVideoAvailable(placement) && metagame.VideoAdEngine->VideoAdSecondsUntilNextView(std::string(placement)) < 1;
}

bool VideoAdClient::MaySpeedUp(const Chest& chest) const {
    constexpr int32_t worthIt = 60;                                         // seconds
    // UnlockTime is the chest's full time from its data, not what is left of it: a chest of 60
    // seconds gets no offer, one of 61 does.
    return chest.ChestStatus() == ChestStatus::Unlocking && chest.ChestData.UnlockTime > worthIt && MayPlay(ChestSpeedup);
}

void VideoAdClient::RefreshTimers() {
    bool isActive = metagame.VideoAdEngine->VideoAdEnabled() && metagame.VideoAdEngine->VideoAdActive(MainMenuPlace) && world.The<AdvertService>().IsReady("");
    parts->VideoAd->Owner().SetActive(isActive);
    if (!isActive) return;
    int32_t wait = metagame.VideoAdEngine->VideoAdSecondsUntilNextView(MainMenuPlace);
    // While a video plays or the player has to wait, the button stays and is merely covered. With
    // no wait left the cover can still show, then without a time.
    parts->NotAvailable->SetActive(!MayPlay(MainMenuPlace));
    parts->Wait->SetText(wait < 1 ? "" : FormatToTime(metagame, wait, false, false, Str::TimeFormat::Short));
}

// --- a video ---

void VideoAdClient::ChestSpeedupPlayVideo(const ChestId& chest) {
    Play({ChestSpeedup, [this, chest] { return metagame.VideoAdEngine->VideoAdChestSpeedupClaim(ChestSpeedup, chest); }, {}});
}
void VideoAdClient::ChestBoostPlayVideo(const ChestId& chest, VideoAnswer answer) {
    Play({ChestExtra, [this, chest] { return metagame.VideoAdEngine->VideoAdChestBoostClaim(ChestExtra, chest); }, std::move(answer)});
}
void VideoAdClient::DungeonBoostPlayVideo(const DungeonId& dungeon, VideoAnswer answer) {
    Play({DungeonExtra, [this, dungeon] { return metagame.VideoAdEngine->VideoAdDungeonBoostClaim(DungeonExtra, dungeon); }, std::move(answer)});
}

// Checks again, since things may have changed after the offer was drawn. A refusal answers null at
// once, so a caller with an answer isn't left waiting.
void VideoAdClient::Play(Video video) {
    if (!MayPlay(video.Placement)) {
        ClientLog.Error("Received a request to play the video of {0}, but it wasn't allowed to play", video.Placement);
        if (video.Answer) video.Answer(nullptr);
        return;
    }
    // Stored before Show, because HandleResult takes the request from here and IsPlaying goes by
    // its placement. From here on video is moved from, hence playing.Placement below.
    playing = std::move(video);
    world.The<AdvertService>().Show(Str::ToLowerInvariant(playing.Placement), player.Id().StringValue(),
                                    WhileHere([this](AdvertResult result) { HandleResult(result); }));
}

void VideoAdClient::HandleResult(AdvertResult result) {
    auto video = std::exchange(playing, {});                                // whatever follows, the next one may be offered
    ClientLog.Debug("Received HandleShowResult placement: {0}", video.Placement);
    if (result == AdvertResult::Failed) ClientLog.Error("Video failed to show");
    if (result == AdvertResult::Skipped) ClientLog.Warning("Video was skipped, so there is no reward");
    if (result == AdvertResult::Finished && video.Placement == MainMenuPlace) return ShowGift();
    // Has to come before Claim: if the event arrives while the claim still runs, Finish already
    // finds the answer here.
    waiting = std::move(video.Answer);
    bool isGranted = result == AdvertResult::Finished && video.Claim && video.Claim();
    // After a granted claim the local answer is empty and waiting keeps the real one for Finish.
    // In the other cases it is taken out and called with null; a chest speedup has none to call.
    if (auto answer = isGranted ? VideoAnswer() : std::exchange(waiting, {})) answer(nullptr);
}

void VideoAdClient::Finish(const VideoAdRewardedEvent& event) {
    // Emptied before the call, so the answer can start another video, and a second event finds
    // nothing to call.
    if (auto answer = std::exchange(waiting, {})) answer(&event);
}

// The gems come with the confirmation.
void VideoAdClient::ShowGift() {
    auto reward = metagame.VideoAdEngine->VideoAdReward(MainMenuPlace);
    auto claim = [this, reward] { metagame.VideoAdEngine->VideoAdMainMenuRewardClaim(MainMenuPlace, *reward); };
    auto dialog = hub.NotificationHandler->Send(NotificationDataId("VideoAd.Reward"), {.Calls = {claim}, .AllowCancel = false});
    if (!dialog) claim();                                                   // the server may not know it
    auto place = dialog ? dialog->Owner().Search("Rewards") : nullptr;
    // Without a dialog, or without a "Rewards" part in it, there is just no picture of the gift;
    // the claim doesn't depend on it.
    if (place) meta.Rewards->RefreshRewardItems(*place, *reward, {.Id = "VideoAd.Reward"});
}

}

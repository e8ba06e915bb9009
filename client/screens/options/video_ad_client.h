#pragma once

#include "client/screens/client_base.h"
#include "client/shell/advert_service.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

using VideoAnswer = std::function<void(const Engine::VideoAdRewardedEvent*)>;            // null: skipped or refused

// Videos that bring a reward: in the main menu, for chests and after dungeons. One at a time.
class VideoAdClient : public ClientBase {
public:
    explicit VideoAdClient(MetaClient& client);
    ~VideoAdClient() override;

    bool RewardVideoAvailable(std::string_view placement) const;            // one is ready, none is playing
    bool MayPlay(std::string_view placement) const;                         // and the player needn't wait for the next one
    bool MaySpeedUp(const Engine::Chest& chest) const;                      // with such a video
    bool IsPlaying() const { return !playing.Placement.empty(); }
    void DungeonBoostPlayVideo(const Engine::DungeonId& dungeon, VideoAnswer answer);
    void ChestBoostPlayVideo(const Engine::ChestId& chest, VideoAnswer answer);
    void ChestSpeedupPlayVideo(const Engine::ChestId& chest);
    void Finish(const Engine::VideoAdRewardedEvent& event);                 // calls the waiting answer
    void RefreshTimers() override;
private:
    struct Parts;
    struct Video {
        std::string Placement;
        std::function<bool()> Claim;                                        // false: the rules gave nothing
        VideoAnswer Answer;
    };
    void Play(Video video);
    void HandleResult(AdvertResult result);
    void ShowGift();
    const std::unique_ptr<Parts> parts;
    Video playing;
    VideoAnswer waiting;                                                    // for the event of a claim
};

}

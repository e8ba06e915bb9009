#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

namespace Qor::Client {

using VideoAnswer = std::function<void(const Engine::VideoAdRewardedEvent*)>;            // null: skipped or refused

class VideoAdClient : public ClientBase {
public:
    explicit VideoAdClient(MetaClient& meta);
    ~VideoAdClient() override;
    static void RegisterTypes(Platform::Types& types);

    bool RewardVideoAvailable(std::string_view placement) const;            // one is ready, none is playing
    bool IsPlaying() const;
    void DungeonBoostPlayVideo(const Engine::DungeonId& dungeon, VideoAnswer answer);
    void ChestBoostPlayVideo(const Engine::ChestId& chest, VideoAnswer answer);
    void ChestSpeedupPlayVideo(const Engine::ChestId& chest);
    void Finish(const Engine::VideoAdRewardedEvent& event);                 // calls the waiting answer
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}

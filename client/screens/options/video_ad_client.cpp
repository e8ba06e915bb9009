#include "client/screens/options/video_ad_client.h"

#include "client/missing.h"
#include "platform/scene/view.h"

namespace Qor::Client {

struct VideoAdClient::Parts : Platform::View {};
void VideoAdClient::RegisterTypes(Platform::Types&) {}
VideoAdClient::VideoAdClient(MetaClient& meta) : ClientBase(meta) {}
VideoAdClient::~VideoAdClient() = default;
bool VideoAdClient::RewardVideoAvailable(std::string_view placement) const { return Missing(); }
bool VideoAdClient::IsPlaying() const { return Missing(); }
void VideoAdClient::DungeonBoostPlayVideo(const Engine::DungeonId& dungeon, VideoAnswer answer) { Missing(); }
void VideoAdClient::ChestBoostPlayVideo(const Engine::ChestId& chest, VideoAnswer answer) { Missing(); }
void VideoAdClient::ChestSpeedupPlayVideo(const Engine::ChestId& chest) { Missing(); }
void VideoAdClient::Finish(const Engine::VideoAdRewardedEvent& event) { Missing(); }

}

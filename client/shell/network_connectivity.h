#pragma once

#include "network/session/server_connection.h"
#include "platform/scene/component.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

// Shows with a pulsing icon that the server has been silent for a while.
class NetworkConnectivity final : public Platform::Component {
public:
    Platform::Ref<Platform::Image> Icon;
    float MinAlpha = 0;

    void Watch(const Network::ServerConnection& connection);                // from the start of the login on

    void Awake() override;
    void Update() override;
private:
    void OnReturn(bool isBack);
    bool IsServerSilent() const;

    const Network::ServerConnection* connection = nullptr;
    int64_t startTime = 0, lastPauseTime = 0;
    float maxAlpha = 1, startAlpha = 0, targetAlpha = 1, animationTime = 0;
    bool isAnimating = false;
};

}

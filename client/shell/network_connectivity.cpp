/*
 * Checks in every update whether the server has been silent too long, and pulses the icon while it
 * has. Watch gives the connection, whose clock all times are taken from; before that nothing is
 * shown.
 */
#include "client/shell/network_connectivity.h"

#include "platform/scene/world.h"

#include <cmath>

namespace Qor::Client {

static constexpr int64_t SilentMilliseconds = 5000, QuietAfterPause = 5000, QuietAfterStart = 20'000;
static constexpr float HalfPulseSeconds = 0.5f;

void NetworkConnectivity::Watch(const Network::ServerConnection& watched) {
    connection = &watched;
    startTime = lastPauseTime = connection->Milliseconds();
}

void NetworkConnectivity::Awake() {
    // Kept before the first pulse writes over it: the template's own alpha is the brightest point.
    maxAlpha = Icon->Color.A;
    Icon->SetEnabled(false);
    World().Focused.Add(*this, [this](bool focused) { OnReturn(focused); });
    World().Paused.Add(*this, [this](bool paused) { OnReturn(!paused); });
}

void NetworkConnectivity::OnReturn(bool isBack) {
    if (isBack && connection) lastPauseTime = connection->Milliseconds();
    Update();
}

bool NetworkConnectivity::IsServerSilent() const {
    if (!connection) return false;
    int64_t now = connection->Milliseconds();
    // All three must hold. Without any message since Watch at 0, the icon appears at 20,000 ms; a
    // return to the game at 30,000 hides it until 35,000.
    return now - lastPauseTime >= QuietAfterPause && connection->MillisecondsSinceLastReceivedMessage() > SilentMilliseconds &&
           now - startTime >= QuietAfterStart;
}

void NetworkConnectivity::Update() {
    bool isSilent = IsServerSilent();
    if (isSilent != isAnimating) {
        isAnimating = isSilent;
        Icon->SetEnabled(isSilent);
        startAlpha = MinAlpha;
        targetAlpha = maxAlpha;
        animationTime = 0;
    }
    if (!isAnimating) return;
    // Starting over past the half pulse keeps the fraction below between 0 and 1. The swap turns
    // the direction, so up and down together take about a second.
    if (animationTime > HalfPulseSeconds) {
        animationTime = 0;
        std::swap(startAlpha, targetAlpha);
    }
    Icon->Color = {1, 1, 1, std::lerp(startAlpha, targetAlpha, animationTime / HalfPulseSeconds)};
    animationTime += Time().Delta;
}

}

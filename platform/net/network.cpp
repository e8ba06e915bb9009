/*
 * Drives network work from Poll: ready handlers run there in a slice of the frame, then activities
 * that still exist check their time limits. Activities are listed weakly, so the list keeps no
 * request or socket alive.
 */
#include "platform/net/link.h"

#include <ares.h>

namespace Qor::Platform {

namespace {

constexpr auto FrameShare = std::chrono::milliseconds(4);                   // of a frame's sixteen

double SteadySeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}

NetworkAccess::Core::Core(NetworkSettings given) : settings(std::move(given)) {
    if (!settings.Seconds) settings.Seconds = SteadySeconds;
    SSL_CTX_set_min_proto_version(tls.native_handle(), TLS1_2_VERSION);
    SSL_CTX_set_default_verify_dir(tls.native_handle());                    // read as needed; the system's one big file takes 30 ms
    if (!settings.TrustedCertificates.empty()) tls.load_verify_file(settings.TrustedCertificates);
    ares_library_init(ARES_LIB_INIT_ALL);
}

NetworkAccess::NetworkAccess(NetworkSettings settings) : core(std::make_unique<Core>(std::move(settings))) {}

NetworkAccess::~NetworkAccess() = default;

void NetworkAccess::Poll() {
    auto end = std::chrono::steady_clock::now() + FrameShare;
    // An io context that ran out of work counts as stopped; without restart, poll_one would return
    // 0 at once.
    core->io.restart();
    // The clock is read only between handlers, so one long handler can overrun the share.
    while (core->io.poll_one() && std::chrono::steady_clock::now() < end) {}

    std::erase_if(core->activities, [](auto& activity) { return activity.expired(); });
    for (auto& activity : core->activities) activity.lock()->CheckTime(core->Now());
}

}

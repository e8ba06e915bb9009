/*
 * Installs a Show that asks with a dialog in place of a video: yes answers Finished, no answers
 * Skipped.
 */
#include "client/shell/advert_service.h"

#include "client/shell/alerts.h"
#include "client/shell/client_handler.h"
#include "engine/foundation/localization.h"
#include "platform/scene/world.h"

namespace Qor::Client {

void AskInsteadOfAdverts(Platform::World& world) {
    world.The<AdvertService>().Show = [&world](auto&, auto&, std::function<void(AdvertResult)> answer) {
        auto* hub = ClientHandler::Of(world);
        // Without a client there is no canvas to ask on, but the caller still gets an answer.
        if (!hub) return answer(AdvertResult::Failed);
        ShowDialog(hub->UrgentCanvas, "Notifications/Middle_YesNo", Engine::GetLocalization("device.film.title"), Engine::GetLocalization("device.film.desc"),
                   {{"YesButton", [answer] { answer(AdvertResult::Finished); }}, {"NoButton", [answer] { answer(AdvertResult::Skipped); }}});
    };
}

}

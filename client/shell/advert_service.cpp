#include "client/shell/advert_service.h"

#include "client/shell/alerts.h"
#include "client/shell/client_handler.h"

namespace Qor::Client {

void AskInsteadOfAdverts(Platform::World& world) {
    world.The<AdvertService>().Show = [&world](auto&, auto&, std::function<void(AdvertResult)> answer) {
        auto* hub = ClientHandler::Of(world);
        if (!hub) return answer(AdvertResult::Failed);
        ShowDialog(hub->UrgentCanvas, "Notifications/Middle_YesNo", "A film would play here", "Has it been watched to its end?",
                   {{"YesButton", [answer] { answer(AdvertResult::Finished); }}, {"NoButton", [answer] { answer(AdvertResult::Skipped); }}});
    };
}

}

#include "client/shell/advert_service.h"

#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "engine/foundation/notification_data.h"

namespace Qor::Client {

using namespace Engine;

void AskInsteadOfAdverts(Platform::World& world) {
    world.The<AdvertService>().Show = [&world](const std::string& placement, const std::string&, std::function<void(AdvertResult)> answer) {
        auto* hub = ClientHandler::Of(world);
        if (!hub) return answer(AdvertResult::Failed);
        hub->NotificationHandler->Send(NotificationData("Video", placement, NotificationPosition::Middle, NotificationType::YesNo,
                                                        {[answer] { answer(AdvertResult::Finished); }, [answer] { answer(AdvertResult::Skipped); }}), true);
    };
}

}

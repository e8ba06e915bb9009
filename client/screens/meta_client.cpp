#include "client/screens/meta_client.h"

#include "client/screens/events/portal_key_menu.h"
#include "client/shell/client_handler.h"
#include "client/shell/loading_bar.h"

namespace Qor::Client {

namespace {

struct Step {
    std::string Message;
    std::function<ClientBase&(MetaClient& meta)> MakeController;
    void (*RegisterTypes)(Platform::Types& types);
};

template<class Controller>
Step Make(std::string message, std::unique_ptr<Controller> MetaClient::*member) {
    auto make = [member](MetaClient& meta) -> ClientBase& { return *(meta.*member = std::make_unique<Controller>(meta)); };
    return {std::move(message), make, &Controller::RegisterTypes};
}

// In this order: a constructor may use the controllers before it.
const std::vector<Step>& Steps() {
    static const std::vector<Step> steps = {
        Make("Initializing Event Client", &MetaClient::PortalKeyMenu),
    };
    return steps;
}

}

MetaClient::MetaClient(ClientHandler& hub) : Hub(hub) {}
MetaClient::~MetaClient() = default;

void MetaClient::RegisterTypes(Platform::Types& types) {
    for (auto& step : Steps()) step.RegisterTypes(types);
}

Routine MetaClient::MakeControllers() {
    for (auto& step : Steps()) {
        Hub.LoadingBar->Message(step.Message);
        controllers.push_back(&step.MakeController(*this));
        co_yield Nothing;
    }
}

void MetaClient::RefreshTimers() {
    for (auto* controller : controllers)
        if (controller->IsSeen()) controller->RefreshTimers();
}

void MetaClient::RefreshPlayer() {
    for (auto* controller : controllers) controller->RefreshPlayer();
}

}

#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class EventClient : public ClientBase {
public:
    explicit EventClient(MetaClient& meta);
    ~EventClient() override;
    static void RegisterTypes(Platform::Types& types);

    void RefreshDungeonPanel();                                             // redraws the open event's dungeons and entries
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}

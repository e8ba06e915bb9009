#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

// The tab on which a hero's awakened skills are changed.
class Awakening : public ClientBase {
public:
    explicit Awakening(MetaClient& meta);
    ~Awakening() override;
    static void RegisterTypes(Platform::Types& types);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}

#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class MazeShop : public ClientBase {
public:
    explicit MazeShop(MetaClient& meta);
    ~MazeShop() override;
    static void RegisterTypes(Platform::Types& types);
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}

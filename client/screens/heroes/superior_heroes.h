#pragma once

#include "client/screens/client_base.h"

namespace Qor::Client {

class SuperiorHeroes : public ClientBase {
public:
    explicit SuperiorHeroes(MetaClient& meta);
    ~SuperiorHeroes() override;
    static void RegisterTypes(Platform::Types& types);

    void OpenSuperiorHeroScreen();                                          // with a recipe
private:
    struct Parts;
    const std::unique_ptr<Parts> parts;
};

}

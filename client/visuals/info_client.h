#pragma once

#include "client/fwd.h"
#include "core/format.h"
#include "engine/foundation/ids.h"
#include "platform/scene/component.h"

namespace Qor::Client {

// Small explanations beside what was touched.
class InfoClient : public Platform::Living {
public:
    explicit InfoClient(ClientHandler& hub);
    // another one closes
    void InstantiateInfo(const Engine::InfoDataId& id, Platform::Object& target, std::vector<Value> variables = {},
                         Platform::Vec2 offset = {});
private:
    ClientHandler& hub;
};

class InfoButton : public Platform::Component {
public:
    Engine::InfoDataId InfoId;                                              // what a touch explains; empty: nothing
    std::vector<Value> DescriptionVariables;
    bool InfoEnabled = true;
    bool UseAsParent = false, OverrideSide = false;                         // where it opens
    Platform::Vec2 PivotOffset;
};

}

#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"

#include "engine/foundation/overrides.h"

#include <string>

namespace Qor::Client {

// Buttons for developers, on devices whose configuration override has the feature "DeveloperOptions".
class DeveloperOptions : public ClientBase {
public:
    explicit DeveloperOptions(MetaClient& client);
    ~DeveloperOptions() override;
    static bool IsOn();
    void RunTest(Engine::GameStartTest test);                               // a way through the menus; the override may name one for the start
private:
    struct Parts;
    void Add(const std::string& name, std::function<void(const std::string& input)> action, bool hasInput = false);
    void AddCheats();
    void AddDiagnostics();
    void ShowEffect(const std::string& names);
    Routine WalkThrough(Engine::DungeonId id);
    void AddDevice();
    void AddSwitches();
    Routine FindHeroFromCodex();
    void AddQuestCheats();
    void TestCrash();
    const std::unique_ptr<Parts> parts;
};

}

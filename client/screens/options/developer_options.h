#pragma once

#include "client/screens/client_base.h"

#include <string>

namespace Qor::Client {

// Buttons for developers, on devices whose configuration override has the feature "DeveloperOptions".
class DeveloperOptions : public ClientBase {
public:
    explicit DeveloperOptions(MetaClient& meta);
    ~DeveloperOptions() override;
    static void RegisterTypes(Platform::Types& types);
    static bool IsOn();
private:
    struct Parts;
    void Add(const std::string& name, std::function<void(const std::string& input)> action, bool hasInput = false);
    void AddCheats();
    void AddDiagnostics();
    void AddDevice();
    void AddSwitches();
    void AddQuestCheats();
    void TestCrash();
    const std::unique_ptr<Parts> parts;
};

}

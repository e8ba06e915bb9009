#pragma once

#include "core/format.h"
#include "platform/scene/component.h"

#include <string>
#include <vector>

namespace Qor::Client {

// Fills a text of content, such as text="@word.ok", from the language table as soon as there is one. Texts of code stay.
class LocalizationField : public Platform::Component {
public:
    std::string localizationKey;
    void Format(std::vector<Value> newValues);                              // fills the values into the text
    void Awake() override;
    void OnEnable() override { Refresh(); }
    void Update() override;
private:
    bool Refresh();
    std::vector<Value> values;
    std::string written;                                                    // the last text of its own
};

// The same for the options of a dropdown.
class LocalizationDropdown : public Platform::Component {
public:
    std::vector<std::string> LocalizationKeys;                              // one for each option
    void Awake() override;
    void OnEnable() override { Refresh(); }
    void Update() override;
private:
    bool Refresh();
};

}

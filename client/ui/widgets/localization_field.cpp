#include "client/ui/widgets/localization_field.h"

#include "core/log.h"
#include "engine/foundation/localization.h"
#include "platform/scene/object.h"
#include "platform/ui/dropdown.h"

namespace Qor::Client {

void LocalizationField::Awake() {
    if (localizationKey.empty()) ClientLog.Warning("LocalizationField on gameobject {0} has empty key!", Owner().Path());
}

void LocalizationField::Format(std::vector<Value> newValues) {
    values = std::move(newValues);
    Refresh();
}

void LocalizationField::Update() {
    if (Refresh()) Component::Update();                                     // no more
}

bool LocalizationField::Refresh() {
    if (!Engine::CurrentLocalization) return false;
    auto text = Engine::GetLocalization(localizationKey);
    if (text != localizationKey) Get<Platform::Text>()->SetText(FormatValues(text, values));    // else what content shows meanwhile stays
    return true;
}

void LocalizationDropdown::Awake() {
    if (LocalizationKeys.empty()) ClientLog.Warning("LocalizationDropdown on gameobject {0} has no keys!", Owner().Path());
}

void LocalizationDropdown::Update() {
    if (Refresh()) Component::Update();
}

bool LocalizationDropdown::Refresh() {
    auto dropdown = Get<Platform::Dropdown>();
    if (!Engine::CurrentLocalization || !dropdown) return false;
    auto options = dropdown->Options();
    options.resize(std::max(options.size(), LocalizationKeys.size()));
    for (size_t i = 0; i < LocalizationKeys.size(); i++) options[i].Text = Engine::GetLocalization(LocalizationKeys[i]);
    dropdown->SetOptions(std::move(options));
    return true;
}

}

/*
 * Puts entries of the language table into a text or the options of a dropdown. Both try in
 * OnEnable and then in each Update until Refresh returns true, which means there is nothing left
 * to wait for, not that something was written.
 */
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
    // Kept, because the table may come later; Update then fills them in.
    values = std::move(newValues);
    Refresh();
}

void LocalizationField::Update() {
    if (Refresh()) Component::Update();                                     // no more
}

bool LocalizationField::Refresh() {
    if (!Engine::CurrentLocalization) return false;
    auto text = Engine::GetLocalization(localizationKey);
    if (text == localizationKey) return true;                               // what content shows meanwhile stays
    auto& shown = *Get<Platform::Text>();
    // The part after the last dot is what content is expected to show: "@word.ok" gives "ok".
    // Without a dot npos + 1 wraps to 0 and the whole key is taken.
    if (written.empty()) written = localizationKey.substr(localizationKey.rfind('.') + 1);      // by content
    if (shown.GetText() != written) return true;                            // by somebody who knows better
    // Remembered as filled in, so that a later Format recognises its own text and may replace it.
    written = values.empty() ? text : FormatValues(text, values);
    shown.SetText(written);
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
    // Grows but never shrinks: three keys on two options make three, and options beyond the keys
    // keep their texts.
    options.resize(std::max(options.size(), LocalizationKeys.size()));
    for (size_t i = 0; i < LocalizationKeys.size(); i++) options[i].Text = Engine::GetLocalization(LocalizationKeys[i]);
    dropdown->SetOptions(std::move(options));
    return true;
}

}

#include "client/ui/widgets/localization_field.h"

#include "engine/foundation/localization.h"
#include "platform/ui/text.h"

namespace Qor::Client {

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
    if (text == localizationKey) return true;                               // what content shows meanwhile stays
    auto& shown = *Get<Platform::Text>();
    if (written.empty()) written = localizationKey.substr(localizationKey.rfind('.') + 1);      // by content
    if (shown.GetText() != written) return true;                            // by somebody who knows better
    written = FormatValues(text, values);
    shown.SetText(written);
    return true;
}

}

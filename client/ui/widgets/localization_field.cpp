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
    if (text != localizationKey) Get<Platform::Text>()->SetText(FormatValues(text, values));    // else what content shows meanwhile stays
    return true;
}

}

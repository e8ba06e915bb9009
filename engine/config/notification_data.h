#pragma once

#include "engine/config/read.h"
#include "engine/foundation/localization.h"

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Engine {

// What a dialog or a toast shows. There is one record for each configured dialog, and it is shared: who sends a dialog writes
// the values of this showing over those of the last.
struct NotificationData {
    NotificationData() = default;
    NotificationData(std::string title, std::string description, Engine::NotificationPosition position, Engine::NotificationType type,
                     std::vector<std::function<void()>> calls);
    explicit NotificationData(const Pb::Config::NotificationData& row);

    // --- configured ---
    ROW_FIELDS((NotificationDataId) Id, (int32_t) CurrencyRequirement, (bool) HasExplicitCurrencyRequirement,
               (Engine::NotificationPosition) NotificationPosition, (Engine::NotificationType) NotificationType,
               (NotificationHideSetting) NotificationHide, (Engine::ScreenType) ScreenType, (std::vector<int32_t>) ScreenTabs,
               (Engine::ScreenType) YesScreen, (Engine::ScreenType) NoScreen, (bool) ForceBackButton, (bool) DialogLayer, (bool) EnableBlur,
               (bool) LowLayer)
    bool HasCustomTemplate = false;                                         // instead of the one for its position and type
    std::string CustomTemplateId;
    float Duration = 0;                                                     // seconds

    // --- of this showing ---
    std::string FormatedDescription;                                        // with its values
    NamedTexts AdditionalDescriptions;                                      // by the name of the object that shows them
    int32_t ImplicitCurrencyRequirement = 0;                                // the price, when none is configured
    std::vector<std::function<void()>> Calls;                               // what the buttons do, in their order
    bool AllowCancel = true;                                                // false for a notice: what it calls comes about in any case
    bool DeclineLoses = false;                                              // each answer costs something, so only a button gives one
    Engine::HeroId HeroId;
    std::vector<Engine::HeroId> HeroIds;
    std::string Image;                                                      // a picture's name

    // Texts that nobody has set are looked up when they are read, in the language of that moment.
    std::string Title() const { return TextOf(title, "title"); }
    std::string Description() const { return TextOf(description, "desc"); }
    std::string YesLabel() const { return LabelOf(yesLabel, "yeslabel"); }  // empty before the game has its texts
    std::string NoLabel() const { return LabelOf(noLabel, "nolabel"); }
    void SetTitle(std::string text) { title = std::move(text); }
    void SetDescription(std::string text) { description = std::move(text); }
    void SetYesLabel(std::string text) { yesLabel = std::move(text); }
    void SetNoLabel(std::string text) { noLabel = std::move(text); }
private:
    std::string TextOf(const std::string& own, std::string_view part) const;
    std::string LabelOf(const std::string& own, std::string_view part) const;

    std::string title, description, yesLabel, noLabel;
};

// What the pop-up of an info button shows; shared in the same way.
struct InfoData {
    InfoData() = default;
    InfoData(std::string description, Engine::InfoPosition position)
        : InfoPosition(position), FormatedDescription(std::move(description)) {}
    explicit InfoData(const Pb::Config::InfoData& row);

    ROW_FIELDS((InfoDataId) Id, (Engine::InfoPosition) InfoPosition)
    bool HasCustomTemplate = false;
    std::string FormatedDescription;                                        // of this showing
    NamedTexts AdditionalDescriptions;
    std::string Description() const;
};

}

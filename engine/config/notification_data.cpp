/*
 * Builds the records that dialogs, toasts and info pop-ups show, from code or from a configured
 * row, and looks up their texts by keys made from the record's id.
 */
#include "engine/config/notification_data.h"

#include "core/format.h"
#include "protocol/config.h"

namespace Qor::Engine {

static constexpr float ToastSeconds = 5;

// A type other than Timed gets a Duration of -1 in place of seconds.
NotificationData::NotificationData(std::string title, std::string description, Engine::NotificationPosition position,
                                   Engine::NotificationType type, std::vector<std::function<void()>> calls)
    : NotificationPosition(position), NotificationType(type), Duration(type == Engine::NotificationType::Timed ? ToastSeconds : -1),
      Calls(std::move(calls)), title(std::move(title)), description(std::move(description)) {}

NotificationData::NotificationData(const Pb::Config::NotificationData& row)
    : HasCustomTemplate(row.HasCustomPrefab), CustomTemplateId(row.CustomPrefabId), Duration(float(row.Duration)) {
    ReadRow(row);
}

std::string NotificationData::TextOf(const std::string& own, std::string_view part) const {
    return own.empty() ? GetLocalization(Format("notification.{0}.{1}", Id, part)) : own;
}

std::string NotificationData::LabelOf(const std::string& own, std::string_view part) const {
    // Without a current localization there is nothing to look up, so an empty label goes back as
    // it is.
    if (!own.empty() || !CurrentLocalization) return own;
    auto key = Format("notification.{0}.{1}", Id, part), text = GetLocalization(key);
    // A lookup that gives back its own key has found no text. TextOf would pass the key on.
    return text == key ? "" : text;                                         // the button keeps its usual word
}

InfoData::InfoData(const Pb::Config::InfoData& row) : HasCustomTemplate(row.HasCustomPrefab) { ReadRow(row); }

std::string InfoData::Description() const { return GetLocalization(Format("info.{0}.desc", Id)); }

}

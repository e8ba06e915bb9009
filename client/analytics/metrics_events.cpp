/*
 * Checks events and messages before they go out, and writes them as JSON. Both Validate functions
 * return the first reason for a refusal, or an empty text when nothing is missing. An event needs
 * its session, time and player level and exactly one field out of Kinds; only the launch and
 * economy kinds are then looked into. A message needs its own fields and at least one event.
 */
#include "client/analytics/metrics_events.h"

#include <algorithm>
#include <array>

namespace Qor::Client {

// An event holds the fields of its kind under the kind's name.
static constexpr std::array Kinds = {"launch_event",         "econ_source_event",     "econ_sink_event", "user_creation_event",
                                     "funnel_event",         "purchase_client_event", "challenge_event", "challenge_result_event",
                                     "equip_event",          "progression_event",     "activity_event",  "activity_ui_event",
                                     "activity_social_event"};

// Broken UTF-8 in a text would make dump throw by default; the replace handler writes a
// replacement character instead. The -1 keeps it all on one line.
std::string WriteJson(const Json& json) { return json.dump(-1, ' ', false, Json::error_handler_t::replace); }

static bool LacksText(const Json& json, const char* name) {
    auto found = json.find(name);
    return found == json.end() || !found->is_string() || found->get_ref<const std::string&>().empty();
}
static bool LacksNumber(const Json& json, const char* name) {
    auto found = json.find(name);
    return found == json.end() || !found->is_number();
}

static std::string_view ValidateEcon(const Json& booking) {
    if (LacksText(booking, "virtual_currency")) return "Missing virtual currency";
    if (LacksNumber(booking, "virtual_currency_amount")) return "Missing virtual_currency_amount";
    if (LacksNumber(booking, "virtual_currency_balance")) return "Missing virtual_currency_balance";
    return {};
}

std::string_view Validate(const Json& event) {
    if (LacksNumber(event, "session")) return "Missing session";
    // The lookup on the right is reached only when the field exists, which matters because reading
    // a missing key of a const object is not allowed.
    if (LacksNumber(event, "client_ts") || event["client_ts"] == 0) return "Missing client_ts or zero";
    if (LacksNumber(event, "player_level")) return "Missing player_level";
    auto kinds = std::ranges::count_if(Kinds, [&](auto* kind) { return event.contains(kind); });
    if (kinds == 0) return "No event field set";
    if (kinds > 1) return "Multiple event fields set";
    if (auto launch = event.find("launch_event"); launch != event.end())
        return LacksText(*launch, "launch_type") ? "Missing launch_type" : "";
    for (auto* kind : {"econ_source_event", "econ_sink_event"})
        if (auto booking = event.find(kind); booking != event.end()) return ValidateEcon(*booking);
    return {};
}

std::string_view MetricsMessage::Validate() const {
    const std::pair<const Word&, std::string_view> required[] = {{player_id, "Missing player_id"},
                                                                 {env, "Missing env"},
                                                                 {app_version, "Missing app_version"},
                                                                 {os_platform, "Missing os_platform"},
                                                                 {device_model, "Missing device_model"},
                                                                 {os_version, "Missing os_version"},
                                                                 {batch_id, "Missing batch_id"},
                                                                 {device_id, "Missing device_id"},
                                                                 {locale, "Missing locale"}};
    // An absent field and an empty one count alike. The two platform_device_id fields are not in
    // the list, so a message may go without them.
    for (auto& [field, reason] : required)
        if (field.value_or("").empty()) return reason;
    return events.empty() ? "Missing events" : "";
}

std::string MetricsMessage::ToJson() const {
    Json json{{"events", events}};
    // Added after the events, so these stay first in the ordered object; Client:: is needed
    // because the member of the same name hides the function.
    json.update(Client::ToJson(*this));
    return WriteJson(json);
}

}

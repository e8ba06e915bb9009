/*
 * Describes the events as structs of optional fields and turns them into JSON. ToJson visits the
 * fields of a struct in turn and copies those that hold a value, so the same template serves the
 * event structs and the message around them. Json keeps the order of insertion, which makes the
 * order of the visit the order of the output. Events are validated as finished JSON, a message as
 * a struct.
 */
#pragma once

#include "core/fields.h"

#include <nlohmann/json.hpp>

#include <optional>
#include <string>
#include <string_view>

// What the collection endpoint is told, in its own names and order. Absent fields are left out.
namespace Qor::Client {

using Json = nlohmann::ordered_json;
using Word = std::optional<std::string>;
using Number = std::optional<int32_t>;

// The reports fill these structs with designated initializers, which must follow the order of
// declaration; moving a field here can break them and changes the JSON too.
struct LaunchEvent { FIELDS((Word) launch_type) };
struct FunnelEvent { FIELDS((Word) funnel_step) };
// Serves income and spending alike; the name under which it is stored tells them apart. Currency,
// amount and balance must be set, or Validate refuses the event.
struct EconEvent {
    FIELDS((Word) source, (Word) action, (Word) target, (Word) target_category, (Word) virtual_currency, (Number) virtual_currency_amount,
           (Number) virtual_currency_free_amount, (Number) virtual_currency_paid_amount, (Number) virtual_currency_balance,
           (Number) c_rune_level, (Number) c_rune_quality, (Number) c_card_level, (Number) c_card_rank, (Word) c_object_id)
};
struct PurchaseClientEvent {
    FIELDS((Word) displayed_price, (std::optional<double>) price, (Word) price_locale, (Word) iap_sku, (Word) receipt_id,
           (Word) offer_type, (Word) offer_name, (Word) store)
};
// One template fills the common part of this struct and the next, so the fields it sets need the
// same names and the same relative order in both.
struct ChallengeEvent {
    FIELDS((Word) source, (Word) action, (Word) target, (Word) target_category, (Word) challenge_type, (Number) c_battle_id,
           (Number) player_rating, (Number) c_player_minor_rating, (Number) c_chaos_energy_cost, (Number) c_chaos_energy_balance,
           (Number) c_energy_cost, (Number) c_energy_balance, (Word) target_developer_player_id, (Number) challenge_rating)
};
struct ChallengeResultEvent {
    FIELDS((Word) source, (Word) action, (Word) target, (Word) target_category, (Word) challenge_type, (Number) c_battle_id,
           (Number) player_rating, (Number) c_player_minor_rating, (Number) result_is_win, (Number) c_turns_taken, (Number) c_turns_21,
           (Number) c_turns_below_21, (Number) c_turns_above_21, (Number) c_total_value_below_21, (Number) c_total_value_above_21,
           (Word) target_developer_player_id, (Number) challenge_rating)
};
// Holds either a card in a party, with the c_card fields, or a rune on a card, with the c_rune
// fields.
struct EquipEvent {
    FIELDS((Word) source, (Word) action, (Word) target, (Word) target_category, (Word) inventory, (Word) inventory_type,
           (Number) inventory_slot, (Number) c_card_level, (Number) c_card_rank, (Word) c_object_id, (Number) c_rune_level,
           (Number) c_rune_quality)
};
struct ProgressionEvent {
    FIELDS((Word) source, (Word) action, (Word) target, (Word) target_category, (Word) prog_type, (Number) prog_minor_advancement,
           (Number) prog_minor_balance, (Number) prog_major_advancement, (Number) prog_major_balance, (Word) c_object_id,
           (Number) c_evolve_advancement, (Number) c_evolve_balance)
};
struct ActivityEvent { FIELDS((Word) source, (Word) action, (Word) target, (Word) target_category) };
struct ActivityUiEvent {
    FIELDS((Word) source, (Word) action, (Word) target, (Word) target_category, (Word) offer_type, (Word) offer_name)
};
struct ActivitySocialEvent {
    FIELDS((Word) source, (Word) action, (Word) target, (Word) target_category, (Number) c_socialgroup_membership,
           (Word) social_target_player_id, (Word) social_type, (Number) social_value)
};

template<class Event>
Json ToJson(const Event& event) {
    Json json = Json::object();
    event.Visit([&](std::string_view name, const auto& value) {
        // Tests whether the optional is set, not what it holds: 0 and an empty text are written.
        if (value) json[std::string(name)] = *value;
    });
    return json;
}

std::string WriteJson(const Json& json);

// Why the endpoint would refuse an event; empty when it would not.
std::string_view Validate(const Json& event);

// Events that travel together; each is valid.
struct MetricsMessage {
    std::vector<Json> events;
    FIELDS((Word) player_id, (Word) env, (Word) app_version, (Word) os_platform, (Word) device_model, (Word) os_version,
           (Word) platform_device_id_type, (Word) platform_device_id, (Word) batch_id, (Word) device_id, (Word) locale)

    std::string_view Validate() const;
    std::string ToJson() const;
};

}

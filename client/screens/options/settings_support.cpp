/*
 * Gathers what the help desk is told about the player and the device. CollectSupportData reads
 * player, guild and battle state into a list of named values, each a text or a list of texts.
 * SendSupportData hands that list to the plugin pair by pair, and LaunchSupport and LaunchFeedback
 * do so before they open anything. GetSupportMeta gives the same list to a callback, with the
 * player's id in front.
 */
#include "client/screens/options/settings_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/social_wrapper.h"
#include "client/shell/vx_plugin.h"
#include "core/format.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/guild/guild_engine.h"
#include "network/session/device_information.h"
#include "protocol/messages.h"

#include <unicode/datefmt.h>

// What the help desk sees beside a player's message: always as it is at that moment.
namespace Qor::Client {

using namespace Engine;

void SettingsClient::LaunchSupport() {
    auto& desk = world.The<VxPlugin>();
    SendSupportData();
    desk.HSLogin(player.Id().StringValue(), player.Name());
    desk.HSShowFAQs();
}

void SettingsClient::LaunchFeedback(const std::string& text) {
    SendSupportData();
    world.The<VxPlugin>().HSShowConversation(text);
}

// A negative time stands for no date and gives an empty text, while 0 is a real date, the first of
// January 1970.
static std::string DateOf(int64_t milliseconds) {                            // as people write it in the device's language
    if (milliseconds < 0) return "";
    std::unique_ptr<icu::DateFormat> format(icu::DateFormat::createDateTimeInstance(icu::DateFormat::kShort, icu::DateFormat::kMedium));
    if (!format) return "";
    // Without this the formatter would use the device's own zone, and one moment would read
    // differently from player to player.
    format->setTimeZone(*icu::TimeZone::getGMT());
    icu::UnicodeString text;
    std::string date;
    return format->format(double(milliseconds), text).toUTF8String(date);
}

// The other player of the latest battle; nobody's texts are empty.
static std::pair<std::string, std::string> LastRival(const std::vector<std::shared_ptr<Pb::Game::PvPHistory>>& battles, bool isAttacker) {
    // A battle without an end time counts as 0, so it is chosen only if no other has a later one.
    auto latest = std::ranges::max_element(battles, {}, [](auto& battle) { return battle->EndTime ? battle->EndTime->MillisecondsSinceEpoch : 0; });
    if (latest == battles.end()) return {};
    auto& rival = isAttacker ? (*latest)->Attacker : (*latest)->Defender;
    if (!rival) return {};
    return {rival->PlayerId, rival->Name};
}

void SettingsClient::SendSupportData() {
    auto& desk = world.The<VxPlugin>();
    // The visit calls HSSetMetadata with the type that the variant holds, so the tags arrive as a
    // list and not as one text.
    for (auto& [name, data] : CollectSupportData()) std::visit([&](auto& value) { desk.HSSetMetadata(name, value); }, data);
}

void SettingsClient::GetSupportMeta(std::function<void(SupportData)> answer) {
    world.The<SocialWrapper>().IsAuthenticated(WhileHere([this, answer = std::move(answer)](bool isSignedIn) {
        SupportData data;
        // The first entry is there only for a signed-in player with a known account; readers of
        // the list must not count on its position.
        if (auto& account = world.The<VxPlugin>().Account; isSignedIn && account) data.emplace_back("SocialAPIID", account->Id);
        data.emplace_back("Player ID", player.Id().StringValue());
        std::ranges::move(CollectSupportData(), std::back_inserter(data));
        answer(std::move(data));
    }));
}

SettingsClient::SupportData SettingsClient::CollectSupportData() const {
    auto& guild = metagame.GuildEngine->GuildState();
    auto attacker = LastRival(metagame.PvPEngine->PvPBattleDefences(), true), attacked = LastRival(metagame.PvPEngine->PvPBattleAttacks(), false);
    return {
        {"Device ID", Network::DeviceInformation(hub.Preferences).DeviceId()},
        {"Current Gems", Format("{0}", player.Gems())},
        {"Guild Name", std::string(guild ? guild->Name : "")},
        {"Guild ID", metagame.GuildEngine->GetGuildId()},
        {"Install Date", DateOf(player.CreatedAt())},
        {"Last Purchase", player.GetLastPurchase()},
        {"Last Purchase Date", DateOf(player.GetLastPurchaseAt())},
        {"Last Attacked by Player ID", attacker.first},
        {"Last Attacked by Player Name", attacker.second},
        {"Last Attacked Player ID", attacked.first},
        {"Last Attacked Player Name", attacked.second},
        {"hs-tags", SupportTags()},
    };
}

std::vector<std::string> SettingsClient::SupportTags() const {
    std::vector<std::string> tags;
    // The highest amount comes first and the check for empty tags stops the rest: 250 dollars give
    // "$100+" and not "$10+" as well. Exactly 100 still gives "$10+", as the comparison is strict.
    for (auto [dollars, tag] : {std::pair(1000, "$1000+"), {100, "$100+"}, {10, "$10+"}})
        if (player.DollarsSpent() > float(dollars) && tags.empty()) tags.push_back(tag);
    constexpr int64_t newFor = 72 * 60 * 60 * 1000;                         // milliseconds
    // This tag comes in addition to one for spending, so a list can hold both, one or none.
    if (game.Clock.Time() - player.CreatedAt() < newFor) tags.push_back("new_player");
    return tags;
}

}

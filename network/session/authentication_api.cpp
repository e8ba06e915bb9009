/*
 * Turns what the authentication service or the game server sends into an address or a notice for
 * the player. ReadApiReply looks at how the request ended, then at the status, and only then
 * parses the body for ReadReply, which chooses by "msgid". Failures it foresees become notices,
 * while broken JSON or values of a wrong type throw. ReadTextFrame is milder and answers such text
 * with nothing.
 */
#include "network/session/authentication_api.h"

#include "core/log.h"
#include "engine/foundation/get_text.h"

#include <nlohmann/json.hpp>

namespace Qor::Network {

using Json = nlohmann::json;
using Platform::HttpEnd;
namespace GetText = Engine::GetText;

enum ReplyKind { Ok = 1, Maintenance, Upgrade };                            // the reply's "msgid"

// The empty address means that the button only connects again.
ConnectionNotice ApiFailure(const char* message) { return {GetText::ApiErrorTitle, message, GetText::ButtonRetry, "", true}; }

ConnectionNotice InvalidContent() { return {GetText::ApiErrorTitle, GetText::ApiErrorInvalidContent, GetText::ButtonReconnect, "", true}; }

// Null counts as empty text; a number or a list throws.
static std::string TextOf(const Json& value) { return value.is_null() ? "" : value.get<std::string>(); }
// Both 2 and "2" come out as "2", so the service may send ids and ports either way.
static std::string NumberText(const Json& value) {
    if (value.is_string()) return value.get<std::string>();
    return value.is_number() ? value.dump() : "";                           // lists within lists would be written without an end
}

// Must come before reading with [], which is undefined for a missing key of a const Json. It asks
// only whether the names are there, so null values pass. A reply that is no object contains none.
static bool HasAll(const Json& reply, std::initializer_list<const char*> names) {
    return std::all_of(names.begin(), names.end(), [&](auto name) { return reply.contains(name); });
}

static ConnectionNotice NoticeOf(const Json& reply, std::string url = "") {
    return {TextOf(reply["title"]), TextOf(reply["message"]), TextOf(reply["button"]), std::move(url), true};
}

static std::variant<ServerAddress, ConnectionNotice> ReadAddress(const Json& reply) {
    // A host of null has passed HasAll and ends here as empty text, which is refused below. The
    // same goes for ports that are null or an empty list, while the bundles may be missing without
    // harm to the address.
    ServerAddress server{.Host = TextOf(reply["host"]), .AssetUrl = TextOf(reply["asset_url"])};
    for (auto& port : reply["ports"]) server.Ports.push_back(ParseNumber<int32_t>(NumberText(port)));
    // Unlike the host, a name that is null throws here.
    for (auto& asset : reply["assets"]) server.Assets.push_back(asset.get<std::string>());
    if (!server.Host.empty() && !server.Ports.empty()) return server;
    NetworkLog.Debug("Didn't receive valid server host and/or ports");
    return ApiFailure(GetText::ApiErrorInvalidHost);
}

static std::variant<ServerAddress, ConnectionNotice> ReadReply(const Json& reply) {
    // A missing id and one that is no number are treated alike.
    auto kind = reply.contains("msgid") ? TryParseNumber<int32_t>(NumberText(reply["msgid"])) : std::nullopt;
    if (!kind) return ApiFailure(GetText::ApiErrorInvalidMsgId);
    switch (*kind) {
    case Ok:
        if (HasAll(reply, {"host", "ports", "assets", "asset_url"})) return ReadAddress(reply);
        return InvalidContent();
    case Maintenance:
        if (HasAll(reply, {"title", "message", "button"})) return NoticeOf(reply);
        return ApiFailure(GetText::ApiErrorInvalidMaintenance);
    case Upgrade:
        if (HasAll(reply, {"title", "message", "button", "url"})) return NoticeOf(reply, TextOf(reply["url"]));
        return ApiFailure(GetText::ApiErrorInvalidUpgrade);
    default: return ApiFailure(GetText::ApiErrorInvalidData);
    }
}

std::variant<ServerAddress, ConnectionNotice> ReadApiReply(const Platform::HttpResponse& response) {
    NetworkLog.Debug("Api request completed: {0} {1} {2}", response.End, response.Status, response.Error);
    switch (response.End) {
    case HttpEnd::Error: return ApiFailure(GetText::ApiErrorFailed);
    case HttpEnd::Aborted: return ApiFailure(GetText::ApiErrorAborted);
    case HttpEnd::ConnectTimedOut: return ApiFailure(GetText::ApiErrorConnectTimeout);
    case HttpEnd::TimedOut: return ApiFailure(GetText::ApiErrorTimeout);
    // Only a request that ran to its end has a status worth looking at.
    case HttpEnd::Finished: break;
    }
    if (response.Status != 200) return ApiFailure(GetText::ApiErrorNotAvailable);
    NetworkLog.Debug("Received response from auth API: {0}", response.Body);
    return ReadReply(Json::parse(response.Body));
}

std::optional<ConnectionNotice> ReadTextFrame(std::string_view text) {
    // With false, broken text gives a discarded value instead of an exception. It contains
    // nothing, so the next check turns it away.
    auto notice = Json::parse(text, nullptr, false);
    // Stricter than HasAll, since the type is checked too: a title of null means no notice here.
    // An address of a wrong type is merely left out.
    auto isText = [&](const char* name) { return notice.contains(name) && notice[name].is_string(); };
    if (!isText("title") || !isText("message") || !isText("button")) return std::nullopt;
    return NoticeOf(notice, isText("url") ? TextOf(notice["url"]) : "");
}

}

/*
 * Changes the guild's settings and emblem on behalf of a leader. The setters go through Change,
 * which writes the value into guildState and then has SendGuildUpdate send all settings together.
 * The emblem is edited in GuildIconPreviews, apart from the guild, until ConfirmGuildIcon.
 * ResetGuildIconPreviews has to fill the previews before a part is selected, since at() throws for
 * a position that isn't there.
 */
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/guild/guild_engine.h"
#include "protocol/messages.h"

namespace Qor::Engine {

// --- what leaders may set ---

std::string GuildEngine::GetGuildTypeLocalization(Pb::Game::GuildType type) {
    // The text's key has no underscore, so it can't be made from the type's name like the others.
    return GetLocalization(type == Pb::Game::GuildType::request_only ? "guildtype.requestonly" : Format("guildtype.{0}", type));
}

std::vector<int32_t> GuildEngine::GetGuildRankRequirements() const {
    std::vector<int32_t> ranks;
    // Level 34 below a maximum of 60 gives 0, 10, 20 and 30, so a leader can't ask for more than
    // he has reached himself.
    for (int32_t rank = 0; rank <= std::min(player.Level(), metagame.GetPlayerMaxLevel()); rank += 10) ranks.push_back(rank);
    return ranks;
}

// Reads the values from guildState, so a change must be written there first.
void GuildEngine::SendGuildUpdate() {
    Pb::Messages::C2S_GuildUpdate request;
    request.GuildId = GetGuildId();
    request.Description = guildState->Description;
    request.Location = guildState->Location;
    request.Icons = guildState->Icons;
    request.GuildType = guildState->Type;
    request.RequiredRank = guildState->RankRequirement;
    dispatcher.Send(request);
}

template<class Setting, class T>
void GuildEngine::Change(Setting Pb::Game::GuildState::*setting, const T& value) {
    // Whoever isn't a leader is ignored without a message. The leader check also covers a missing
    // guild and so has to stand before the record is used.
    if (!IsGuildLeader() || (*guildState).*setting == value) return;
    (*guildState).*setting = value;
    SendGuildUpdate();
}

void GuildEngine::SetGuildDescription(const std::string& description) {
    // An empty text is ignored: a description can be replaced, but not cleared.
    if (!description.empty()) Change(&Pb::Game::GuildState::Description, description);
}
void GuildEngine::SetGuildLocation(const std::string& location) {
    if (!location.empty()) Change(&Pb::Game::GuildState::Location, location);
}
void GuildEngine::SetGuildType(Pb::Game::GuildType type) { Change(&Pb::Game::GuildState::Type, type); }
void GuildEngine::SetGuildRankRequirement(int32_t rank) {
    if (rank >= 0) Change(&Pb::Game::GuildState::RankRequirement, rank);
}

// --- emblem ---

static constexpr size_t emblemParts = 2;

// An emblem's number is the index in this list. For the background 0 is GuildEmblemBG_001 and 9 is
// GuildEmblemBG_010; for the sign 0 is no sign and 3 is GuildEmblemIcon_003.
std::vector<std::string> GuildEngine::GetAvailableGuildIconIds(int32_t position) {
    std::vector<std::string> ids;
    if (position != 0) ids.push_back("");                                   // a background alone
    for (int32_t number = 1; number <= 10; number++)
        ids.push_back(Format("{0}_{1}{2}", position == 0 ? "GuildEmblemBG" : "GuildEmblemIcon", number < 10 ? "00" : "0", number));
    return ids;
}

std::vector<int32_t> GuildEngine::GetGuildIcons() const {
    auto icons = guildState ? guildState->Icons : std::vector<int32_t>();
    // Only ever lengthens: missing parts become 0, and without a guild the result is 0, 0.
    icons.resize(std::max(icons.size(), emblemParts));
    return icons;
}

void GuildEngine::SetGuildIcon(int32_t position, int32_t number) {
    if (IsGuildMember()) guildState->Icons.at(size_t(position)) = number;
}

// Also without a guild: who founds one chooses its emblem first.
void GuildEngine::SetGuildIconPreview(int32_t position, int32_t number) { GuildIconPreviews.at(size_t(position)) = number; }

void GuildEngine::GuildIconSelectNext(int32_t position) {
    int32_t next = GuildIconPreviews.at(size_t(position)) + 1, count = int32_t(GetAvailableGuildIconIds(position).size());
    // Goes round at the end: the background has 10 pictures, so 9 is followed by 0.
    SetGuildIconPreview(position, next >= count ? 0 : next);
}

void GuildEngine::GuildIconSelectPrevious(int32_t position) {
    int32_t previous = GuildIconPreviews.at(size_t(position)) - 1, count = int32_t(GetAvailableGuildIconIds(position).size());
    // Goes round at the start, and brings a number beyond the list back to its last picture: with
    // 10 pictures both 0 and 15 lead to 9.
    SetGuildIconPreview(position, previous < 0 || previous >= count ? count - 1 : previous);
}

void GuildEngine::ResetGuildIconPreviews() { GuildIconPreviews = GetGuildIcons(); }

void GuildEngine::ConfirmGuildIcon() {
    // Compares with the filled-up list: a guild without icons equals previews of 0, 0 and nothing
    // is sent, whereas Change alone would see a difference.
    if (GetGuildIcons() != GuildIconPreviews) Change(&Pb::Game::GuildState::Icons, GuildIconPreviews);
}

}

/*
 * Keeps the player's vouchers and the messages to all players, and records when inbox, events,
 * feed and shop were last looked at. Voucher lists come from the server and are merged with what
 * the player has just done locally. A claim is granted at once, sent, and then remembered in
 * unansweredClaims until the server responds, while its callback waits in PendingServer. Changes
 * to the player follow one pattern: take StateBefore, change, then SendChange with both.
 */
#include "engine/rules/chests/voucher_engine.h"

#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/config/pushed.h"
#include "engine/config/quest_data.h"
#include "engine/config/reward_data.h"
#include "engine/foundation/clock.h"
#include "engine/foundation/language.h"
#include "engine/game/metagame.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/voucher_content.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "engine/rules/waiting.h"
#include "protocol/messages.h"

namespace Qor::Engine {

using Pb::Game::Voucher;

VoucherEngine::VoucherEngine(Engine::Metagame& metagame) : RuleEngine(metagame) {}

VoucherEngine::~VoucherEngine() = default;

// A list that was on its way while the player claimed or dismissed a voucher doesn't bring it back. Once the server has answered the
// claim, it may.
Routine VoucherEngine::UpdateVouchers(const VouchersUpdatedAction& action) {
    for (auto& voucher : action.Vouchers) {
        auto known = FindRecord(vouchers, &Voucher::Id, voucher->Id.Get());
        // The higher of the two states is kept, which relies on the numeric order of Status. A
        // claim still on its way stays Claimed even if the list says Unclaimed. For other vouchers
        // the list's state holds.
        if (known && (known->State == Voucher::Status::Dismissed || std::ranges::count(unansweredClaims, known->Id.Get())))
            voucher->State = std::max(voucher->State, known->State);
    }
    // The new list replaces the old one, so vouchers that it no longer names are forgotten.
    vouchers = action.Vouchers;
    auto event = std::make_shared<VouchersUpdatedEvent>();
    event->Vouchers = vouchers;
    co_yield event;
}

// --- claiming ---

void VoucherEngine::Grant(const Voucher& voucher, const Econ& econ) {
    // Reading comes before the first gift, as nothing below could be taken back. The plain amounts
    // are then passed on as they stand, zeros included.
    auto content = ReadVoucher(voucher, conf);
    player.GiveFreeGems(voucher.Gems, econ);
    player.GiveEvolveCurrency(voucher.EvolveCurrency, econ);
    player.GivePremiumEvolveCurrency(voucher.PremiumEvolveCurrency, econ);
    player.GiveGold(voucher.Gold, econ);
    player.GiveEnergy(voucher.Energy, true, econ);
    player.GiveGuildBossEnergy(voucher.ChaosEnergy, true);
    player.GivePvPEnergy(voucher.PvpEnergy, true);
    player.GiveLootTickets(voucher.LootTickets, econ);
    player.GiveFreeRareSummon(voucher.RareSummons, econ);
    player.GiveFreeSummon(voucher.HonorSummons, econ);
    player.GivePvpPoints(voucher.PvpPoints, econ);
    player.GiveGuildPoints(voucher.GuildPoints, econ);
    player.GiveMazePoints(voucher.MazePoints, econ);
    player.GiveRuneShards(RuneShardType::Rune, voucher.RuneShards, econ);
    player.GiveRuneShards(RuneShardType::Soul, voucher.SoulShards, econ);

    for (auto& [stone, count] : content.RuneStones) player.GiveRuneStone(stone, count, econ);
    // The position in the list chooses the element and the value is the number of scrolls. Counts
    // of 0 and 2 therefore mean none of the first element and two of the second.
    auto giveScrolls = [&](ScrollType type, const std::vector<int32_t>& counts) {
        for (size_t i = 0; i < counts.size(); i++) player.GiveScroll(type, Player::GetScrollElementFromIndex(int32_t(i)), counts[i], econ);
    };
    giveScrolls(ScrollType::Skill, voucher.SkillScrolls);
    giveScrolls(ScrollType::Royal, voucher.RoyalScrolls);
    giveScrolls(ScrollType::Divine, voucher.DivineScrolls);
    giveScrolls(ScrollType::Combo, voucher.ComboScrolls);
    for (auto& hero : content.Heroes) metagame.HeroEngine->RewardHero(hero, 1, HeroSource::Voucher, econ);
    for (auto& piece : content.HeroPieces) player.GiveHeroPiece(*piece, econ);
    for (auto& [key, count] : content.PortalKeys) player.GivePortalKey(key, count, econ);
    for (auto& rune : content.Runes)
        player.GiveRune(std::make_shared<Rune>(metagame, rune.Rarity, rune.Quality, rune.Set, rune.MainStat), econ);
    for (auto& item : content.Items) player.GiveItem(item, 1, econ);
    for (auto& event : voucher.DynamicEventPoints)
        for (auto& points : event->Points) metagame.DynamicEventEngine->GiveEventPoints(event->EventId, points->PointsId, points->Amount);
}

void VoucherEngine::ClaimVoucher(const std::string& id, std::function<void(bool)> callback) {
    auto scope = callbacks.UseTrackingInstance(TrackingInstance::voucher_claim);
    auto voucher = FindRecord(vouchers, &Voucher::Id, id);
    // An unknown or already handled voucher is refused at once with false, before anything is
    // granted or sent. This check is what keeps a second click from granting the voucher twice.
    if (!voucher || voucher->State != Voucher::Status::Unclaimed) return callback(false);

    auto before = player.StateBefore();
    auto source = NameOf(voucher->Source);
    Grant(*voucher, {TrackingSource::system, "grant", source, TargetCategory::voucher_source});
    // Set right after the grant, without waiting for the server, so that a further ClaimVoucher
    // for the same id is refused.
    voucher->State = Voucher::Status::Claimed;
    // From here until the answer, UpdateVouchers won't let an older list reset this voucher.
    unansweredClaims.push_back(id);
    callbacks.Metrics().TrackActivity("voucher_claim", source);
    Pb::Messages::C2S_VoucherClaim request;
    request.VoucherId = id;
    request.Time = Now();
    SendChange(std::move(before), std::move(request));
    metagame.PendingServer.VoucherClaimAction = std::move(callback);
}

Routine VoucherEngine::VoucherClaimResponse(const Engine::VoucherClaimResponse&) {
    // The id isn't read from the response, so answers are matched to claims by order. After claims
    // A and B, the first answer releases A and B stays protected. The check is needed because
    // pop_front on an empty container is undefined.
    if (!unansweredClaims.empty()) unansweredClaims.pop_front();
    TellWaiting(metagame.PendingServer.VoucherClaimAction, true);
    co_return;
}

// An unclaimed voucher can be dismissed as well; nothing is granted then, and ClaimVoucher refuses
// it afterwards. The player's own state doesn't change, so the request goes straight to the
// dispatcher without StateBefore.
void VoucherEngine::DismissVoucher(const std::string& id) {
    auto voucher = FindRecord(vouchers, &Voucher::Id, id);
    if (!voucher || voucher->State == Voucher::Status::Dismissed) return;
    voucher->State = Voucher::Status::Dismissed;
    Pb::Messages::C2S_VoucherDismiss request;
    request.VoucherId = id;
    dispatcher.Send(request);
}

bool VoucherEngine::IsVoucherViewed(const std::string& id) const {
    auto voucher = FindRecord(vouchers, &Voucher::Id, id);
    // An unknown id counts as not viewed, and a voucher created at the very moment of the last
    // look counts as viewed.
    return voucher && TimeOf(voucher->Created) <= player.InboxLastViewed();
}

// --- messages to all players ---

Routine VoucherEngine::UpdateGlobalInbox(const GlobalInboxUpdatedAction& action) {
    // The messages are built for the language in use at this moment. GetActiveInboxMessages picks
    // them up at its next rebuild.
    inboxMessages = BuildPushed<InboxMessageData>(action.InboxMessages, GetActiveLocale(callbacks.Language()));
    co_yield Nothing;
}

// Chosen once a minute, since screens ask in every frame.
const std::vector<std::shared_ptr<InboxMessageData>>& VoucherEngine::GetActiveInboxMessages() {
    int64_t now = clock.Time();
    // Within the minute the same list is returned, so a message that starts or ends in between
    // shows up or disappears at the next rebuild. Callers get a reference to this list, and its
    // contents change when it is rebuilt.
    if (now < nextUpdate) return activeInboxMessages;
    activeInboxMessages.clear();
    for (auto& message : inboxMessages)
        if (message->IsActive(now)) activeInboxMessages.push_back(message);
    nextUpdate = now + MinuteMs;
    return activeInboxMessages;
}

// --- last looked at ---

template<class Request>
void VoucherEngine::SendViewed(void (Player::*mark)(), int64_t (Player::*lastViewed)() const) {
    // The order matters: the state is saved before the mark changes it, and lastViewed is read
    // after the mark, so that the request carries the new time and not the previous one.
    auto before = player.StateBefore();
    (player.*mark)();
    Request request;
    request.Time = CreateTimestamp((player.*lastViewed)());
    SendChange(std::move(before), std::move(request));
}

void VoucherEngine::MarkInboxViewed() { SendViewed<Pb::Messages::C2S_InboxViewed>(&Player::MarkInboxViewed, &Player::InboxLastViewed); }
void VoucherEngine::MarkEventsViewed() { SendViewed<Pb::Messages::C2S_EventsViewed>(&Player::MarkEventsViewed, &Player::EventsLastViewed); }
void VoucherEngine::MarkFeedViewed() { SendViewed<Pb::Messages::C2S_FeedViewed>(&Player::MarkFeedViewed, &Player::FeedLastViewed); }
void VoucherEngine::MarkShopViewed() {
    SendViewed<Pb::Messages::C2S_ShopViewed>(&Player::MarkShopViewed, &Player::ShopLastViewed);
    // Looking at the shop also counts as seeing each offer active now. Those already marked are
    // skipped, so repeated visits don't mark them again.
    for (auto& offer : metagame.OfferEngine->GetActiveShopOffers())
        if (auto& id = offer->Id.StringValue(); !callbacks.IsOfferViewed(id)) callbacks.MarkOfferViewed(id);
}

}

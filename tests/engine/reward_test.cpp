/*
 * Checks how a bundle of rewards and a voucher are booked for a player, by running a TestGame and
 * comparing the lines it reports with an exact, ordered list. Everything and FullVoucher fill many
 * kinds of reward at once, so a changed order or a lost kind shows up in a single comparison.
 * Given both reads and empties the reports, which is why a test calls it once before the step it
 * measures. The voucher and inbox tests feed server messages in through game.Do and check what the
 * engine keeps between sending a claim and getting its answer.
 */
#include "engine/config/config.h"
#include "engine/config/product_data.h"
#include "engine/config/reward_data.h"
#include "engine/messages/actions.h"
#include "engine/messages/game_events.h"
#include "engine/player/records.h"
#include "engine/player/rune.h"
#include "engine/rules/chests/reward_engine.h"
#include "engine/rules/chests/voucher_engine.h"
#include "tests/support/replay.h"

#include <gmock/gmock.h>

using namespace Qor;
using namespace Qor::Engine;
using namespace Qor::Pb::Messages;
using Pb::Game::Voucher;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// What was booked, without balances and the details of heroes and runes.
std::vector<std::string> Given(TestGame& game) {
    std::vector<std::string> given;
    // Only lines that begin with a plus are gains. The plus and everything from the " = " on are
    // cut away: in "+2 gold = 102" the separator stands at 7, so six characters from index 1 leave
    // "2 gold".
    for (auto& line : game.Callbacks.Reports.Take())
        if (line[0] == '+') given.push_back(line.substr(1, line.find(" = ") - 1));
    return given;
}

RewardData Everything() {
    RewardData reward;
    reward.Gold = reward.Gems = reward.Honor = 2;
    reward.Energy = reward.GuildBossEnergy = reward.PvPEnergy = 2;
    reward.GuildPoints = reward.PvPPoints = reward.MazePoints = reward.LootTickets = reward.GrandChestKeys = 2;
    // Three counts meet two types here and two elements in the claim. The first two pair up as
    // royal fire and divine water; the third has no type left and is booked as 3
    // scrolls_skill_fire.
    reward.ScrollCounts = {1, 2, 3};
    reward.ScrollTypes = {ScrollType::Royal, ScrollType::Divine};
    // Two runes, but only one rarity, so the second has to do without an entry of its own.
    reward.RuneCounts = {1, 1};
    reward.RuneRarities = {RuneRarity::Rare};
    reward.RuneSets = {RuneSetStat::Attack, RuneSetStat::Unknown};          // a season may name none
    reward.RuneSymbols.Set(RuneSetStat::Defence, 4);
    // A count of zero must leave no line at all: the expected list has symbols for defence and
    // none for attack.
    reward.RuneSymbols.Set(RuneSetStat::Attack, 0);
    reward.RuneEssences.Set(RuneEssence::Blue, 5);
    reward.RuneShards = 6;
    reward.SoulShards = 7;
    reward.HonorSummons = reward.RareSummons = 1;
    // The number after the underscore is the count, so random3_2 is booked as 2
    // hero_pieces_random_3.
    reward.HeroPieceRewards = ParseHeroPieceRewards({"random3_2", "universal4_1"});
    reward.HeroIds = {HeroDataId("hero5")};
    return reward;
}

TEST(Rewards, AreGivenInTheirOrder) {
    TestGame game;
    auto reward = Everything();
    RewardEngine::Claim claim;
    claim.ScrollElements = {Elements::Fire, Elements::Water};
    claim.HeroSource = HeroSource::Bundle;
    int32_t bossEnergy = game.Player().GuildBossEnergy();
    Given(game);
    EXPECT_EQ(game.Metagame().RewardEngine->ClaimRewards(reward, claim), ClaimRewardResult::Success);
    // Runes, hero pieces and heroes are booked twice, under a detailed name and in a plain total,
    // hence the bare "1 runes", "2 hero_pieces" and "1 cards". Rune names are matched by their
    // start or end only.
    EXPECT_THAT(Given(game), ElementsAre("2 gold", "2 gems", "2 honor", "2 energy", "2 guild_points", "2 pvp_points", "2 maze_points",
                                         "2 loot_tickets", "2 grand_chest_keys", "1 scrolls_royal_fire", "2 scrolls_divine_water",
                                         "3 scrolls_skill_fire", StartsWith("1 runes_attack_"), "1 runes", EndsWith("_4"), "1 runes",
                                         "4 rune_symbols_defence", "5 rune_essences_blue", "6 rune_shards_rune", "7 rune_shards_soul",
                                         "1 free_summons", "1 free_rare_summons", "2 hero_pieces_random_3", "2 hero_pieces",
                                         "1 hero_pieces_universal_4", "1 hero_pieces", "1 cards_hero5", "1 cards"));
    // Guild boss energy has no line in the list above, so the balance itself is compared.
    EXPECT_EQ(game.Player().GuildBossEnergy(), bossEnergy + 2);
    // The rune whose set was Unknown must have been given one that the config has.
    for (auto& rune : game.Player().Runes()) EXPECT_TRUE(game.Config().runeSets.Contains(rune->RuneSetStat));

    reward.ChestId = ChestDataId("ShopSmall");
    std::shared_ptr<OpenRewardChestEvent> opened;
    claim.ChestEvent = &opened;
    game.Told();
    EXPECT_EQ(game.Metagame().RewardEngine->ClaimRewards(reward, claim), ClaimRewardResult::SuccessChest);
    EXPECT_EQ(opened->TabIndex, 2);
    // A chest id that isn't found doesn't spoil the claim: the result is plain Success. The
    // pointer still holds the previous event at this point, so the last check shows that the
    // engine clears it.
    reward.ChestId = ChestDataId("of tomorrow");
    EXPECT_EQ(game.Metagame().RewardEngine->ClaimRewards(reward, claim), ClaimRewardResult::Success);
    EXPECT_FALSE(opened);
}

TEST(Rewards, ExperienceRaisesThePlayer) {
    TestGame game;
    RewardData reward;
    reward.Experience = 100'000;
    int32_t level = game.Player().Level();
    game.Metagame().RewardEngine->ClaimRewards(reward, {});
    EXPECT_GT(game.Callbacks.LevelsGained, 0);
    // Compared with what the callbacks counted, so a level reported twice or not at all would
    // show.
    EXPECT_EQ(game.Player().Level(), level + game.Callbacks.LevelsGained);
}

TEST(Rewards, MaterialHeroesGoByElementAndRarity) {
    TestGame game;
    auto& rewards = *game.Metagame().RewardEngine;
    // Only the first row names std::tuple, and the braces after it take their type from it, so it
    // has to stay explicit. The last row shows that the element All still yields heroes.
    for (auto [rarity, element, exp, evolve] : {std::tuple(Rarity::Rare, Elements::Water, "hero8", "hero50"),
                                                {Rarity::Epic, Elements::Dark, "hero3", "hero58"},
                                                {Rarity::Legendary, Elements::Light, "hero16", "hero265"},
                                                {Rarity::Deity, Elements::Nature, "hero13", "hero264"},
                                                {Rarity::Rare, Elements::All, "hero5", "hero49"}}) {
        EXPECT_EQ(rewards.GetExpMaterialId(rarity, element).StringValue(), exp);
        EXPECT_EQ(rewards.GetEvolveMaterialId(rarity, element).StringValue(), evolve);
    }
}

// --- vouchers ---

std::shared_ptr<Voucher> FullVoucher() {
    auto voucher = std::make_shared<Voucher>();
    voucher->Id = "v1";
    voucher->Source = Voucher::VoucherSource::Donate;
    // One more than the 999 that the inbox test sets as the last view, which makes this voucher
    // unseen there.
    voucher->Created = CreateTimestamp(1000);
    voucher->Gems = voucher->EvolveCurrency = voucher->PremiumEvolveCurrency = voucher->Gold = voucher->Energy = voucher->ChaosEnergy = 2;
    voucher->PvpEnergy = voucher->LootTickets = voucher->RareSummons = voucher->HonorSummons = voucher->PvpPoints = 2;
    voucher->GuildPoints = voucher->MazePoints = voucher->RuneShards = voucher->SoulShards = 2;
    // Only the first one reads. Upper case is accepted, but a missing count, a count that isn't a
    // number and an unknown stone are passed over without spoiling the rest.
    voucher->RuneStones = {"SPIRITUAL_3", "alchemical", "alchemical_many", "moon_1"};
    // The position is the element and the number is the count: {0, 1} gives nothing for fire and
    // one scroll for water, and the {4} below gives four for fire.
    voucher->SkillScrolls = {0, 1};
    voucher->ComboScrolls = {4};
    voucher->Heroes = {"hero5", "nobody"};
    // Without a count, or without the number after "random", an entry is dropped; only the first
    // is booked.
    voucher->HeroPieces = {"random3_2", "random3", "random_2"};
    voucher->PortalKeys = {"GoldKey_2", "GoldKey"};
    // Two of the six are given, Rare_Good_Attack and Rare_Good_Attack_Health. A name that is too
    // short or has a part that can't be used drops that rune alone.
    voucher->Runes = {"Rare_Good_Attack", "Rare_Good", "Rare_Good_Attack_Health", "Rare_Shiny_Attack",
                      "Rare_InvalidQuality_Attack", "Rare_Good_Attack_Unknown"};
    voucher->Items = {"HealSmall", "nothing"};
    return voucher;
}

void Receive(TestGame& game) {
    VouchersUpdatedAction action;
    // A new voucher object each time, so a state set on an earlier one can't travel into a later
    // list.
    action.Vouchers = {FullVoucher()};
    game.Do(action);
}

TEST(Vouchers, AreClaimedOnceWithAllThatReads) {
    TestGame game;
    auto& vouchers = *game.Metagame().VoucherEngine;
    Receive(game);
    std::vector<bool> answers;
    auto answer = [&](bool success) { answers.push_back(success); };
    Given(game);
    // The rewards are booked at once, ahead of the server's answer; only the callback waits for
    // it.
    vouchers.ClaimVoucher("v1", answer);
    EXPECT_THAT(Given(game), // the two evolve currencies count as gems
                ElementsAre("2 gems", "2 gems", "2 gems", "2 gold", "2 energy", "2 loot_tickets", "2 free_rare_summons", "2 free_summons",
                            "2 pvp_points", "2 guild_points", "2 maze_points", "2 rune_shards_rune", "2 rune_shards_soul",
                            "3 rune_stones_spiritual", "1 scrolls_skill_water", "4 scrolls_combo_fire", "1 cards_hero5", "1 cards",
                            "2 hero_pieces_random_3", "2 hero_pieces", "2 portal_keys_goldkey", StartsWith("1 runes_attack_"), "1 runes",
                            StartsWith("1 runes_attack_health_"), "1 runes", "1 potions_healsmall"));
    EXPECT_THAT(answers, IsEmpty()); // until the server knows
    game.Do(Engine::VoucherClaimResponse());
    // A voucher already claimed and an id nobody sent are both turned down on the spot and without
    // a request, so the count below stays at one.
    vouchers.ClaimVoucher("v1", answer);
    vouchers.ClaimVoucher("v2", answer);
    EXPECT_THAT(answers, ElementsAre(true, false, false));
    EXPECT_EQ(game.Requests.All.size(), 1u);
    ExpectRepeatable(game, [](TestGame& server) {
        Receive(server);
        server.Metagame().VoucherEngine->ClaimVoucher("v1", [](bool) {});
    });
    vouchers.DismissVoucher("v1");
    vouchers.DismissVoucher("v1");
    EXPECT_EQ(game.Requests.Of<C2S_VoucherDismiss>().size(), 1u);
}

// A list that comes in while a claim or a dismissal is unanswered must not reopen the voucher, or
// it could be paid twice. A list that comes in after the answer is taken as it stands.
TEST(Vouchers, AListFromBeforeTheClaimBringsNothingBack) {
    TestGame game;
    auto& vouchers = *game.Metagame().VoucherEngine;
    Receive(game);
    vouchers.ClaimVoucher("v1", [](bool) {});
    Receive(game);                                                          // on its way while the claim was
    game.Do(Engine::VoucherClaimResponse());
    int32_t gems = game.Player().Gems();
    std::optional<bool> answer;
    vouchers.ClaimVoucher("v1", [&](bool success) { answer = success; });
    EXPECT_EQ(answer, false);
    EXPECT_EQ(game.Player().Gems(), gems);
    Receive(game);
    EXPECT_EQ(vouchers.Vouchers().at(0)->State, Voucher::Status::Unclaimed) << "the server gives it once more";
    vouchers.DismissVoucher("v1");
    // No answer to the dismissal has come in between, so the engine's own mark outlasts a list
    // that still calls the voucher unclaimed.
    Receive(game);
    EXPECT_EQ(vouchers.Vouchers().at(0)->State, Voucher::Status::Dismissed);
}

TEST(Inbox, ShowsWhatIsCurrentAndRemembersWhatWasSeen) {
    TestGame game;
    auto& inbox = *game.Metagame().VoucherEngine;
    Receive(game);
    game.Player().MutableState().InboxLastViewed = CreateTimestamp(999);
    EXPECT_FALSE(inbox.IsVoucherViewed("v1"));
    inbox.MarkInboxViewed();
    EXPECT_TRUE(inbox.IsVoucherViewed("v1"));
    for (auto mark : {&VoucherEngine::MarkInboxViewed, &VoucherEngine::MarkFeedViewed, &VoucherEngine::MarkEventsViewed,
                      &VoucherEngine::MarkShopViewed}) {
        (inbox.*mark)();
        ExpectRepeatable(game, [&](TestGame& server) { ((*server.Metagame().VoucherEngine).*mark)(); });
    }
    EXPECT_EQ(game.Requests.Last<C2S_ShopViewed>().Time->MillisecondsSinceEpoch, game.Clock.Now);

    GlobalInboxUpdatedAction update;
    for (auto* end : {"2026-01-01 13:00:00", "2026-01-03 00:00:00"}) {
        auto& message = *update.InboxMessages.emplace_back(std::make_shared<Pb::Game::InboxMessage>());
        message.Active = true;
        message.StartTime = "2025-12-31 00:00:00";
        message.EndTime = end;
    }
    // Makes the engine choose while there is nothing to show. The messages that arrive next stay
    // hidden until this choice is a minute old.
    inbox.GetActiveInboxMessages();
    game.Do(update);
    EXPECT_EQ(inbox.GetActiveInboxMessages().size(), 0u);                   // chosen anew after a minute
    game.Clock.Pass(60);
    EXPECT_EQ(inbox.GetActiveInboxMessages().size(), 2u);
    // The message ending at 13:00 has run out by now, the other has not. For both counts to hold,
    // the clock must have stood between 11:59 and 12:59 on 2026-01-01 before the two steps.
    game.Clock.Pass(3600);
    EXPECT_EQ(inbox.GetActiveInboxMessages().size(), 1u);
}

}

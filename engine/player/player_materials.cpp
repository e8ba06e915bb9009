/*
 * Adds and takes away heroes, hero pieces, scrolls and rune materials, and reports the changes to
 * the metrics with the new balance. Each kind has a small lookup that turns a type or key into its
 * record or list in the state, and the giving, consuming and counting methods share it. Pieces and
 * rune materials are paid through a common check that changes nothing when the balance is too low.
 * Pieces can also be paid with universal ones of the same star count, so their available count is
 * higher than the raw one.
 */
#include "core/log.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/config/reward_data.h"
#include "engine/player/hero.h"
#include "engine/player/hero_collection.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/player/rune.h"

// Heroes, hero pieces, scrolls and what runes are made of.
namespace Qor::Engine {

// --- heroes ---

bool Player::CollectHero(Hero& hero, HeroSource source, const Econ& econ) {
    auto& kind = hero.HeroData();
    // A sacrifice hero goes straight to its highest level, before the metrics below read the
    // level.
    if (kind.IsSacrifice) hero.Level = hero.GetMaxLevel();
    if (!hero.CanBeCollected) {
        EngineLog.Error("Tried to collect hero which can't be collected {0}", hero.Id);
        return false;
    }
    // The collection does the adding and may refuse; nothing is reported to the metrics then.
    if (!heroCollection->CollectHero(hero.Id, source)) {
        EngineLog.Error("Tried to collect hero, but collecting failed");
        return false;
    }
    // The same gain is reported twice, against different balances: here the heroes of this kind,
    // below all heroes collected. Both are read after the hero was added, so it is included.
    Metrics().TrackEconSource(Currency::Cards(kind.Id, hero.Id, hero.Level, kind.Stars), 1, heroCollection->GetCollectedHeroCount(kind.Id),
                              econ);
    Metrics().TrackEconSource(Currency::CardsGeneric(hero.Id, hero.Level, kind.Stars), 1, heroCollection->CollectedHeroCount(), econ);
    Metrics().TrackProgressionCard(econ.Source, econ.Action, kind.Id, {0, hero.Experience, 0, hero.Level}, hero.Id, 0, kind.Stars);
    return true;
}

// The number is raised before it is returned, so each call gives a new one, and GetRunningHeroId
// tells the last one given.
int32_t Player::IncrementAndGetRunningHeroId() { return ++state.HeroCollection->RunningId; }
int32_t Player::GetRunningHeroId() const { return state.HeroCollection->RunningId; }
// Reads a list of its own rather than the collection, so a hero that has since left the collection
// still counts as owned.
bool Player::CodexIsHeroOwned(const HeroDataId& hero) const { return ContainsId(state.HeroesOwnedAtAnyPoint, hero); }
void Player::MarkCodexHeroOwned(const HeroDataId& hero) { AddIdOnce(state.HeroesOwnedAtAnyPoint, hero); }

// --- hero pieces ---

// Which record of the player's pieces is meant: those of a hero, or any of a star count, perhaps of one element.
struct PieceKey {
    // Either the id of a hero or one of the fixed words "random" and "universal", which share this
    // field in the saved records.
    std::string HeroId;
    std::optional<int32_t> Stars; // absent: not looked at
    // When absent, the element of a record is not compared, as with the stars.
    std::optional<std::string> Element;

    static PieceKey Hero(const HeroDataId& hero) { return {hero.StringValue(), {}, {}}; }
    static PieceKey Random(int32_t stars) { return {"random", stars, ""}; }
    static PieceKey Random(int32_t stars, Elements element) { return {"random", stars, NameOf(element)}; }
    static PieceKey Universal(int32_t stars) { return {"universal", stars, {}}; }

    // The hero id must match exactly; stars and element count only when the key names them. A key
    // for universal pieces of 4 stars thus fits a universal record with 4 stars whatever its
    // element says.
    bool Fits(const Pb::Game::HeroPieceState& piece) const {
        return piece.HeroId.Get() == HeroId && (!Stars || piece.Stars == *Stars) && (!Element || piece.Element.Get() == *Element);
    }
};

// The first record that fits is taken. The pointer stays good when the list grows, because each
// record is an object of its own and the list holds only pointers to it.
static Pb::Game::HeroPieceState* Find(const Pb::Game::PlayerState& state, const PieceKey& key) {
    for (auto& piece : state.HeroPieces)
        if (key.Fits(*piece)) return piece.get();
    return nullptr;
}

static int32_t Count(const Pb::Game::PlayerState& state, const PieceKey& key) {
    auto* piece = Find(state, key);
    return piece ? piece->Count : 0;
}

// A new record is filled from the key so that the same key fits it next time; otherwise each gift
// would add another record. Stars that the key leaves out are stored as 0, which Fits then
// ignores.
static Pb::Game::HeroPieceState& FindOrAdd(Pb::Game::PlayerState& state, const PieceKey& key) {
    if (auto* piece = Find(state, key)) return *piece;
    auto& piece = *state.HeroPieces.emplace_back(std::make_shared<Pb::Game::HeroPieceState>());
    piece.HeroId = key.HeroId;
    piece.Stars = key.Stars.value_or(0);
    if (key.Element) piece.Element = *key.Element;
    return piece;
}

void Player::GivePieces(const PieceKey& key, const Currency& currency, int32_t amount, const Econ& econ) {
    auto& piece = FindOrAdd(state, key);
    Give(piece.Count, amount, currency, econ);
    // Besides their own currency, pieces of all kinds are reported under one generic currency,
    // whose balance is the sum of all records after the gift.
    if (amount > 0) Metrics().TrackEconSource(Currency::HeroPiecesGeneric(), amount, HeroTotalPieceCount(), econ);
}

// Own pieces go first, universal ones of the star count stand in for what is missing.
bool Player::TryConsumePieces(const PieceKey& key, int32_t stars, const Currency& currency, int32_t amount, const Econ& econ) {
    auto* own = Find(state, key);
    auto* universal = Find(state, PieceKey::Universal(stars));
    int32_t ownCount = own ? own->Count : 0;
    // Both stocks are checked together before either is touched, so a refusal leaves them as they
    // were. With 7 own and 2 universal, a price of 10 fails.
    if (ownCount + (universal ? universal->Count : 0) < amount) return false;

    // With 7 own, 5 universal and a price of 10, 7 own and 3 universal are used, which leaves 0
    // and 2.
    int32_t ownUsed = std::min(ownCount, amount), universalUsed = amount - ownUsed;
    if (own) own->Count -= ownUsed;
    // The pointer cannot be null here: if own pieces fall short and the check above passed, there
    // must be universal ones.
    if (universalUsed > 0) universal->Count -= universalUsed;

    // Reported after both stocks are reduced, so each balance is final. The two parts go out under
    // their own currencies, and the whole amount once more as generic pieces.
    if (ownUsed > 0) Metrics().TrackEconSink(currency, ownUsed, own->Count, econ);
    if (universalUsed > 0) Metrics().TrackEconSink(Currency::HeroPiecesUniversal(stars), universalUsed, universal->Count, econ);
    if (amount > 0) Metrics().TrackEconSink(Currency::HeroPiecesGeneric(), amount, HeroTotalPieceCount(), econ);
    return true;
}

void Player::GiveHeroPiece(const HeroPieceRewardData& piece, const Econ& econ) {
    // The type decides which fields of the reward count: the hero id for pieces of a hero, the
    // stars for random and universal ones, and stars with element for the last kind.
    switch (piece.Type) {
    case HeroPieceType::Hero:
        return GiveHeroPiece(piece.HeroDataId, piece.Count, econ);
    case HeroPieceType::Random:
        return GiveRandomHeroPiece(piece.Stars, piece.Count, econ);
    case HeroPieceType::Universal:
        return GiveUniversalHeroPiece(piece.Stars, piece.Count, econ);
    case HeroPieceType::RandomElement:
        return GiveRandomHeroPiece(piece.Stars, piece.Element, piece.Count, econ);
    }
}
void Player::GiveHeroPiece(const HeroDataId& hero, int32_t amount, const Econ& econ) {
    GivePieces(PieceKey::Hero(hero), Currency::HeroPieces(hero), amount, econ);
}
void Player::GiveRandomHeroPiece(int32_t stars, int32_t amount, const Econ& econ) {
    GivePieces(PieceKey::Random(stars), Currency::HeroPiecesRandom(stars), amount, econ);
}
void Player::GiveRandomHeroPiece(int32_t stars, Elements element, int32_t amount, const Econ& econ) {
    GivePieces(PieceKey::Random(stars, element), Currency::HeroPiecesRandom(stars, element), amount, econ);
}
void Player::GiveUniversalHeroPiece(int32_t stars, int32_t amount, const Econ& econ) {
    GivePieces(PieceKey::Universal(stars), Currency::HeroPiecesUniversal(stars), amount, econ);
}

// Raw counts leave out universal pieces; the counts without "Raw" add them and show what
// TryConsumePieces could spend.
int32_t Player::HeroPieceRawCount(const HeroDataId& hero) const { return Count(state, PieceKey::Hero(hero)); }
int32_t Player::HeroPieceCount(const HeroDataId& hero) const {
    // Universal pieces are counted anew for each hero of the star count, so such counts must not
    // be added up. With 7 and 4 own pieces and 5 universal, two heroes show 12 and 9, though there
    // are only 16 pieces.
    return HeroPieceRawCount(hero) + HeroUniversalPieceCount(conf.heroes.At(hero).Stars);
}
int32_t Player::HeroRandomPieceRawCount(int32_t stars) const { return Count(state, PieceKey::Random(stars)); }
int32_t Player::HeroRandomPieceRawCount(int32_t stars, Elements element) const { return Count(state, PieceKey::Random(stars, element)); }
int32_t Player::HeroRandomPieceCount(int32_t stars) const { return HeroRandomPieceRawCount(stars) + HeroUniversalPieceCount(stars); }
int32_t Player::HeroRandomPieceCount(int32_t stars, Elements element) const {
    return HeroRandomPieceRawCount(stars, element) + HeroUniversalPieceCount(stars);
}
int32_t Player::HeroUniversalPieceCount(int32_t stars) const { return Count(state, PieceKey::Universal(stars)); }
int32_t Player::HeroTotalPieceCount() const {
    int32_t total = 0;
    // Goes over the records themselves, so universal pieces enter the sum once.
    for (auto& piece : state.HeroPieces) total += piece->Count;
    return total;
}

bool Player::TryConsumeHeroPiece(const HeroDataId& hero, int32_t amount, const Econ& econ) {
    // The configured star count of the hero decides which universal pieces may fill the gap.
    return TryConsumePieces(PieceKey::Hero(hero), conf.heroes.At(hero).Stars, Currency::HeroPieces(hero), amount, econ);
}
bool Player::TryConsumeRandomHeroPiece(int32_t stars, int32_t amount, const Econ& econ) {
    return TryConsumePieces(PieceKey::Random(stars), stars, Currency::HeroPiecesRandom(stars), amount, econ);
}
bool Player::TryConsumeRandomHeroPiece(int32_t stars, Elements element, int32_t amount, const Econ& econ) {
    return TryConsumePieces(PieceKey::Random(stars, element), stars, Currency::HeroPiecesRandom(stars), amount, econ);
}

// --- scrolls: a list of five counts for each type, one for each element ---

static std::vector<int32_t> Pb::Game::PlayerState::*ScrollList(ScrollType type) {
    switch (type) {
    case ScrollType::Skill:
        return &Pb::Game::PlayerState::SkillScrolls;
    case ScrollType::Royal:
        return &Pb::Game::PlayerState::RoyalScrolls;
    case ScrollType::Divine:
        return &Pb::Game::PlayerState::DivineScrolls;
    case ScrollType::Combo:
        return &Pb::Game::PlayerState::ComboScrolls;
    }
    return nullptr;
}

// A shorter list keeps the counts that it has.
static void AddScrolls(Pb::Game::PlayerState& state, ScrollType type, Elements element, int32_t amount) {
    auto list = ScrollList(type);
    if (!list) return;
    auto& counts = state.*list;
    // Lengthening fills up with zeros. It has to come before the access below, since at() throws
    // on a list that is still too short.
    if (counts.size() < MainElements.size()) counts.resize(MainElements.size());
    counts.at(Player::GetScrollElementIndex(element)) += amount;
}

int32_t Player::GetScrollElementIndex(Elements element) {
    auto found = std::ranges::find(MainElements, element);
    // An element outside MainElements is treated as the first one, so the index always fits a list
    // of full length.
    return found == MainElements.end() ? 0 : int32_t(found - MainElements.begin());
}

Elements Player::GetScrollElementFromIndex(int32_t index) {
    // Index 0 and anything outside the list give Fire; the other indexes are looked up in
    // MainElements.
    return index > 0 && index < int32_t(MainElements.size()) ? MainElements[index] : Elements::Fire;
}

void Player::GiveScroll(ScrollType type, Elements element, int32_t amount, const Econ& econ) {
    AddScrolls(state, type, element, amount);
    if (amount > 0) Metrics().TrackEconSource(Currency::Scrolls(type, element), amount, GetScrollCount(type, element), econ);
}

void Player::ConsumeScroll(ScrollType type, Elements element, int32_t amount, const Econ& econ) {
    // Giving and consuming share one path, here with the sign turned round. The amount must be
    // covered by GetScrollCount beforehand: unlike the TryConsume methods, this one does not
    // compare them and reports no failure.
    AddScrolls(state, type, element, -amount);
    if (amount > 0) Metrics().TrackEconSink(Currency::Scrolls(type, element), amount, GetScrollCount(type, element), econ);
}

int32_t Player::GetScrollCount(ScrollType type, Elements element) const { return GetScrollCount(type, GetScrollElementIndex(element)); }

int32_t Player::GetScrollCount(ScrollType type, int32_t elementIndex) const {
    auto list = ScrollList(type);
    if (!list) {
        EngineLog.Error("Couldn't find scroll type {0} to get owned count. WTF?", type);
        return 0;
    }
    auto& counts = state.*list;
    // A list may still be short, because only AddScrolls lengthens it; an element beyond its end
    // has no scrolls yet.
    return elementIndex < int32_t(counts.size()) ? counts.at(elementIndex) : 0;
}

// --- shards, symbols, essences, stones ---

static auto Find(const Pb::Game::PlayerState& state, RuneShardType type) {
    return FindRecord(state.RuneShards, &Pb::Game::RuneShardState::Type, type);
}
static auto Find(const Pb::Game::PlayerState& state, RuneSetStat symbol) {
    return FindRecord(state.RuneSymbols, &Pb::Game::RuneSymbolState::SymbolStat, symbol);
}
static auto Find(const Pb::Game::PlayerState& state, RuneEssence essence) {
    return FindRecord(state.RuneEssences, &Pb::Game::RuneEssenceState::Essence, essence);
}
static auto Find(const Pb::Game::PlayerState& state, RuneStone stone) {
    return FindRecord(state.RuneStones, &Pb::Game::RuneStoneState::Stone, stone);
}

int32_t Player::GetRuneShardCount(RuneShardType type) const { return ValueOf(Find(state, type), &Pb::Game::RuneShardState::Count); }
int32_t Player::RuneSymbolCount(RuneSetStat symbol) const { return ValueOf(Find(state, symbol), &Pb::Game::RuneSymbolState::Count); }
int32_t Player::RuneEssenceCount(RuneEssence essence) const { return ValueOf(Find(state, essence), &Pb::Game::RuneEssenceState::Count); }
int32_t Player::RuneStoneCount(RuneStone stone) const { return ValueOf(Find(state, stone), &Pb::Game::RuneStoneState::Count); }

void Player::GiveRuneShards(RuneShardType type, int32_t amount, const Econ& econ) {
    // Leaving early keeps a gift of 0 from making a record for a type that was never held.
    if (amount == 0) return;
    Give(FindOrAddRecord(state.RuneShards, &Pb::Game::RuneShardState::Type, type).Count, amount, Currency::RuneShards(type), econ);
}
// The record is made when the symbol is new, and its count is handed to Give together with the
// currency to report.
void Player::GiveRuneSymbols(RuneSetStat symbol, int32_t amount, const Econ& econ) {
    Give(FindOrAddRecord(state.RuneSymbols, &Pb::Game::RuneSymbolState::SymbolStat, symbol).Count, amount, Currency::RuneSymbols(symbol),
         econ);
}
void Player::GiveRuneEssence(RuneEssence essence, int32_t amount, const Econ& econ) {
    Give(FindOrAddRecord(state.RuneEssences, &Pb::Game::RuneEssenceState::Essence, essence).Count, amount, Currency::RuneEssences(essence),
         econ);
}
void Player::GiveRuneStone(RuneStone stone, int32_t amount, const Econ& econ) {
    Give(FindOrAddRecord(state.RuneStones, &Pb::Game::RuneStoneState::Stone, stone).Count, amount, Currency::RuneStones(stone), econ);
}

// Of a kind never held nothing can be taken, but 0 can be paid.
template<class R>
bool Player::TryConsumeMaterial(const std::shared_ptr<R>& material, int32_t amount, const Currency& currency,
                                const std::vector<std::string>& families, const Econ& econ) {
    // The check comes before any change, so a refusal costs nothing: with 5 held, a price of 6
    // returns false and leaves 5.
    if (ValueOf(material, &R::Count) < amount) return false;
    if (!material) return true;
    material->Count -= amount;
    // Reported after the subtraction, so the metrics get what is left: 5 held and 3 paid reports 3
    // and 2.
    Metrics().TrackEconSink(currency, amount, material->Count, econ);
    // Spending counts towards achievements by the amount paid, once for each family that the
    // caller names.
    for (auto& family : families) ProgressAchievements(family, amount, econ.Source, econ.Action);
    return true;
}

bool Player::TryConsumeShards(RuneShardType type, int32_t amount, const Econ& econ) {
    // No type or no price counts as paid. This must stand before the price below is built, which
    // would be handed the None type otherwise.
    if (type == RuneShardType::None || amount <= 0) return true;
    [[maybe_unused]] RuneShards price(type, amount); // throws for a type that there is not
    return TryConsumeMaterial(Find(state, type), amount, Currency::RuneShards(type), {Format("{0}Shards", type)}, econ);
}
bool Player::TryConsumeRuneSymbols(RuneSetStat symbol, int32_t amount, const Econ& econ) {
    // Two families advance together, one for symbols of any kind and one for this symbol alone.
    // Essences do the same.
    return TryConsumeMaterial(Find(state, symbol), amount, Currency::RuneSymbols(symbol), {"RuneSymbols", Format("{0}Symbols", symbol)},
                              econ);
}
bool Player::TryConsumeRuneEssence(RuneEssence essence, int32_t amount, const Econ& econ) {
    return TryConsumeMaterial(Find(state, essence), amount, Currency::RuneEssences(essence), {"RuneEssence", Format("{0}Essence", essence)},
                              econ);
}
bool Player::TryConsumeRuneStone(RuneStone stone, int32_t amount, const Econ& econ) {
    // The list of families is empty, so spending stones moves no achievement.
    return TryConsumeMaterial(Find(state, stone), amount, Currency::RuneStones(stone), {}, econ);
}

}

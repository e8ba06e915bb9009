/*
 * Packs a rune state into a five-byte header and two bytes for each secondary bonus, and unpacks
 * it again. Both directions use the same BitField constants, so a changed shift or width alters
 * the stored format for both. Encoding first checks the numbers, then fills in missing enumeration
 * values, then writes; decoding reads in the same order and checks no ranges.
 */
#include "engine/player/rune_codec.h"

#include "core/bytes.h"
#include "core/log.h"
#include "protocol/game.h"

#include <stdexcept>

namespace Qor::Engine {

using Pb::Game::RuneEnum, Pb::Game::RuneSetEnum, Pb::Game::RuneState;

namespace {

struct BitField {
    int Shift, Width;
    // Nothing is masked here: a value too wide would spill into the field above, and a negative
    // one would set all higher bits. The range checks in RuneEncode have to come first.
    template<class T>
    uint64_t Put(T value) const { return uint64_t(value) << Shift; }
    template<class T>
    void Take(T& value, uint64_t word) const { value = T(word >> Shift & ((1u << Width) - 1)); }
};

// a word of 40 bits, of which the lowest seven are not in use
constexpr BitField Level{36, 4}, RarityBits{33, 3}, Slot{30, 3}, Quality{27, 3}, SetId{23, 4}, RunningId{15, 8}, Modifications{11, 4},
    MainBonusStat{7, 4};
// Has to cover the highest header field, which ends at bit 39.
constexpr size_t HeaderBytes = 5;

// a word of 16 bits for each secondary bonus
constexpr BitField BonusStat{12, 4}, HiddenRank{9, 3}, BonusValue{0, 9};

void CheckRange(const char* failure, int32_t value, int32_t highest) {
    if (value < 0 || value > highest) throw std::runtime_error(Format("{0}{1}", failure, value));
}

template<class E>
void SetDefault(E& field, E value, const char* name, const RuneState& rune) {
    // The enumeration's zero value counts as missing.
    if (field != E()) return;
    field = value;
    EngineLog.Warning("Attempting to encode rune with invalid {0}. Defaulting to {1}... RuneState: {2}", name, value, rune.Id);
}

}

std::shared_ptr<Pb::Game::RuneCompressedState> RuneEncode(RuneState& rune) {
    CheckRange("Invalid rune level ", rune.Level, 10);
    // Wider than the slots 0 to 4 of a rune: a 5 is stored, and the Rune constructor cuts it to 4.
    CheckRange("Invalid rune slot ", rune.Slot, 5);
    CheckRange("Invalid rune RunningId ", rune.RunningId, 255);
    CheckRange("Invalid rune modifications ", rune.Modifications, 10);
    SetDefault(rune.Rarity, RuneEnum::RuneRarity::Common, "Rarity", rune);
    SetDefault(rune.Quality, RuneEnum::RuneQuality::Normal, "Quality", rune);
    SetDefault(rune.SetId, RuneSetEnum::RuneSetStat::Health, "RuneSetStat", rune);
    SetDefault(rune.MainBonusStat, RuneEnum::RuneStat::Health, "MainBonusStat", rune);

    std::string bytes;
    AppendBigEndian(bytes, Level.Put(rune.Level) | RarityBits.Put(rune.Rarity) | Slot.Put(rune.Slot) | Quality.Put(rune.Quality) |
                               SetId.Put(rune.SetId) | RunningId.Put(rune.RunningId) | Modifications.Put(rune.Modifications) |
                               MainBonusStat.Put(rune.MainBonusStat));
    // The word was appended as eight bytes, highest first. The first three are zero, as no field
    // reaches beyond bit 39, and are dropped. With level 10, rarity 1 and slot 4 the first byte
    // left is 0xA3, whose last bit is the top bit of the slot.
    bytes.erase(0, sizeof(uint64_t) - HeaderBytes);
    for (auto& bonus : rune.SecondaryBonuses) {
        CheckRange("Invalid hidden rank ", bonus->HiddenRank, 5);
        // 511 is the most that nine bits hold.
        if (bonus->Value < 0 || bonus->Value > 511)
            throw std::runtime_error(
                Format("Invalid secondary bonus value {0}. Type: {1}, HiddenRank: {2}. Rarity: {3}, Quality: {4}, Level: {5}", bonus->Value,
                       bonus->BonusStat, bonus->HiddenRank, rune.Rarity, rune.Quality, rune.Level));
        // Stat 3, rank 2 and value 100 give 0x3000 + 0x400 + 0x64 = 0x3464. The cast makes it two
        // bytes instead of eight.
        AppendBigEndian(bytes,
                        uint16_t(BonusStat.Put(bonus->BonusStat) | HiddenRank.Put(bonus->HiddenRank) | BonusValue.Put(bonus->Value)));
    }

    auto compressed = std::make_shared<Pb::Game::RuneCompressedState>();
    compressed->Id = rune.Id;
    compressed->Data = std::move(bytes);
    return compressed;
}

RuneState RuneDecode(const Pb::Game::RuneCompressedState& compressed) {
    ByteReader data(compressed.Data.Get());
    uint64_t header = 0;
    // Without the cast a byte from 0x80 up could be negative as a char and overwrite the bits
    // already read.
    for (char byte : data.Take(HeaderBytes)) header = header << 8 | uint8_t(byte);

    RuneState rune;
    rune.Id = compressed.Id;
    Level.Take(rune.Level, header);
    RarityBits.Take(rune.Rarity, header);
    Slot.Take(rune.Slot, header);
    Quality.Take(rune.Quality, header);
    SetId.Take(rune.SetId, header);
    RunningId.Take(rune.RunningId, header);
    Modifications.Take(rune.Modifications, header);
    MainBonusStat.Take(rune.MainBonusStat, header);
    // The number of bonuses is not stored but follows from the length: 13 bytes hold the header
    // and four bonuses.
    while (data.Left() > 0) {
        auto word = data.BigEndian<uint16_t>();
        auto& bonus = *rune.SecondaryBonuses.emplace_back(std::make_shared<RuneState::SecondaryBonus>());
        BonusStat.Take(bonus.BonusStat, word);
        HiddenRank.Take(bonus.HiddenRank, word);
        BonusValue.Take(bonus.Value, word);
    }
    return rune;
}

}

/*
 * Pins down the protobuf codec byte by byte: what Write produces for given records, what Read
 * makes of regular, unknown and damaged input, and with which words it refuses. Expected bytes are
 * given in hexadecimal and go through FromHex before they are compared. The order of the fields
 * and the zeros that are written belong to the expectation, so another correct protobuf encoding
 * would still fail here. The last tests cover the message identifiers and the functions that
 * compare records.
 */
#include "core/bytes.h"
#include "protocol/compare.h"
#include "protocol/messages.h"
#include "tests/protocol/random_record.h"

#include <gmock/gmock.h>
#include <openssl/sha.h>

#include <set>

using namespace Qor::Pb;
using namespace Qor::Pb::Game;
using namespace Qor::Pb::Messages;
using Qor::ToHexadecimal;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Spaces may stand in front of a pair of digits, but not within a pair or at the end.
std::string FromHex(std::string_view hex) {
    std::string bytes;
    for (size_t i = 0; i < hex.size(); i += 2) {
        while (hex[i] == ' ') i++;
        bytes += char(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    }
    return bytes;
}

std::string BigEndian(uint32_t value) {
    std::string bytes;
    Qor::AppendBigEndian(bytes, value);
    return bytes;
}

template<class R>
void ExpectBytes(std::string_view hex, const R& record) {
    // Compared as hexadecimal text, so that a failure can be read.
    EXPECT_EQ(ToHexadecimal(Write(record)), ToHexadecimal(FromHex(hex))) << R::RecordTable().FullName;
}

TEST(Codec, WritesTheBytesThatTheServerExpects) {
    // A key is the field number times 8 plus the wire type. 0x18 is thus field 3, here written
    // ahead of field 2, whose key is 0x10. Field 2 is written although it is 0.
    ExpectBytes("18021000", RuneShardState{.Type = RuneShardState::RuneShardType::Soul});
    RuneState rune{.Id = "rid7", .Level = 1, .Rarity = RuneEnum::RuneRarity::Rare, .Slot = 2, .Quality = RuneEnum::RuneQuality::Normal};
    rune.RunningId = 1;
    rune.MainBonusStat = RuneEnum::RuneStat::Attack;
    rune.SetId = RuneSetEnum::RuneSetStat::Health;
    ExpectBytes("0a0472696437 1001 1803 2002 2802 3801 4000 5002 6001", rune);
    ChestState chest{.ChestId = 3, .RuneQualityChances = {10, 300}, .RuneSetStats = {RuneSetEnum::RuneSetStat::Attack}};
    ExpectBytes("0803 1800 3800 42030aac02 4802", chest);                   // a list in one block, and one with a key for each element
    // An empty list in the packed form still gets its key and a length of 0, while one with a key
    // for each element leaves no trace.
    ExpectBytes("0800 1800 3800 4200", ChestState());
    // A negative number is widened to 64 bits first and so takes ten bytes.
    ExpectBytes("28ffffffffffffffffff01", AwakenState{.PreviousSlot = -1});
    // A text that is set but empty is written with length 0. One that was never set is left out,
    // like the DataId of the chests above.
    ExpectBytes("0a0161 1a00 120169", C2S_ItemUsed{.StateAfter = "a", .StateBefore = "", .ItemId = "i"});
    ExpectBytes("2000 2800 3802 5000", C2S_DungeonFinished{.CaptureIndices = {2}});
    ExpectBytes("3001 3000 3802 4000", C2S_GuildCreate{.Icons = {1, 0}, .GuildType = GuildType::request_only});
    ExpectBytes("0a0161 0a00", PartyState{.Heroes = {"a", ""}});
    ExpectBytes("1a020800", C2S_MazeDungeonEnd{.Time = std::make_shared<Timestamp>()});
    ExpectBytes("2dcdcc8c3f", Purchase::TarvoTrackingData{.DisplayedPriceFloat = 1.1f});
}

TEST(Codec, WritesEveryNumberOfAnEmptyPlayer) {
    auto expected =
        "0a001200180020002800300038004000500058004800600068009202009a0200a20200aa02008a0100900100e80300f00300f80300f00500f80500980500fa0f00"
        "8210008a10009210009a1000d00d00d20200da0200e81200f01200f81200801300881300901300981300a01300a81300980a00f00900c00200e80200c00c00e00c"
        "00f00c00800d00900d00980d00aa0d00c00d00c80d00f20600ca0700d207009208009a0800a20b00800a00900a00a00a00d20a00da0a00d00400e00400f0040080"
        "1900981c00a01f00b01f00";
    // Reading no bytes at all is valid and gives a record with its defaults.
    ExpectBytes(expected, Read<PlayerState>(""));
}

TEST(Codec, PutsLengthsOfAnySizeInFront) {
    // The sizes sit on both sides of the points where a length needs another byte. A text of 125
    // makes a record of 127, with one byte each for key and length, and 127 still fits into one
    // byte; a text of 126 makes 128, which takes two.
    for (auto [textSize, length] : {std::pair(125, "7f"), {126, "8001"}, {16380, "ff7f"}, {16381, "808001"}, {2999995, "c08db701"}}) {
        auto donation = std::make_shared<MazeReviveDonation>(MazeReviveDonation{.DonatorId = std::string(size_t(textSize), 'x')});
        // Write must append to what the string already holds and leave it as it is.
        std::string bytes = "before";
        Write(C2S_MazeReviveDonate{.RequesterId = "r", .Donation = donation}, bytes);
        // A plain comparison in EXPECT_TRUE, because EXPECT_EQ would print up to three million
        // characters on a failure.
        EXPECT_TRUE(bytes == "before" + FromHex("220172 2a") + FromHex(length) + Write(*donation)) << textSize;
    }
}

TEST(Codec, RefusesToWriteAMissingElement) {
    // A list has no way to express a gap. A single record that is null is simply left out, like
    // the TimerStart of an empty chest.
    EXPECT_THROW(Write(MazeShopState{.Items = {std::make_shared<MazeShopItemState>(), nullptr}}), std::invalid_argument);
}

// The chest comes twice. What the second one does not carry starts anew if it is a text or an enumeration, and stays if it is a number;
// lists grow.
TEST(Codec, ReadsIntoWhatIsThere) {
    // The first chest has an identifier of 3, the text "d", a state of 1, a time of 5 and the list
    // entry 10. The second carries an empty time and the entries 20 and 300, so the 5 survives
    // within the time, the list becomes 10, 20, 300, and the text ends up set but empty.
    auto chest = Read<C2S_PvPBattleResult>(FromHex("3a10 0803 120164 1801 22020805 42010a 4802"
                                                   "3a09 2200 420314ac02 480c"))
                     .Chest;
    EXPECT_EQ(chest->ChestId, 3);
    EXPECT_TRUE(chest->DataId.IsSet());
    EXPECT_EQ(chest->DataId, "");
    EXPECT_EQ(chest->State, ChestState::Status::Locked);
    EXPECT_EQ(chest->TimerStart->MillisecondsSinceEpoch, 5);
    EXPECT_THAT(chest->RuneQualityChances, ElementsAre(10, 20, 300));
    EXPECT_THAT(chest->RuneSetStats, ElementsAre(RuneSetEnum::RuneSetStat::Attack, RuneSetEnum::RuneSetStat::Leech));
}

TEST(Codec, ReadsNumbersOfAnyLength) {
    EXPECT_EQ(Read<AwakenState>(FromHex("28ffffffffffffffffff01")).PreviousSlot, -1);
    // The bytes stand for 3 + 15 * 2^32. A field of 32 bits keeps the 3, and the one of 64 bits in
    // the next line keeps the whole number.
    EXPECT_EQ(Read<AwakenState>(FromHex("2883808080f001")).PreviousSlot, 3);  // the low 32 bits
    EXPECT_EQ(Read<Timestamp>(FromHex("0883808080f001")).MillisecondsSinceEpoch, 3 + (15ll << 32));
    EXPECT_EQ(Qor::NameOf(Read<AwakenSkillState>(FromHex("1063")).Rank), "99");  // one that this client does not know
}

TEST(Codec, SkipsWhatItDoesNotKnow) {
    auto known = "0807 42010a 4802";
    // The forms matter as much as the field numbers. The bytes 88 00 give 8, just as the short key
    // 08 does, yet the field is skipped.
    for (auto unknown : {
             "400b", "4a010c",                                              // a list in the other form
             "880009", "0a0109", "0d01020304",                              // a low field with a longer key, or of another type
             "a006ffffffffffffffffffffffff01", "a1060102030405060708", "a206020000", "a50601020304",
         }) {
        // Stands on both sides of the known fields: a skip that goes too far would swallow their
        // beginning, and one that stops too early would take the rest for a key.
        auto chest = Read<ChestState>(FromHex(unknown) + FromHex(known) + FromHex(unknown));
        EXPECT_EQ(ToHexadecimal(Write(chest)), ToHexadecimal(Write(Read<ChestState>(FromHex(known))))) << unknown;
    }
    EXPECT_EQ(Read<PlayerState>(FromHex("b2890002 0805")).EnergyLastUpdated->MillisecondsSinceEpoch, 5);  // a high field with a longer key
}

TEST(Codec, SaysWhatIsDamaged) {
    struct Case {
        const char *Bytes, *Message;
    };
    // The messages are compared word for word, so a change of wording in the codec has to be made
    // here too. The limits for numbers follow from seven bits a byte: nine bytes hold 63 bits, so
    // the tenth may add just one and 02 is too much; for 32 bits the fifth byte may be at most 0f.
    for (auto [bytes, message] : {
             Case{"00", "Invalid field id: 0, something went wrong in the stream"},
             {"8000", "Invalid field id: 0, something went wrong in the stream"},
             {"0b", "Unknown wire type: 3"},
             {"a406", "Unknown wire type: 4"},
             {"900102", "Invalid boolean value"},
             {"18", "Stream ended too early"},
             {"1880", "Stream ended too early"},
             {"92", "Stream ended too early"},
             {"18ffffffffffffffffff02", "Got larger VarInt than 64 bit unsigned"},
             {"0affffffff10", "Got larger VarInt than 32bit unsigned"},
             {"ffffffff7f", "Got larger VarInt than 32bit unsigned"},
             {"0a0561", "Expected 4 got 1"},
             {"0affffffff0f", "Expected 4294967295 got 0"},
             {"a2060500", "Expected 4 got 1"},                              // skipped, but cut as well
             {"a10601020304", "Unexpected end of the data"},
             {"b20901 08e807", "Read past max limit"},
             {"b20905 0801", "Unexpected end of the data"},
             {"b209ffffffff0f 0801", "Unexpected end of the data"},
             {"920201 8001", "Read too many bytes in packed data"},
             {"9202ffffffff0f 01", "Stream ended too early"},
         }) {
        try {
            Read<PlayerState>(FromHex(bytes));
            ADD_FAILURE() << bytes << " was read";
        } catch (const std::runtime_error& error) {
            EXPECT_STREQ(error.what(), message) << bytes;
        }
    }
}

TEST(Codec, ReadsOrRefusesAnyBytes) {
    RandomRecord random(7);
    int refused = 0;
    for (int i = 0; i < 300; i++) {
        try {
            auto state = Read<S2C_Authenticated>(random.Damage(Write(random.Make<S2C_Authenticated>())));
            auto bytes = Write(state);
            // The damaged bytes themselves need not come back, as unknown fields are dropped. But
            // what was read must have a stable form from then on.
            EXPECT_TRUE(Write(Read<S2C_Authenticated>(bytes)) == bytes);
        } catch (const std::runtime_error&) {
            refused++;
        }
    }
    // Makes sure that both outcomes occurred; otherwise the loop might have tested only one of
    // them.
    EXPECT_GT(refused, 50);
    EXPECT_LT(refused, 300);
}

// SHA-1 over a line for each message, by name: its name and its identifier.
template<class... Message>
std::string DigestOfIds(Qor::TypeList<Message...>) {
    // The set sorts the lines, so the order of the types in the list does not affect the sum.
    std::set<std::string> lines;
    (lines.insert(Qor::Format("{0} 0x{1}\n", Message::RecordTable().FullName, ToHexadecimal(BigEndian(Message::MessageId)))), ...);
    std::string text, digest(20, '\0');
    // The size of the literal is 16, since it counts the closing zero. That makes up for the dot
    // after the package name, so only the message's own name remains.
    for (auto& line : lines) text += line.substr(sizeof "Qor.Pb.Messages");
    SHA1(reinterpret_cast<const uint8_t*>(text.data()), text.size(), reinterpret_cast<uint8_t*>(digest.data()));
    return ToHexadecimal(digest);
}

TEST(Messages, KeepTheIdentifiersThatTheServerKnows) {
    constexpr auto why = "Only a new message may change this sum; then write the new one here.";
    EXPECT_EQ(DigestOfIds(Requests()), "cf7127e2b3a4106cc898d025d33052058141724e") << why;
    EXPECT_EQ(DigestOfIds(ServerMessages()), "cca5a048808f5815562463bd539877f450000dd1") << why;
    EXPECT_EQ(FindMessage(C2S_TuneRune::MessageId), &C2S_TuneRune::RecordTable());
    EXPECT_EQ(FindMessage(0), nullptr);
}

TEST(Compare, ListsWhatDiffers) {
    HeroesMapEntry a{.Key = "h1", .Value = std::make_shared<CollectedHeroState>()}, b = a;
    EXPECT_THAT(Diff(&a, &b), IsEmpty());
    b.Key.Clear();
    // Replaced and not changed in place, because copying the entry copied only the pointer and
    // both share one record.
    b.Value = std::make_shared<CollectedHeroState>(CollectedHeroState{.Level = 3, .AwakenState = std::make_shared<AwakenState>()});
    EXPECT_THAT(Diff(&a, &b), ElementsAre("Key a: h1 b: ", "Value.Level a: 0 b: 3", "AwakenState. a: null b: Qor.Pb.Game.AwakenState"));

    ChestState c{.State = ChestState::Status::Unlocked, .RuneQualityChances = {1, 2}, .RuneSetStats = {RuneSetEnum::RuneSetStat::Leech}};
    ChestState d{.RuneQualityChances = {1, 3}};
    // Lists of equal length are compared element by element. If the lengths differ, only the
    // counts are listed.
    EXPECT_THAT(Diff(&c, &d),
                ElementsAre("State a: Unlocked b: Locked", "RuneQualityChances[1] a: 2 b: 3", "RuneSetStats.count a: 1 b: 0"));

    RuneMapEntry e{.Value = std::make_shared<RuneCompressedState>(RuneCompressedState{.Data = "\x01\xff"})}, f = e;
    f.Value = std::make_shared<RuneCompressedState>(RuneCompressedState{.Data = "\x01\x02"});
    // Bytes are shown as unsigned numbers, with their index in the text.
    EXPECT_THAT(Diff(&e, &f), ElementsAre("Value.Data[1] a: 255 b: 2"));
}

TEST(Compare, AnAbsentSnapshotEqualsNothing) {
    EXPECT_TRUE(CompareByteArray("", ""));
    EXPECT_FALSE(CompareByteArray("a", "b"));
    // Bytes() is not set, which is something other than empty. It does not even equal another one
    // that is not set, so a caller cannot take two absent snapshots for a match.
    EXPECT_FALSE(CompareByteArray("", Bytes()));
    EXPECT_FALSE(CompareByteArray(Bytes(), Bytes()));
}

}

/*
 * Checks the width of texts, the reading of UTF-8 character by character, which characters can be
 * drawn, and how a font is read from text.
 */
#include "platform/draw/font.h"

#include <gmock/gmock.h>

namespace Qor::Platform {
namespace {

TEST(Font, MeasuresTextsInCanvasUnits) {
    Font plain{20}, bold{20, true};
    float word = TextWidth("Ashen", plain);
    EXPECT_GT(word, 40);
    EXPECT_LT(word, 60);
    EXPECT_FLOAT_EQ(TextWidth("Ashen", {40}), 2 * word);
    EXPECT_GT(TextWidth("Ashen", bold), word);
    EXPECT_LT(TextWidth("AVAVAV", plain), 3 * (TextWidth("A", plain) + TextWidth("V", plain))); // pairs move together
    EXPECT_FLOAT_EQ(TextWidth("Ж♞", plain), TextWidth("Ж", plain) + TextWidth("♞", plain)); // the second comes from another face
    EXPECT_EQ(TextWidth("", plain), 0);
}

TEST(Font, StrayBytesAreOneCharacterEach) {
    // The ä takes two bytes; FF begins no character, and the last two bytes are a three-byte
    // character cut short. Each of these two faults gives one U+FFFD.
    std::string_view text = "a\xC3\xA4\xFF\xE2\x82";
    EXPECT_EQ(TakeCharacter(text), U'a');
    EXPECT_EQ(TakeCharacter(text), U'ä');
    EXPECT_EQ(TakeCharacter(text), U'\uFFFD');
    EXPECT_EQ(TakeCharacter(text), U'\uFFFD');
    EXPECT_TRUE(text.empty());
}

TEST(Font, KnowsWhatItCanWrite) {
    EXPECT_TRUE(HasCharacter(U'é'));
    EXPECT_TRUE(HasCharacter(U'☣'));
    EXPECT_TRUE(HasCharacter(U'雪'));
    EXPECT_TRUE(HasCharacter(U'🐱'));
    EXPECT_FALSE(HasCharacter(U'\uE123'));
}

TEST(Font, ReadsWhatContentWrites) {
    Font font;
    ReadText("bold 22", font);
    EXPECT_EQ(font, (Font{22, true}));
    // The same Font is filled again, so this also shows that a text without "bold" turns it off.
    ReadText("17.5", font);
    EXPECT_EQ(font, (Font{17.5f, false}));
    for (auto* wrong : {"", "bold", "big 20", "0", "nan"}) EXPECT_THROW(ReadText(wrong, font), std::invalid_argument) << wrong;
}

}
}

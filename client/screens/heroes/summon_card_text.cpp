/*
 * Splits a word into letters, gives each an object of its own and sets these off one after
 * another. SetText reuses the objects of earlier texts, makes those still needed and switches off
 * the rest, then starts TriggerLetters. Each call first stops the routine of the call before.
 */
#include "client/screens/heroes/summon_card_text.h"

#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Platform;

constexpr float FontSizes[] = {100, 100, 100, 100, 90, 80, 70, 60, 55, 50, 50, 45};     // by the number of letters
constexpr size_t MaxLetters = 16;
constexpr float LetterDelay = 0.01f;                                        // seconds from one letter to the next

static std::vector<std::string> LettersOf(std::string_view text) {          // in any alphabet
    std::vector<std::string> letters;
    for (char sign : text) {
        // In UTF-8 the later bytes of a sign look like 10xxxxxx; they join the letter before, so a
        // two-byte sign stays one letter.
        bool continues = (static_cast<unsigned char>(sign) & 0xC0) == 0x80;
        if (continues && !letters.empty()) letters.back() += sign;
        else letters.emplace_back(1, sign);
    }
    return letters;
}

static void Write(Object& letter, const std::string& sign, float size, Color color, int32_t number) {
    auto& text = letter.Search("A")->GetOrAdd<Text>();
    auto style = text.Style();
    style.Font.Size = size;
    text.SetStyle(style);
    text.SetText(sign);
    text.Color = color;
    for (auto* effect : {"Sparks", "Smoke"}) letter.Search(effect)->GetOrAdd<Image>().Color = color;
    constexpr float turn = 137;                                             // degrees: no neighbour's smoke looks alike
    letter.Search("Smoke")->SetLocalRotation(Quat::Euler({0, 0, turn * float(number)}));
}

void SetSummonCardText::SetText(std::string_view text, Color color, std::string rarity) {
    if (letters.empty()) letters.push_back(Owner().Search("0"));
    auto signs = LettersOf(text);
    // Measured before the cut to MaxLetters: 5 letters take entry 4, size 90; 12 or more take the
    // last, 45; an empty text counts as one letter.
    float size = FontSizes[std::min(std::size(FontSizes), std::max(signs.size(), size_t(1))) - 1];
    signs.resize(std::min(signs.size(), MaxLetters));
    while (letters.size() < signs.size()) letters.push_back(World().The<Content>().Make("Summon/Letter", Owner()));
    for (size_t i = 0; i < letters.size(); i++) {
        letters[i]->SetActive(i < signs.size());
        if (i >= signs.size()) continue;
        letters[i]->GetOrAdd<Animator>().SetTrigger("Reset");
        Write(*letters[i], signs[i], size, color, int32_t(i));
    }
    // An earlier routine still running would trigger the new letters with the old rarity.
    StopRoutines();
    Run(TriggerLetters(std::move(rarity)));
}

Routine SetSummonCardText::TriggerLetters(std::string rarity) {
    // Walks a copy, as the member may grow while a routine waits.
    for (auto& letter : std::vector(letters)) {
        letter->GetOrAdd<Animator>().SetTrigger(rarity);
        co_yield WaitSeconds(LetterDelay);
    }
}

}

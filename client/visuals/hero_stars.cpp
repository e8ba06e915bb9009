/*
 * Draws a hero's stars by switching and tinting ready-made children, and looks up glow colours
 * that are read from a text file once, at construction.
 */
#include "client/visuals/hero_stars.h"

#include "platform/scene/object.h"
#include "platform/storage/files.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

void RefreshStars(Platform::Object& starsParent, int32_t stars, int32_t maxStars) {
    for (int32_t i = 1; i <= 6; i++) {
        auto star = starsParent.Search(Format("Star{0}", i));
        if (!star) continue;
        // With 3 stars of 5 possible, 1 to 3 are bright, 4 and 5 grey and 6 is hidden. The larger
        // number counts, so a maximum of 0 never hides stars the hero has.
        bool isPossible = i <= std::max(stars, maxStars);
        star->SetActive(isPossible);
        if (auto place = star->Parent(); place != &starsParent) place->SetActive(isPossible);             // with the hollow one in it
        if (auto image = star->Get<Platform::Image>()) image->Color = i <= stars ? Platform::Color{} : Platform::Color{0.5f, 0.5f, 0.5f, 1};
    }
}

LocalHeroData::LocalHeroData(Platform::World&) {
    auto text = Platform::ReadFile("content/hero_colors.txt").value_or("");
    // The first blank ends the name and the rest is the colour. Lines without a blank are skipped,
    // and a missing file leaves the list empty.
    for (auto line : Split(text, '\n'))
        if (auto blank = line.find(' '); blank != line.npos) colors.Set(std::string(line.substr(0, blank)), Platform::Color::Parse(line.substr(blank + 1)));
}

Platform::Color LocalHeroData::PlasmaColor(const Engine::HeroDataId& hero) const {
    auto* own = colors.Find(hero.StringValue());
    return own ? *own : Platform::Color();
}

}

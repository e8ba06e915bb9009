#include "client/visuals/hero_stars.h"

#include "platform/scene/object.h"
#include "platform/ui/graphic.h"

namespace Qor::Client {

void RefreshStars(Platform::Object& starsParent, int32_t stars, int32_t maxStars) {
    for (int32_t i = 1; i <= 6; i++) {
        auto star = starsParent.Search(Format("Star{0}", i));
        if (!star) continue;
        star->SetActive(i <= stars || i <= maxStars);
        if (auto image = star->Get<Platform::Image>()) image->Color = i <= stars ? Platform::Color{} : Platform::Color{0.5f, 0.5f, 0.5f, 1};
    }
}

}

#include "platform/draw/textures.h"

#include "core/log.h"

#include <SDL.h>

#include <algorithm>

namespace Qor::Platform {

static constexpr size_t mostBytes = 160 << 20;
static constexpr size_t bytesAfterCleaning = mostBytes / 4 * 3;

Textures::~Textures() {
    for (auto& [key, own] : kept) SDL_DestroyTexture(own.Own.Picture);
}

Texture Textures::Upload(const Bitmap& bitmap) {
    if (bitmap.Pixels.empty()) return {};
    auto* picture = SDL_CreateTexture(display, SDL_PIXELFORMAT_RGBA32, SDL_TEXTUREACCESS_STATIC, bitmap.Width, bitmap.Height);
    if (!picture) {                                                         // the rest of the scene is still drawn
        ClientLog.Error("There is no room for a picture of {0} x {1}: {2}", bitmap.Width, bitmap.Height, SDL_GetError());
        return {};
    }
    SDL_UpdateTexture(picture, nullptr, bitmap.Pixels.data(), bitmap.Width * 4);
    SDL_SetTextureBlendMode(picture, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(picture, SDL_ScaleModeLinear);
    bytes += bitmap.Pixels.size();
    return {picture, bitmap.Width, bitmap.Height};
}

void Textures::NextFrame() {
    if (bytes > mostBytes) {
        std::vector<decltype(kept)::iterator> unseen;
        for (auto own = kept.begin(); own != kept.end(); ++own)
            if (own->second.LastFrame < frame) unseen.push_back(own);
        std::ranges::sort(unseen, {}, [](auto own) { return own->second.LastFrame; });
        for (auto own : unseen) {
            if (bytes <= bytesAfterCleaning) break;
            auto& texture = own->second.Own;
            bytes -= size_t(texture.Width) * size_t(texture.Height) * 4;
            SDL_DestroyTexture(texture.Picture);
            kept.erase(own);
        }
    }
    frame++;
}

}

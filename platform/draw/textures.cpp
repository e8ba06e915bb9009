/*
 * Turns painted bitmaps into SDL textures and keeps them by key. Get, in the header, uploads what
 * it doesn't find and stamps each picture with the frame it was asked for in. NextFrame reads
 * those stamps to drop the longest unseen pictures once their bytes pass a limit, then moves on to
 * the next frame.
 */
#include "platform/draw/textures.h"

#include "core/log.h"

#include <SDL.h>

#include <algorithm>

namespace Qor::Platform {

// Cleaning starts above 160 MiB and goes down to 120 MiB, so that it isn't due again at the very
// next picture.
static constexpr size_t mostBytes = 160 << 20;
static constexpr size_t bytesAfterCleaning = mostBytes / 4 * 3;

Textures::Textures(SDL_Renderer* display) : display(display), format(SDL_PIXELFORMAT_RGBA32) {
    SDL_RendererInfo info;
    if (SDL_GetRendererInfo(display, &info) == 0 && info.num_texture_formats > 0 && SDL_ISPIXELFORMAT_ALPHA(info.texture_formats[0]) &&
        SDL_BYTESPERPIXEL(info.texture_formats[0]) == 4)
        format = info.texture_formats[0];
}

Textures::~Textures() {
    for (auto& [key, own] : kept) SDL_DestroyTexture(own.Own.Picture);
}

std::shared_ptr<SDL_Texture> Textures::MakeTarget(int width, int height) const {
    auto* made = SDL_CreateTexture(display, format, SDL_TEXTUREACCESS_TARGET, width, height);
    return made ? std::shared_ptr<SDL_Texture>(made, &SDL_DestroyTexture) : nullptr;
}

// An empty result has no size, so dropping it later takes nothing off bytes.
Texture Textures::Upload(const Bitmap& bitmap) {
    if (bitmap.Pixels.empty()) return {};
    auto* picture = SDL_CreateTexture(display, format, SDL_TEXTUREACCESS_STATIC, bitmap.Width, bitmap.Height);
    if (!picture) {                                                         // the rest of the scene is still drawn
        ClientLog.Error("There is no room for a picture of {0} x {1}: {2}", bitmap.Width, bitmap.Height, SDL_GetError());
        return {};
    }
    int row = bitmap.Width * 4;
    std::vector<uint8_t> converted(format == SDL_PIXELFORMAT_RGBA32 ? 0 : bitmap.Pixels.size());
    if (!converted.empty())
        SDL_ConvertPixels(bitmap.Width, bitmap.Height, SDL_PIXELFORMAT_RGBA32, bitmap.Pixels.data(), row, format, converted.data(), row);
    SDL_UpdateTexture(picture, nullptr, converted.empty() ? bitmap.Pixels.data() : converted.data(), row);
    SDL_SetTextureScaleMode(picture, SDL_ScaleModeLinear);
    bytes += bitmap.Pixels.size();
    uint8_t alpha = 255;
    // ANDing leaves 255 only if every alpha byte is 255: 255 & 254 gives 254.
    for (size_t i = 3; i < bitmap.Pixels.size(); i += 4) alpha &= bitmap.Pixels[i];
    return {picture, bitmap.Width, bitmap.Height, alpha == 255};
}

void Textures::NextFrame() {
    if (bytes > mostBytes) {
        std::vector<decltype(kept)::iterator> unseen;
        // Pictures stamped in this frame stay, as the plain pointers Get gave out may still be in
        // use.
        for (auto own = kept.begin(); own != kept.end(); ++own)
            if (own->second.LastFrame < frame) unseen.push_back(own);
        std::ranges::sort(unseen, {}, [](auto own) { return own->second.LastFrame; });
        // Erasing from an unordered_map leaves its other iterators valid, so the collected ones
        // can still be used.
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

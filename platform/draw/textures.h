#pragma once

#include "platform/draw/painter.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

struct SDL_Renderer;
struct SDL_Texture;

namespace Qor::Platform {

struct Texture {
    SDL_Texture* Picture = nullptr;
    int Width = 0, Height = 0;
    bool Opaque = false;                                                    // everywhere
};

// What has been painted for one display, by a text that says all about it. When it grows too large, what was not seen for the
// longest time goes.
class Textures {
public:
    explicit Textures(SDL_Renderer* display);
    Textures(const Textures&) = delete;
    ~Textures();
    template<class Paint>
    Texture Get(std::string_view key, Paint paint) {
        auto found = kept.find(key);
        if (found == kept.end()) found = kept.emplace(key, Kept{Upload(paint())}).first;
        found->second.LastFrame = frame;
        return found->second.Own;
    }
    void NextFrame();
    std::shared_ptr<SDL_Texture> MakeTarget(int width, int height) const;   // to be drawn on; null when there is no room
private:
    struct Kept {
        Texture Own;
        int64_t LastFrame = 0;
    };
    struct Hash {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    Texture Upload(const Bitmap& bitmap);
    SDL_Renderer* display;
    uint32_t format;                                                        // that the display likes best: others slow it down
    std::unordered_map<std::string, Kept, Hash, std::equal_to<>> kept;
    size_t bytes = 0;
    int64_t frame = 0;
};

}

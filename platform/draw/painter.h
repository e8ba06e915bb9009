#pragma once

#include "platform/draw/font.h"
#include "platform/draw/path.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Qor::Platform {

inline constexpr Color white{1, 1, 1, 1};
Color Mix(Color a, Color b, float part);                                    // 0 is a, 1 is b
Color Faded(Color color, float alpha);                                      // with that part of its opacity
Color Lighter(Color color, float part);                                     // towards white, below 0 towards black
Color Gray(Color color);                                                    // as light, but without its colour

// What a shape is filled with: one colour, two from top to bottom of the shape, or two from its centre outwards.
struct Ink {
    Color From, To;
    bool Outwards = false;
    Ink(Color color) : From(color), To(color) {}
    Ink(Color top, Color bottom) : From(top), To(bottom) {}
    static Ink Glow(Color center, Color edge) {
        Ink ink(center, edge);
        ink.Outwards = true;
        return ink;
    }
};

inline constexpr int largestSide = 4096;                                    // of a picture that every display can keep

// A finished picture: rows from the top, four bytes each for red, green, blue and opacity.
struct Bitmap {
    int Width = 0, Height = 0;
    std::vector<uint8_t> Pixels;
    Color At(int x, int y) const;
    bool operator==(const Bitmap&) const = default;
    std::string ToPng() const;
};

Bitmap Rounded(Bitmap picture, float radius);                               // with that much of its corners cut off, in pixels
Bitmap Gray(Bitmap picture);

// Paints smooth shapes into a picture, in units of its own.
class Painter {
public:
    Painter(int width, int height, float pixelsPerUnit = 1);
    int Width() const { return width; }
    int Height() const { return height; }
    Vec2 Size() const { return Vec2{float(width), float(height)} * (1 / scale); }

    void Fill(const Path& path, const Ink& ink);
    void Draw(const Path& path, float thickness, const Ink& ink);           // along the path, round at its corners and ends
    void Shadow(const Path& path, float reach, const Ink& ink);             // soft, reaching that far beyond the path
    void Clip(const Path& path);                                            // only inside it from now on
    void Unclip() { clip.clear(); }                                         // everywhere again
    void Cut(const Path& path);                                             // clears all that has been painted outside it
    void Fade(float alpha);                                                 // all that has been painted

    // One line; the baseline starts at that point. Letters are fitted to the rows of pixels. The outline is a dark line around
    // them, and below it a soft shadow that reaches further by OutlineShadow times its width.
    void Write(std::string_view text, const Font& font, Vec2 at, const Ink& ink, float outline = 0);
    static constexpr float OutlineShadow = 3;

    Bitmap Finish() const;
private:
    struct Pixel {                                                          // colours already multiplied by the opacity
        uint8_t R = 0, G = 0, B = 0, A = 0;
        void Cover(Pixel over, int part);                                   // of 255
        Pixel Part(int part) const;
    };
    class Shade;
    using Plane = std::vector<uint8_t>;                                     // a number for each pixel
    void Paint(const struct Outline& outline, const Ink& ink, Rect bounds);
    void Cover(int row, int first, int count, int part, const Shade& shade);
    Plane Coverage(const struct Outline& outline) const;
    void Shadow(const struct Outline& outline, float reach, const Ink& ink, Rect bounds);
    Path ToPixels(const Path& path) const { return path.Scaled({scale, scale}); }
    int width, height;
    float scale;
    std::vector<Pixel> pixels;
    Plane clip;                                                             // empty: everywhere
};

}

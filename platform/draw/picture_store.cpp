/*
 * Keeps pictures by name, either decoded or as a function that reads their file, and paints them
 * at the size asked for. Paint takes the decoded picture, or has the file read and decoded anew,
 * and passes it to Fit, which scales it along the rows and then along the columns with Resample.
 * DecodePicture checks the size that the file claims before it decodes anything. A name that is
 * not known, or whose file fails, goes to PaintUnknown.
 */
#include "platform/draw/picture_store.h"

#include "core/bytes.h"
#include "core/log.h"
#include "platform/storage/files.h"

#include <SDL_image.h>

#include <algorithm>
#include <cstring>

namespace Qor::Platform {

// Zeros mean that no size was found, which DecodePicture refuses.
struct PictureSize { uint32_t Width = 0, Height = 0; };

static PictureSize PngSize(std::string_view file) {                         // its first block says it
    // 8 bytes of signature, 8 for the length and name of the block, then 4 each for width and
    // height.
    if (file.size() < 24) return {};
    ByteReader head(file.substr(16));
    auto width = head.BigEndian<uint32_t>();
    return {width, head.BigEndian<uint32_t>()};
}

static PictureSize JpegSize(std::string_view file) {                        // one of the blocks before the picture says it
    constexpr size_t least = 8;                                             // up to the width
    // Skips the start marker, which the caller has already checked. More than 8 bytes left means
    // at least 9, just enough for the reads below up to the end of the width.
    for (file.remove_prefix(2); file.size() > least && uint8_t(file[0]) == 0xff;) {
        ByteReader block(file.substr(1));
        auto kind = block.BigEndian<uint8_t>();
        if (kind == 0xff) {                                                 // filling
            file.remove_prefix(1);
            continue;
        }
        auto length = block.BigEndian<uint16_t>();
        // Kinds c0 to cf announce a frame, apart from these three.
        if (kind < 0xc0 || kind > 0xcf || kind == 0xc4 || kind == 0xc8 || kind == 0xcc) {       // not the frame
            // The length counts its own two bytes but not the two of the marker: a length of 16
            // skips 18. A length beyond the end empties the file and ends the loop.
            file.remove_prefix(std::min(file.size(), 2u + size_t(length)));
            continue;
        }
        block.Take(1);                                                      // bits of a colour
        // The height comes first in the file, so it has to wait for the width.
        auto height = block.BigEndian<uint16_t>();
        return {block.BigEndian<uint16_t>(), height};
    }
    return {};
}

// A few bytes can claim to be a picture that fills the memory, so its size is read first.
Bitmap DecodePicture(std::string_view file) {
    using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;
    bool isPng = file.starts_with("\x89PNG"), isJpeg = file.starts_with("\xff\xd8");
    if (!isPng && !isJpeg) throw std::invalid_argument("The picture is neither a PNG nor a JPEG");
    auto [width, height] = isPng ? PngSize(file) : JpegSize(file);
    // Also catches the zeros of a size that was not found. At most 4096 x 4096 pixels of four
    // bytes remain, which is 64 MiB.
    if (width < 1 || height < 1 || width > largestSide || height > largestSide)
        throw std::invalid_argument(Format("No picture may have the size {0} x {1}", width, height));
    auto* source = SDL_RWFromConstMem(file.data(), int(file.size()));
    // The 1 makes the library close source, even when loading fails.
    Surface read(IMG_LoadTyped_RW(source, 1, isPng ? "PNG" : "JPG"), &SDL_FreeSurface);
    if (!read) throw std::invalid_argument(Format("The picture does not read: {0}", IMG_GetError()));
    Surface own(SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0), &SDL_FreeSurface);
    if (!own) throw std::bad_alloc();
    Bitmap picture{own->w, own->h, std::vector<uint8_t>(size_t(own->w) * size_t(own->h) * 4)};
    // Row by row, because the rows of a surface may be padded to a longer pitch.
    for (int row = 0; row < own->h; row++)
        std::memcpy(&picture.Pixels[size_t(row) * size_t(own->w) * 4], static_cast<uint8_t*>(own->pixels) + ptrdiff_t(row) * own->pitch,
                    size_t(own->w) * 4);
    return picture;
}

// One line of pixels, each the mean of what it covers of the source; enlarged, they run into each other.
static void Resample(const float* source, int sourceCount, ptrdiff_t sourceStep, float* target, int count, ptrdiff_t targetStep,
                     float first, float ratio) {
    // ratio is the number of source pixels for each target pixel. The window is never narrower
    // than one pixel: at ratio 0.5 the second target pixel covers 0.25 to 1.25 and takes 0.75 of
    // the first pixel and 0.25 of the second.
    float reach = std::max(ratio, 1.0f) / 2;
    for (int i = 0; i < count; i++, target += targetStep) {
        float center = first + (float(i) + 0.5f) * ratio, from = center - reach, to = center + reach, weights = 0;
        float sum[4] = {};
        for (int at = int(std::floor(from)); float(at) < to; at++) {
            float weight = std::min(to, float(at + 1)) - std::max(from, float(at));
            // Beyond the ends the outermost pixel is repeated.
            const float* pixel = source + std::clamp(at, 0, sourceCount - 1) * sourceStep;
            for (int k = 0; k < 4; k++) sum[k] += pixel[k] * weight;
            weights += weight;
        }
        for (int k = 0; k < 4; k++) target[k] = sum[k] / weights;
    }
}

// Illustrations fill their place, and what sticks out is cut off; anything else lies whole in its middle.
static Bitmap Fit(const Bitmap& picture, int width, int height, bool fill) {
    Bitmap fitted{width, height, std::vector<uint8_t>(size_t(width) * size_t(height) * 4)};
    // This also keeps the divisions below from a width or height of 0.
    if (picture.Pixels.empty() || fitted.Pixels.empty()) return fitted;
    float across = float(picture.Width) / float(width), down = float(picture.Height) / float(height);
    // 400 x 200 into 100 x 100 gives 4 across and 2 down. Filling takes 2 and shows the middle 200
    // x 200, with first at 100 across; otherwise 4 gives 100 x 50, with 25 empty rows above and
    // below.
    float ratio = fill ? std::min(across, down) : std::max(across, down);
    int ownWidth = std::clamp(int(std::lround(float(picture.Width) / ratio)), 1, width);
    int ownHeight = std::clamp(int(std::lround(float(picture.Height) / ratio)), 1, height);
    Vec2 first = (Vec2{float(picture.Width), float(picture.Height)} - Vec2{float(ownWidth), float(ownHeight)} * ratio) * 0.5f;

    size_t values = size_t(picture.Width) * 4;                              // of a line
    std::vector<float> line(values), narrow(size_t(ownWidth) * size_t(picture.Height) * 4), result(size_t(ownWidth) * size_t(ownHeight) * 4);
    for (int row = 0; row < picture.Height; row++) {                        // a whole large picture in floats would take four times its memory
        auto* pixels = &picture.Pixels[size_t(row) * values];
        // Colours are multiplied by their opacity, so that transparent pixels do not tint their
        // neighbours in the mean. i | 3 is the opacity byte of the same pixel.
        for (size_t i = 0; i < values; i++) line[i] = float(pixels[i]) * (i % 4 == 3 ? 1 : float(pixels[i | 3]) / 255);
        Resample(line.data(), picture.Width, 4, &narrow[size_t(row) * size_t(ownWidth) * 4], ownWidth, 4, first.X, ratio);
    }
    for (int column = 0; column < ownWidth; column++)
        Resample(&narrow[size_t(column) * 4], picture.Height, ownWidth * 4, &result[size_t(column) * 4], ownHeight, ownWidth * 4, first.Y,
                 ratio);

    int left = (width - ownWidth) / 2, top = (height - ownHeight) / 2;
    for (int row = 0; row < ownHeight; row++)
        for (int i = 0; i < ownWidth * 4; i++) {
            size_t from = size_t(row) * size_t(ownWidth) * 4 + size_t(i),
                   to = (size_t(row + top) * size_t(width) + size_t(left)) * 4 + size_t(i);
            float alpha = result[from | 3];
            // Divides the opacity out again: 200 at opacity 51 was averaged as 40, and 40 * 255 /
            // 51 is 200.
            fitted.Pixels[to] = uint8_t(std::lround(i % 4 == 3 ? alpha : alpha > 0 ? std::min(result[from] * 255 / alpha, 255.0f) : 0));
        }
    return fitted;
}

void PictureStore::AddFolder(const std::filesystem::path& folder) {
    if (!std::filesystem::exists(folder)) return;
    // The name is the file's without folder or ending, so of two alike the one met later replaces
    // the other. Endings must be in small letters. An unreadable file becomes an empty text, which
    // DecodePicture refuses.
    for (auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (auto ending = entry.path().extension(); ending == ".png" || ending == ".jpg")
            Add(entry.path().stem(), [file = entry.path()] { return ReadFile(file).value_or(""); });
}

void PictureStore::Add(std::string name, Bitmap picture) {
    // Counted on from the picture being replaced and read before name is moved away. The first is
    // 1, since 0 stands for an unknown name.
    int32_t version = Version(name) + 1;
    known[std::move(name)] = {{}, std::make_shared<Bitmap>(std::move(picture)), version};
}

void PictureStore::Add(std::string name, std::function<std::string()> readFile) {
    int32_t version = Version(name) + 1;
    known[std::move(name)] = {std::move(readFile), nullptr, version};
}

int32_t PictureStore::Version(std::string_view name) const {
    auto found = known.find(name);
    return found == known.end() ? 0 : found->second.Version;
}

Bitmap PictureStore::Paint(std::string_view name, int width, int height, float scale) {
    auto found = known.find(name);
    if (found == known.end()) return PaintUnknown(name, width, height, scale);
    auto& own = found->second;
    bool fill = name.find("Illustration") != name.npos;
    if (own.Picture) return Fit(*own.Picture, width, height, fill);
    try {
        return Fit(DecodePicture(own.ReadFile()), width, height, fill);
    } catch (const std::exception& error) {
        ClientLog.Error("{0}: {1}", name, error.what());
        // Forgotten, so that the next calls do not read and log the same broken file again. own
        // and found are invalid from here on.
        known.erase(found);
        return PaintUnknown(name, width, height, scale);
    }
}

}

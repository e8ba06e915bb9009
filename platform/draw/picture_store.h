#pragma once

#include "platform/draw/painter.h"

#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

namespace Qor::Platform {

class World;

Bitmap DecodePicture(std::string_view file);                                // of a PNG or JPEG; std::invalid_argument when it is none

// The pictures of a world by name, World().The<PictureStore>(). Names may come from anywhere: they are looked up here and
// never become part of a path.
class PictureStore {
public:
    explicit PictureStore(World&) {}
    void AddFolder(const std::filesystem::path& folder);                    // every picture file below it, by its name without the ending
    void Add(std::string name, Bitmap picture);                             // one from the web; replaces an older one
    void Add(std::string name, std::function<std::string()> readFile);      // asked whenever it is painted, so nothing of it is kept here
    int32_t Version(std::string_view name) const;                           // another number after each Add
    Bitmap Paint(std::string_view name, int width, int height, float scale);
    // Paints what has no file. Until somebody says how, its place stays empty.
    std::function<Bitmap(std::string_view name, int width, int height, float scale)> PaintUnknown =
        [](std::string_view, int width, int height, float) { return Painter(width, height).Finish(); };
    float Detail = 1;                                                       // 0.5: painted at half size, for devices with little memory
private:
    struct Known {
        std::function<std::string()> ReadFile;
        std::shared_ptr<const Bitmap> Picture;                              // without a file
        int32_t Version = 1;
    };
    std::map<std::string, Known, std::less<>> known;
};

}

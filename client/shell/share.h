#pragma once

#include "platform/scene/component.h"

#include <filesystem>
#include <string>

namespace Qor::Client {

// Hands something of the game to the player's friends, world.The<Share>(). This device has no list of programs that take it, so the
// clipboard gets the link, or the place of the picture.
class Share {
public:
    explicit Share(Platform::World& world) : world(world) {}
    void ShareUrl(const std::string& message, const std::string& url, const std::string& subject, const std::string& title);
    void ShareImage(const std::string& caption, const std::string& file, const std::string& subject);
    std::filesystem::path Folder = std::filesystem::temp_directory_path();  // for the pictures
private:
    void Report(const std::string& kind);
    Platform::World& world;
};

// Shares a picture of the game as it looks now; for buttons of content.
class ScreenCapture : public Platform::Component {
public:
    void Share();
private:
    Routine TakeAndShare();
    bool takingScreenshot = false;
};

}

/*
 * Each share fills the clipboard first and then reports its kind to the game's metrics; subject
 * and title go no further than the log. A screen capture is a routine that waits for the end of a
 * frame, writes the picture into the folder of Share and hands its path to ShareImage. A flag
 * turns further requests away until that frame has ended.
 */
#include "client/shell/share.h"

#include "client/shell/client_handler.h"
#include "client/ui/widgets/clipboard.h"
#include "core/log.h"
#include "engine/game/game.h"
#include "engine/game/metrics.h"
#include "platform/draw/renderer.h"
#include "platform/scene/world.h"
#include "platform/storage/files.h"

namespace Qor::Client {

void Share::ShareUrl(const std::string& message, const std::string& url, const std::string& subject, const std::string& title) {
    ClientLog.Debug("Share url {0} with message {1} and subject {2} dialogTitle {3}", url, message, subject, title);
    world.The<Clipboard>().SetText(Format("{0} {1}", message, url));
    Report("url");
}

void Share::ShareImage(const std::string& caption, const std::string& file, const std::string& subject) {
    ClientLog.Debug("Share image {0} with caption {1} and subject {2}", file, caption, subject);
    world.The<Clipboard>().SetText(file);
    Report("image");
}

void Share::Report(const std::string& kind) {
    // In a world without a client handler the share goes uncounted, but the clipboard has its text
    // by then.
    if (auto* hub = ClientHandler::Of(world)) hub->Game.Callbacks.Metrics().TrackSocialShare(kind);
}

void ScreenCapture::Share() {
    if (takingScreenshot) return ClientLog.Warning("Already taking screen capture..");
    takingScreenshot = true;
    Coroutines().Start("TakeAndShareRoutine", TakeAndShare());
}

Routine ScreenCapture::TakeAndShare() {
    auto file = World().The<Client::Share>().Folder / "Ironfen-screenshot.png";
    ClientLog.Debug("Taking screen capture and saving it to  {0}", file.string());
    co_yield EndOfFrame();
    // Lowered before the file is written, so an error in writing can't block later captures. No
    // yield follows, so no other routine gets between this line and the end.
    takingScreenshot = false;
    Platform::ReplaceFile(file, Platform::Shot(World()).ToPng());
    World().The<Client::Share>().ShareImage("Screenshot", file.string(), "Subject");
}

}

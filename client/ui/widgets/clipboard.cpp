/*
 * Hands text to the platform's clipboard and reads it back; a copy is also announced with a
 * notification if the world has a client handler.
 */
#include "client/ui/widgets/clipboard.h"

#include "client/shell/client_handler.h"
#include "client/shell/notification_handler.h"
#include "platform/ui/clipboard.h"

namespace Qor::Client {

void Clipboard::SetText(const std::string& text) {
    // An empty text leaves the earlier copy in place and sends nothing.
    if (text.empty()) return;
    Platform::CopyText(text);
    if (auto* hub = ClientHandler::Of(world))
        hub->NotificationHandler->Send(Engine::NotificationDataId("CopyToClipboard"), {.Variables = {text}});
}

std::string Clipboard::GetText() const { return Platform::CopiedText(); }

}

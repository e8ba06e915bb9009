#include "client/ui/widgets/clipboard.h"

#include "client/missing.h"

namespace Qor::Client {

void Clipboard::SetText(const std::string& text) { Missing(); }

}

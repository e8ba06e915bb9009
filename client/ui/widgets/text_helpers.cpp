#include "client/ui/widgets/text_helpers.h"

#include "client/missing.h"

namespace Qor::Client {

void TextProxy::SetText(std::string text) { Missing(); }
const std::string& TextProxy::Text() const { Missing(); static const std::string none; return none; }
void TextProxy::SetColor(Platform::Color color) { Missing(); }
void TextColor::SetColor(int32_t index, float delay, float fadeTime) { Missing(); }
void TextRefresher::Set(std::string format, std::function<std::string()> text) { Missing(); }
void CallbackRefresher::Set(std::function<bool()> condition, std::function<void()> call) { Missing(); }

}

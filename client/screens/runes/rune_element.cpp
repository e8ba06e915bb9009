#include "client/screens/runes/rune_element.h"

#include "client/missing.h"

namespace Qor::Client {

void RuneElement::SetState(RuneState state) { Missing(); }
void RuneElement::SetActiveChild(const std::string& name, bool active) { Missing(); }
Platform::Running RuneElement::Bind() { return Missing(); }
void RuneElement::Unbind(bool animated) { Missing(); }

}

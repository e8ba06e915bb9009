#include "client/ui/widgets/fader.h"

#include "client/missing.h"

namespace Qor::Client {

void Fader::FadeTo(const std::string& part) { Missing(); }

}

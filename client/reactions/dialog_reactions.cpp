#include "client/reactions/dialog_reactions.h"

#include "client/missing.h"

namespace Qor::Client {

using namespace Engine;

void DialogReactions::HandleEvent(const InfoEvent& event) { Missing(); }

}

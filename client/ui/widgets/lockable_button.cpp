#include "client/ui/widgets/lockable_button.h"

#include "client/missing.h"

namespace Qor::Client {

void LockableButton::SetLocked(bool locked) { Missing(); }

}

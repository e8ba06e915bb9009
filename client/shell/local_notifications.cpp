#include "client/shell/local_notifications.h"

#include "client/missing.h"

namespace Qor::Client {

void LocalNotifications::UpdateAll() { Missing(); }

}

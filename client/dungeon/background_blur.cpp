/*
 * Being switched on or off leads to Missing() alone.
 */
#include "client/dungeon/background_blur.h"

#include "client/missing.h"

namespace Qor::Client {

void BackgroundBlur::OnEnable() { Missing(); }
void BackgroundBlur::OnDisable() { Missing(); }

}

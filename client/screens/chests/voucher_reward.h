#pragma once

#include "engine/config/reward_data.h"
#include "protocol/fwd.h"

namespace Qor::Client {

// What a voucher holds, as a reward that can be shown.
Engine::RewardData VoucherRewardData(const Pb::Game::Voucher& voucher, const Engine::QorConfig& conf);

}

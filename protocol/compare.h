#pragma once

#include "protocol/record.h"

namespace Qor::Pb {

// Whether both are set and the same: an absent snapshot equals nothing.
bool CompareByteArray(const Bytes& a, const Bytes& b);

// A line for each difference of two records, to look into what an operation did to a player's state. Either may be missing.
std::vector<std::string> Diff(const void* a, const void* b, const RecordInfo& info, const std::string& prefix = "");
template<class R>
std::vector<std::string> Diff(const R* a, const R* b) {
    return Diff(a, b, R::RecordTable());
}

}

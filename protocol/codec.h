#pragma once

#include "protocol/record.h"

#include <string>
#include <string_view>

// Reads and writes every record by its table of fields.
namespace Qor::Pb {

void WriteRecord(const void* record, const RecordInfo& info, std::string& bytes);          // appends
void ReadRecord(void* record, const RecordInfo& info, std::string_view bytes);

const RecordInfo* FindMessage(uint32_t messageId);                                          // null when no message has it

template<class R>
void Write(const R& record, std::string& bytes) { WriteRecord(&record, R::RecordTable(), bytes); }

template<class R>
std::string Write(const R& record) {
    std::string bytes;
    Write(record, bytes);
    return bytes;
}

// Into a record that may hold something already: texts and enumerations start anew, numbers stay until they are read, lists grow.
template<class R>
void Read(R& record, std::string_view bytes) { ReadRecord(&record, R::RecordTable(), bytes); }

template<class R>
R Read(std::string_view bytes) {
    R record;
    Read(record, bytes);
    return record;
}

}

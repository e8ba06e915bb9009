#pragma once

// One list of fields gives a struct its members and lets the text form, tests and row readers walk over them:
//   struct MonsterHealedEvent : BattleMonsterEvent {
//       FIELDS((int32_t) NewHealth, (int32_t) Amount, (bool) IsLeech)      // members, zero or empty
//   };
//   event.Visit([](std::string_view name, const auto& value) { ... });
// ROW_FIELDS adds ReadRow(row), which reads each field from the record's field of the same name.
#define FIELDS(...) QOR_EACH(QOR_MEMBER, __VA_ARGS__) \
    template<class Visitor> void Visit([[maybe_unused]] Visitor&& visit) const { QOR_EACH(QOR_SHOW, __VA_ARGS__) }
#define ROW_FIELDS(...) FIELDS(__VA_ARGS__) template<class Row> void ReadRow(const Row& row) { QOR_EACH(QOR_READ, __VA_ARGS__) }
#define QOR_MEMBER(field) QOR_TYPE field{};
#define QOR_SHOW(field) visit(QOR_TEXT(QOR_NAME field), QOR_NAME field);
#define QOR_READ(field) Read(QOR_NAME field, row.QOR_NAME field);           // the overloads of engine/config/read.h
#define QOR_TYPE(...) __VA_ARGS__
#define QOR_NAME(...)
#define QOR_TEXT(...) QOR_TEXT_OF(__VA_ARGS__)
#define QOR_TEXT_OF(...) #__VA_ARGS__
#define QOR_EACH(macro, ...) __VA_OPT__(QOR_49(QOR_FOUR(macro, __VA_ARGS__)))           // 4 x 49 fields; more rescans cost every source file
#define QOR_FOUR(macro, field, ...) macro(field) __VA_OPT__(QOR_THREE(macro, __VA_ARGS__))
#define QOR_THREE(macro, field, ...) macro(field) __VA_OPT__(QOR_TWO(macro, __VA_ARGS__))
#define QOR_TWO(macro, field, ...) macro(field) __VA_OPT__(QOR_ONE(macro, __VA_ARGS__))
#define QOR_ONE(macro, field, ...) macro(field) __VA_OPT__(QOR_AGAIN QOR_NO_ARGUMENTS (macro, __VA_ARGS__))
#define QOR_AGAIN() QOR_FOUR
#define QOR_NO_ARGUMENTS ()
#define QOR_49(...) QOR_7(QOR_7(QOR_7(QOR_7(QOR_7(QOR_7(QOR_7(__VA_ARGS__)))))))
#define QOR_7(...) QOR_1(QOR_1(QOR_1(QOR_1(QOR_1(QOR_1(QOR_1(__VA_ARGS__)))))))
#define QOR_1(...) __VA_ARGS__

/*
 * Writes a moment as a day number, and shifts the dates within any value that has a TypeLayout by
 * walking through its fields and items.
 */
#include "server/store/dates.h"

#include "common/calendar.h"

namespace server {
namespace {

template <class Number>
void moveDate(void* value, std::int64_t after, std::int64_t seconds) {
    constexpr std::int64_t milliseconds = 1000;
    Number& number = *static_cast<Number*>(value);
    const auto date = static_cast<std::int64_t>(number);
    // With after 1'700'000'000 and seconds 3600, 1'700'000'500'000 counts as milliseconds and
    // loses 3'600'000, 1'700'000'500 loses 3600, and 1'700'000'000 stays.
    if (date / milliseconds > after)
        number -= static_cast<Number>(seconds * milliseconds);
    else if (date > after)
        number -= static_cast<Number>(seconds);
}

}  // namespace

int dayOf(std::int64_t moment) {
    const Date date = dateOf(moment);
    // 7 March 2024 becomes 20240307, so numbers sort like dates and areInOneMonth need only drop
    // two digits.
    return (date.year * 100 + date.month) * 100 + date.day;
}

void moveDates(const TypeLayout& type, void* value, std::int64_t after, std::int64_t seconds) {
    if (type.kind == TypeLayout::Int64) moveDate<std::int64_t>(value, after, seconds);
    if (type.kind == TypeLayout::Double) moveDate<double>(value, after, seconds);
    for (const FieldLayout& field : type.fields)
        moveDates(*field.type, static_cast<std::byte*>(value) + field.offset, after, seconds);
    if (type.visit)
        type.visit(value, [&](std::int64_t, const void* item) {
            // Map keys are never moved, only the items.
            moveDates(*type.item, const_cast<void*>(item), after, seconds);
        });
}

}  // namespace server

/*
 * Fills in the parts of a `TypeLayout` and reads or writes integers through untyped pointers. The
 * kind in the layout picks the cast, so the pointer must be to a value of just that type.
 */
#include "core/type_layout.h"

#include <algorithm>
#include <limits>

namespace {
// Clamps before the cast, so nothing wraps: for 32 bits without a sign, -5 becomes 0 and
// 5000000000 becomes 4294967295.
template <class T>
void setNearest(void* value, std::int64_t number) {
    using Limits = std::numeric_limits<T>;
    *static_cast<T*>(value) = static_cast<T>(std::clamp<std::int64_t>(number, Limits::min(), Limits::max()));
}
}  // namespace

void addField(TypeLayout& record, const char* name, std::ptrdiff_t offset, const TypeLayout& type) {
    // Only the addresses of name and type are kept; both must outlive the record, as the static
    // layouts of `layoutOf` do.
    record.fields.push_back({name, static_cast<std::size_t>(offset), &type});
}

std::int64_t integerAt(const TypeLayout& type, const void* value) {
    switch (type.kind) {
        case TypeLayout::Bool: return *static_cast<const bool*>(value);
        case TypeLayout::Int32: return *static_cast<const std::int32_t*>(value);
        case TypeLayout::Int64: return *static_cast<const std::int64_t*>(value);
        case TypeLayout::UInt32: return *static_cast<const std::uint32_t*>(value);
        default: return 0;
    }
}

void setInteger(const TypeLayout& type, void* value, std::int64_t number) {
    switch (type.kind) {
        case TypeLayout::Bool: *static_cast<bool*>(value) = number != 0; break;
        case TypeLayout::Int32: setNearest<std::int32_t>(value, number); break;
        case TypeLayout::Int64: *static_cast<std::int64_t*>(value) = number; break;
        case TypeLayout::UInt32: setNearest<std::uint32_t>(value, number); break;
        // Other kinds leave the value untouched.
        default: break;
    }
}

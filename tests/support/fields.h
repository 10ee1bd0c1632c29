/*
 * Gives a test the name and value of each field of a struct without the struct's help. eachField
 * ties the fields of an object into a tuple, then takes each name from the text that the compiler
 * writes for a pointer to the same field of a constant sample. The struct must be one that
 * structured bindings can take apart, with a default value and one to fifteen fields.
 */
#pragma once

#include <cstddef>
#include <string_view>
#include <tuple>
#include <utility>

#include "core/field_count.h"

// Walks through the fields of any plain struct, by name, so that a test sees all that it holds, also what is added
// later.

namespace fields {

// A structured binding must name exactly as many fields as there are, hence a branch for each
// count. The tuple holds references, so the object must outlive it. For a struct of 16 fields, add
// a branch and raise the limit in the assertion.
template <class T>
constexpr auto tied(const T& it) {
    constexpr std::size_t size = fieldsOf<T>();
    static_assert(size <= 15, "it has more fields than are listed here");
    if constexpr (size == 1) {
        const auto& [a] = it;
        return std::tie(a);
    } else if constexpr (size == 2) {
        const auto& [a, b] = it;
        return std::tie(a, b);
    } else if constexpr (size == 3) {
        const auto& [a, b, c] = it;
        return std::tie(a, b, c);
    } else if constexpr (size == 4) {
        const auto& [a, b, c, d] = it;
        return std::tie(a, b, c, d);
    } else if constexpr (size == 5) {
        const auto& [a, b, c, d, e] = it;
        return std::tie(a, b, c, d, e);
    } else if constexpr (size == 6) {
        const auto& [a, b, c, d, e, f] = it;
        return std::tie(a, b, c, d, e, f);
    } else if constexpr (size == 7) {
        const auto& [a, b, c, d, e, f, g] = it;
        return std::tie(a, b, c, d, e, f, g);
    } else if constexpr (size == 8) {
        const auto& [a, b, c, d, e, f, g, h] = it;
        return std::tie(a, b, c, d, e, f, g, h);
    } else if constexpr (size == 9) {
        const auto& [a, b, c, d, e, f, g, h, i] = it;
        return std::tie(a, b, c, d, e, f, g, h, i);
    } else if constexpr (size == 10) {
        const auto& [a, b, c, d, e, f, g, h, i, j] = it;
        return std::tie(a, b, c, d, e, f, g, h, i, j);
    } else if constexpr (size == 11) {
        const auto& [a, b, c, d, e, f, g, h, i, j, k] = it;
        return std::tie(a, b, c, d, e, f, g, h, i, j, k);
    } else if constexpr (size == 12) {
        const auto& [a, b, c, d, e, f, g, h, i, j, k, l] = it;
        return std::tie(a, b, c, d, e, f, g, h, i, j, k, l);
    } else if constexpr (size == 13) {
        const auto& [a, b, c, d, e, f, g, h, i, j, k, l, m] = it;
        return std::tie(a, b, c, d, e, f, g, h, i, j, k, l, m);
    } else if constexpr (size == 14) {
        const auto& [a, b, c, d, e, f, g, h, i, j, k, l, m, n] = it;
        return std::tie(a, b, c, d, e, f, g, h, i, j, k, l, m, n);
    } else {
        const auto& [a, b, c, d, e, f, g, h, i, j, k, l, m, n, o] = it;
        return std::tie(a, b, c, d, e, f, g, h, i, j, k, l, m, n, o);
    }
}

// Lives in static storage, so the addresses of its fields can be template arguments, which those
// of a test's own object in general can't.
template <class T>
const T sample{};
// Wraps the pointer so that it can be a template argument whose type is deduced from the field.
template <class T>
struct Place {
    const T* field;
};

// The compiler writes the place out as "... sample<BuildRecord>.BuildRecord::lev)}" or "... &sample.lev}]".
template <Place place>
constexpr std::string_view nameOf() {
    const std::string_view written = __PRETTY_FUNCTION__;
    // In "sample<BuildRecord>.BuildRecord::lev)}" the end is the first bracket after "sample", and
    // the last dot or colon before it stands just ahead of "lev".
    const std::size_t start = written.find("sample"), end = written.find_first_of(")}", start);
    const std::size_t before = written.substr(0, end).find_last_of(".:");
    return written.substr(before + 1, end - before - 1);
}

}  // namespace fields

// Calls hear(name, value) for the fields in the order of their declaration: the fold over the
// comma runs from left to right. The values are references into the object, while the names come
// from the sample.
template <class T>
void eachField(const T& it, auto&& hear) {
    [&]<std::size_t... i>(std::index_sequence<i...>) {
        const auto all = fields::tied(it);
        (hear(fields::nameOf<fields::Place{&std::get<i>(fields::tied(fields::sample<T>))}>(), std::get<i>(all)), ...);
    }(std::make_index_sequence<fieldsOf<T>()>{});
}

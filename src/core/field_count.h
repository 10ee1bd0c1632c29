#pragma once

#include <cstddef>

struct AnyField {
    template <class T>
    operator T&() const&&;
};

// Of any plain struct.
template <class T, class... Given>
constexpr std::size_t fieldsOf() {
    if constexpr (requires { T{Given{}..., AnyField{}}; }) return fieldsOf<T, Given..., AnyField>();
    return sizeof...(Given);
}

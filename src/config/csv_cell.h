#pragma once
#include "config/csv_file.h"

#include <array>
#include <charconv>
#include <string>
#include <string_view>
#include <vector>

// How the cell of a design table becomes a value. Each function says whether the cell fits.

bool isNumeral(std::string_view text);

bool parseCell(std::string_view cell, int& value);  // refuses fractions
bool parseCell(std::string_view cell, double& value);
bool parseCell(std::string_view cell, std::string& value);  // \n, \t, \\ and \' stand for what they do in code

template <class Value, std::size_t size>
bool parseCell(std::string_view cell, std::array<Value, size>& values, char cut = '|');
template <class Value>
bool parseCell(std::string_view cell, std::vector<Value>& values, char cut = '|');

namespace csv_detail {

template <class Value>
constexpr bool isList = false;
template <class Value>
constexpr bool isList<std::vector<Value>> = true;
template <class Value, std::size_t size>
constexpr bool isList<std::array<Value, size>> = true;

template <class Value>
bool parseItem(std::string_view item, Value& value) {
    if constexpr (isList<Value>)
        return parseCell(item, value, '&');
    else
        return parseCell(item, value);
}

}  // namespace csv_detail

template <class Value, std::size_t size>
bool parseCell(std::string_view cell, std::array<Value, size>& values, char cut) {
    std::size_t count = 0;
    bool sound = true;
    eachItem(cell, cut, [&](std::string_view item) {
        if (count < size) sound = csv_detail::parseItem(item, values[count]) && sound;
        ++count;
    });
    return sound && count == size;
}

template <class Value>
bool parseCell(std::string_view cell, std::vector<Value>& values, char cut) {
    bool sound = true;
    eachItem(cell, cut,
             [&](std::string_view item) { sound = csv_detail::parseItem(item, values.emplace_back()) && sound; });
    return sound;
}

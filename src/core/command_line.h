#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

// The words behind a program's name. "--help", and an option that isn't among the given ones, show the usage and end
// the program.
std::vector<std::string> wordsOfCall(int count, char** words, std::string_view usage,
                                     std::initializer_list<std::string_view> options = {});

// Prints the usage and ends the program, for a call whose words make no sense.
[[noreturn]] void endWithUsage(std::string_view usage);

#pragma once

#include <cstdint>
#include <string>

std::int64_t getSecByDHMS(std::int64_t days, std::int64_t hours, std::int64_t minutes, std::int64_t seconds);

// Every unit that is not zero: "1天2小时3分钟4秒"; "无" for no time at all.
std::string convertTimeAsDHMS(double seconds);

// The two largest units: "1天2小时", "2小时3分", "3分4秒"; "无" for a time that has passed.
std::string getFormatTimeStrBySec(double seconds);

// How long ago something was: "3分钟之前", "刚刚" under a minute.
std::string getTimeElapsedString(std::int64_t now, std::int64_t then);

// Date and time where the device is: "2025-06-15 08:05:09".
std::string getDateBySec(std::int64_t unixSeconds);

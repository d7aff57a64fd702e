#pragma once

// A count as bars and counters write it: rounded down, and shortened ("12.3K") or in full ("12300", grouped "12 300"
// from five digits on).
std::string CounterNumber(double value, bool shortened, bool grouped);
inline std::string GroupedNumber(double value) { return CounterNumber(value, false, true); }

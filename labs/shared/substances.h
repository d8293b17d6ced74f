// The 25 substances of the fixed constants files, as the labs that are driven by dialogs offer them.
#pragma once
#include <string>
#include <vector>

inline constexpr int airNB = 1, vacuumNB = 10; // numbers in the constants tables

/// Items of a substance list: a heading and a rule, then number, name and density of each substance. Counted from 1,
/// item NB + 2 is substance NB.
extern const std::vector<std::string> substanceItems;
/// Its name in 10 characters, as panels show it.
std::string substanceName(int NB);
/// In place of one that the user is to find out.
inline constexpr const char *hiddenSubstance = " ?????? ";

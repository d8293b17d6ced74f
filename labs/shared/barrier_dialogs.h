// The dialogs that set the barrier of the labs BF and ALBEDO.
#pragma once
#include <array>
#include <string>

/// Dialog 131: a barrier of one substance or two, LZ. Its name is what panels show.
int chooseBarrierType(int LZ);
std::string barrierTypeName(int LZ);

/// Dialog 128: the substances of the barrier, by their numbers in the constants tables. None is a vacuum; before or
/// behind another one air would be nothing, too.
std::array<int, 2> chooseSubstances(int LZ, std::array<int, 2> NV);

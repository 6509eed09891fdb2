#pragma once

#include <cstdint>

class Character;

// In the last chapter people have other voices; the two sets of characters each their own.

// What somebody says there in place of a category. 0: nothing.
int32_t CategoryInLastChapter(const Character& speaker, int32_t category);

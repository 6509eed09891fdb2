#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <optional>
#include <string_view>

class Entity;

// The parts of the HUD that the game speaks to.

class HudNumberDisplay {
public:
    // The money, at once instead of counting up to it.
    void ForceSet(int32_t value);
};

class HudIconNotice {
public:
    void Advance();
    void Hide();
};

class HudNoticeQueue {
public:
    // Picture numbers, shown one after another.
    void Push(int32_t id);
};

class HudMessageIndicator {
public:
    void Show(bool statusIcon, int32_t kind, std::string_view label);
};

class HudSubtitleLines {
public:
    void ShowLine(std::string_view speakerName, std::string_view tableName, std::string_view entryKey,
                  std::optional<Color> nameColour = {});
    void Clear();
};

class HudObjectivePopups {
public:
    void ShowStarted(uint64_t objectiveBit, std::string_view entryKey);
    void ShowCompleted(uint64_t objectiveBit, bool succeeded);
    void Hide();
};

// Arrows toward whoever hurt the player.
class DamageIndicatorPool {
public:
    void Show(Entity* attacker);
    void HideAll();
};

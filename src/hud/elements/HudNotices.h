#pragma once

#include "engine/ui/Rect.h"

#include <cstdint>
#include <deque>

namespace engine {
class Painter;
}

// Pictures and names of what the player has just taken, one after another; each picture gets smaller and fades.
class HudNoticeQueue {
public:
    void Push(int32_t item) { pending.push_back(item); }
    void Update();
    void Draw(engine::Painter& painter, bool richStyle) const;

    // The item whose picture is to be seen, or 0.
    int32_t CurrentItem() const { return isShown ? currentItem : 0; }

private:
    void DrawName(engine::Painter& painter, engine::Rect place) const;

    std::deque<int32_t> pending;
    float nextShowTime = 0;
    int32_t currentItem = 0;
    float age = 0; // in sixtieths of a real second
    bool isShown = false;
};

// How a talk goes: one sign for the answer of who was spoken to, another one for who speaks.
class HudMessageIndicator {
public:
    // The kind of the remark, 0 to 9.
    void Show(bool statusIcon, int32_t kind);
    void Hide() { status = speaker = {}; }
    void Draw(engine::Painter& painter, bool richStyle) const;

private:
    struct Sign {
        int32_t kind = 0;
        float shownAt = -100; // game time
        float Alpha() const;
    };
    Sign status, speaker;
};

// Reminds the player of his journal, from the fourth story step on.
class HudIconNotice {
public:
    void Advance();
    void Hide() { isShown = false; }
    bool IsShown() const { return isShown; }
    void Draw(engine::Painter& painter, bool richStyle) const;

private:
    int32_t steps = 0;
    bool isShown = false;
};

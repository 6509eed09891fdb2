#pragma once

#include <cstdint>
#include <deque>

namespace engine {
class Painter;
}

// Pictures of what the player has just taken, one after another; each gets smaller and fades.
class HudNoticeQueue {
public:
    // A picture number from 99 to 148.
    void Push(int32_t id) { pending.push_back(id); }
    void Update();
    void Draw(engine::Painter& painter, bool richStyle) const;

    int32_t CurrentId() const { return isShown ? currentId : 0; }

private:
    std::deque<int32_t> pending;
    float nextShowTime = 0;
    int32_t currentId = 99;
    float age = 0; // in sixtieths of a real second
    bool isShown = false;
};

// How a talk goes: one sign for the answer of who was spoken to, another one for who speaks.
class HudMessageIndicator {
public:
    // The kind of the remark, 0 to 9.
    void Show(bool statusIcon, int32_t kind);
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

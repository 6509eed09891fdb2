#pragma once

#include "engine/ui/Rect.h"
#include "entities/EntityRef.h"

#include <cstdint>
#include <deque>

struct PlayerRecord;
enum class SpeakerFace : int32_t;
enum class TalkSign : int32_t;

namespace engine {
class Painter;
}

// Pictures and names of what the player has just taken, one after another; each picture gets smaller and fades.
class HudTakenItems {
public:
    void Push(int32_t item) { pending.push_back(item); }
    void Update();
    void Draw(engine::Painter& painter) const;

    // The item whose picture is to be seen, or 0.
    int32_t CurrentItem() const { return isShown ? currentItem : 0; }
    // The name of what was taken last stays a little longer than its picture.
    static float NameAlpha(const PlayerRecord& record);

private:
    void DrawName(engine::Painter& painter, engine::Rect place) const;

    std::deque<int32_t> pending;
    float nextShowTime = 0;
    int32_t currentItem = 0;
    float age = 0; // in sixtieths of a real second
    bool isShown = false;
};

// How a talk goes: what the player has said, as a sign in a bubble, and the face of who speaks to him.
class HudTalkSigns {
public:
    void ShowWord(TalkSign sign);
    // Of whoever speaks; `attacker` is himself if he fights the player.
    void ShowFace(SpeakerFace shown, Entity* attacker);
    void Hide() { wordShownAt = faceShownAt = Never; }
    // The face of whoever fights the player goes when he has fallen or calmed down.
    void Update();
    void Draw(engine::Painter& painter) const;

private:
    static constexpr float Never = -100; // game time

    TalkSign word{};
    SpeakerFace face{};
    float wordShownAt = Never, faceShownAt = Never;
    bool isOfEnemy = false; // the face
    CharacterRef enemy;     // none when he is gone
};

// A small notebook below what the player has to do, whenever the story has got on. At its fourth step and the one after
// it one reads which key opens the journal.
class HudJournalReminder {
public:
    void Advance();
    void Hide() { shownUntil = 0; }
    bool IsShown() const;
    void Draw(engine::Painter& painter, float top) const;

private:
    int32_t steps = 0;
    float shownUntil = 0;
};

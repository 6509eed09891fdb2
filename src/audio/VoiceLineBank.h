#pragma once

#include <cstdint>

class Entity;

// Shows and plays the lines of a conversation at their times.
class CueScriptPlayer {
public:
    // The lines that go with the recording of a sound emitter, if there are any.
    void Start(Entity& emitter);
    void Advance(float seconds);
    void Reset();
};

// Everything characters can say.
class VoiceLineBank {
public:
    CueScriptPlayer cuePlayer;
    float exchangeTime = 0; // until then nobody else answers the player

    void ResetTimers(float time);
    // One of `count` lines of a category, from `first` on, that hasn't been said for a while.
    void SayLine(Entity& speaker, Entity* listener, int32_t category, int32_t first, int32_t count);
    void SayReply(Entity& speaker, Entity* listener, int32_t category, int32_t line);
    // The same of somebody who is dead already.
    void SayDeathLine(Entity& speaker, Entity* listener, int32_t category, int32_t first, int32_t count);
    float GetLastPlayed(int32_t category, int32_t line) const;
};

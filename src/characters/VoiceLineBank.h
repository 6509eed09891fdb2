#pragma once

// Shows and plays the lines of a conversation at their times.
class CueScriptPlayer {
public:
    void Advance(float seconds);
};

// Everything characters can say.
class VoiceLineBank {
public:
    CueScriptPlayer cuePlayer;

    void ResetTimers(float time);
};

#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class Entity;
class SoundInstance;
enum class StoryEvent : int32_t;

struct Cue {
    float time; // seconds from the beginning
    int32_t speaker;
};

enum class CueSource { Film, Emitter };

// The lines of a recording.
struct CueList {
    std::string_view recording; // without its folder
    CueSource source;           // played by anything else it has no lines
    std::vector<Cue> cues;
    StoryEvent event{}; // told as it begins, since saves forget what is being said

    // What a line is called in CueScriptTexts.
    std::string TextKey(size_t line) const;
    // One of those who speak lies dead in the level, and the story doesn't wait for their words.
    bool IsOfTheDead() const;
};
std::span<const CueList> AllCueLists(); // story/Recordings.cpp

// Shows the lines of a long recording at their times. Some recordings also bring the story on.
class CueScriptPlayer {
public:
    // Some recordings belong to camera points, the others to sound emitters; played by anything else they have no
    // lines.
    static const CueList* FindLines(int32_t kind, std::string_view recording);

    // The lines that go with the recording that a camera point or sound emitter has just started, if there are any. A
    // sound that is given stops when somebody who speaks dies.
    void Start(Entity& emitter, std::shared_ptr<SoundInstance> sound = {});
    // At most one line in each step.
    void Advance(float seconds);
    void Reset();

private:
    bool IsInterrupted();

    const CueList* current = nullptr;
    std::shared_ptr<SoundInstance> recording;
    float clock = 0;
    size_t next = 0;
};

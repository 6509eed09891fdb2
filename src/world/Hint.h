#pragma once

#include "entities/Entity.h"

#include <string>
#include <string_view>
#include <vector>

class Character;

namespace HintOption {
inline constexpr int32_t Again = 1; // each time that it begins to be so
inline constexpr int32_t ArmedPlayerOnly = 2;
inline constexpr int32_t NeedsWeapon = 4;  // he has to strike or shoot
inline constexpr int32_t BeforeDanger = 8; // a good moment to save the game
} // namespace HintOption

// What a level tells the player, in its boxes or everywhere, for as long as it is so: since something has used a label
// of its `from`, or since the level began, until something uses one of its `until`. A hint says what he has to do, and
// is a task once he has read it: then `until` means that he has done it, and `unless` that it has come to nothing, or
// that another text says it now. News say what there is to see, or what has happened: that is old after a while.
class Hint : public Entity {
public:
    Hint(int32_t kind, const MapKeys& keys);

    void Touch(Entity* other, const Contact&) override;
    void ListSaved(SavedFields& saved) override;

    // By something in the level: what is so may change.
    static void LabelUsed(std::string_view label);
    // What the player has read in this level and not done yet, the latest first.
    static std::vector<std::string_view> OpenTasks();
    // For his latest task, or for what he has just read.
    static bool NeedsWeapon();
    // For whoever tries something in vain: what is written where he stands, or else his latest task, unless he has only
    // just read it.
    static void TellAgain(const Character& player);

private:
    static constexpr float Never = -1;

    static std::vector<Hint*> All();
    // The tasks, the latest first.
    static std::vector<Hint*> AllOpen();
    void Tell() const;
    bool IsOldNews() const;
    bool IsTask() const;
    bool IsSo() const;
    bool IsRead() const { return readTime != Never; }
    void Begin();
    void End(bool isDone);

    std::vector<std::string> beginnings, endings, otherEndings;
    std::string lesson; // the control that it teaches
    float delayOfBeginning = 0;
    float startTime = Never, readTime = Never; // in the level
    bool isOver = false;                       // for good
};

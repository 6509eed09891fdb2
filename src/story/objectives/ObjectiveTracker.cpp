/*
 * Keeps each objective as one bit in three masks and tells the HUD about changes. Story events
 * come in through OnStoryEvent, which starts or completes an objective, unlocks an achievement or
 * sets a story flag. Starting sets the active bit; End clears it and records the bit in the
 * completed or failed mask. An objective has to be active to be completed or failed, so an end
 * reported before its start isn't recorded.
 */
#include "story/objectives/ObjectiveTracker.h"

#include "entities/Achievement.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/Objective.h"

#include <bit>
#include <fmt/format.h>

// Exactly one bit, and one of the known ones: 6 is refused even if 2 and 4 are both objectives.
static bool IsObjective(uint64_t id) {
    return std::has_single_bit(id) && id & Objective::All;
}
static void ShowStarted(uint64_t id) {
    // The text entry is named by bit number, not by mask value: id 8 gives "objective_3".
    const std::string entry = fmt::format("objective_{}", std::countr_zero(id));
    ShowInHud(News::ObjectiveStarted{id, entry});
}

void ObjectiveTracker::StartObjective(uint64_t id) {
    // One that is already active doesn't pop up twice. The other masks aren't asked, so a failed
    // or completed one can start again.
    if (IsActive(id) || !IsObjective(id)) return;
    masks.activeMask |= id;
    ShowStarted(id);
}

void ObjectiveTracker::End(uint64_t id, uint64_t& ended, bool succeeded) {
    if (!IsActive(id)) return;
    // Cleared before the check below, so a bit outside Objective::All still leaves the active
    // mask, but without a record or a popup.
    masks.activeMask &= ~id;
    if (!IsObjective(id)) return;
    ended |= id;
    ShowInHud(News::ObjectiveEnded{id, succeeded});
}

void ObjectiveTracker::CompleteObjective(uint64_t id) {
    constexpr uint64_t eitherWay =
        Objective::FindScout | Objective::TellDaliaOfScout; // one run can complete only one of them
    End(id, masks.completedMask, true);
    // If just FindScout is completed, `done` holds both bits, so the other isn't needed for the
    // achievement. The completed mask itself stays as it was.
    const uint64_t done = masks.completedMask | (masks.completedMask & eitherWay ? eitherWay : 0);
    if ((done & Objective::All) == Objective::All) UnlockedAchievements().UnlockAchievement(Achievement::AllObjectives);
}

void ObjectiveTracker::FailObjective(uint64_t id) {
    End(id, masks.failedMask, false);
}

void ObjectiveTracker::RestorePopups() {
    // Stops at the first bit that isn't in Objective::All, so the objectives must fill the bits
    // from 0 without a gap.
    for (uint64_t id = 1; id & Objective::All; id <<= 1)
        if (IsActive(id)) ShowStarted(id);
}

void ObjectiveTracker::ClearMasks() {
    // The completed mask is kept, because AllObjectives is counted across the parts of the story.
    masks.activeMask = masks.failedMask = 0;
    ShowInHud(News::ObjectivesHidden{});
}

void ObjectiveTracker::Reset() {
    ClearMasks();
    masks.completedMask = 0;
}

void ObjectiveTracker::OnStoryEvent(StoryEvent event) {
    switch (event) {
    case StoryEvent::None: return;
    case StoryEvent::VaultKeyMentioned: return StartObjective(Objective::FindVaultKey);
    case StoryEvent::BellsMentioned: return StartObjective(Objective::ExplainBells);
    case StoryEvent::BellsExplained:
        UnlockedAchievements().UnlockAchievement(Achievement::HeardBells);
        return CompleteObjective(Objective::ExplainBells);
    case StoryEvent::FuseMentioned: return Story().SetStoryFlag(CopperFlag::MillLacksFuse);
    case StoryEvent::FilmOfCopper: return UnlockedAchievements().UnlockAchievement(Achievement::SawFilmOfCopper);
    case StoryEvent::FilmOfDune: return UnlockedAchievements().UnlockAchievement(Achievement::SawFilmOfDune);
    case StoryEvent::FilmOfEmber: return UnlockedAchievements().UnlockAchievement(Achievement::SawFilmOfEmber);
    case StoryEvent::LastHallMentioned: return StartObjective(Objective::ReachLastHall);
    case StoryEvent::LastHallReached:
        UnlockedAchievements().UnlockAchievement(Achievement::ReachedLastHall);
        return CompleteObjective(Objective::ReachLastHall);
    case StoryEvent::GameFinished: return UnlockedAchievements().UnlockSkillCompletion();
    }
}

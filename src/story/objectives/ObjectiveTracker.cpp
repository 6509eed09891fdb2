#include "story/objectives/ObjectiveTracker.h"

#include "entities/GameState.h"
#include "story/objectives/Achievements.h"

#include <bit>
#include <fmt/format.h>

static constexpr uint64_t AllObjectives = 0x7FFFFFF;

static bool IsObjective(uint64_t id) {
    return std::has_single_bit(id) && id & AllObjectives;
}
static void ShowStarted(uint64_t id) {
    const std::string entry = fmt::format("objective_{}", std::countr_zero(id));
    ShowInHud({.kind = HudEventKind::ObjectiveStarted, .text = entry, .objective = id});
}

void ObjectiveTracker::StartObjective(uint64_t id) {
    if (IsActive(id) || !IsObjective(id)) return;
    masks.activeMask |= id;
    ShowStarted(id);
}

void ObjectiveTracker::End(uint64_t id, uint64_t& ended, bool succeeded) {
    if (!IsActive(id)) return;
    masks.activeMask &= ~id;
    if (!IsObjective(id)) return;
    ended |= id;
    ShowInHud({.kind = succeeded ? HudEventKind::ObjectiveCompleted : HudEventKind::ObjectiveFailed, .objective = id});
}

void ObjectiveTracker::CompleteObjective(uint64_t id) {
    constexpr uint64_t allCompletedAchievement = 0x200;
    constexpr uint64_t eitherWay = 0x200000 | 0x80000; // one run can complete only one of them
    End(id, masks.completedMask, true);
    const uint64_t done = masks.completedMask | (masks.completedMask & eitherWay ? eitherWay : 0);
    if ((done & AllObjectives) == AllObjectives) Awards().UnlockAchievement(allCompletedAchievement);
}

void ObjectiveTracker::FailObjective(uint64_t id) {
    End(id, masks.failedMask, false);
}

void ObjectiveTracker::RestorePopups() {
    for (uint64_t id = 1; id & AllObjectives; id <<= 1)
        if (IsActive(id)) ShowStarted(id);
}

void ObjectiveTracker::ClearMasks() {
    masks.activeMask = masks.failedMask = 0;
    ShowInHud({.kind = HudEventKind::ObjectivesHidden});
}

void ObjectiveTracker::Reset() {
    ClearMasks();
    masks.completedMask = 0;
}

void ObjectiveTracker::OnStoryEvent(int32_t event) {
    switch (event) {
    case 1: return StartObjective(0x100);
    case 2: return StartObjective(0x800);
    case 3: Awards().UnlockAchievement(0x4000); return CompleteObjective(0x800);
    case 4: return Awards().UnlockAchievement(0x20000);
    case 5: return Awards().UnlockAchievement(0x80000);
    case 6: return Awards().UnlockAchievement(0x200000);
    case 7: return StartObjective(0x4000000);
    case 8: Awards().UnlockAchievement(0x2000000); return CompleteObjective(0x4000000);
    case 9: return Awards().UnlockSkillCompletion();
    }
}

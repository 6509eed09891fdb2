/*
 * Each method hands its qualified name to Unbuilt, and a single one to NoteUnbuilt, without
 * touching its arguments or any state. Those with a result give its type as the template argument
 * and return what comes back, apart from RunNpcReactionHookA, which answers by itself. The strings
 * are plain text that the compiler can't compare with the methods, so both must be renamed
 * together.
 */
#include "objects/story/StoryScripts.h"

#include "foundation/Unbuilt.h"

// A span refers to lines stored elsewhere and lets the caller write to them, so that storage has
// to outlive its use.
std::span<StoryLine> StoryScripts::GetVariantFlags() {
    return Unbuilt<std::span<StoryLine>>("StoryScripts::GetVariantFlags");
}
void StoryScripts::ResetFlags() {
    Unbuilt("StoryScripts::ResetFlags");
}
void StoryScripts::AssignCharacter(Entity&, int32_t) {
    Unbuilt("StoryScripts::AssignCharacter");
}
// The flag is a mask and not a bit number: StoryWatcher160 passes 0x20, next to the masks it tests
// in the player's storyFlags.
void StoryScripts::SetStoryFlag(Entity&, int32_t) {
    Unbuilt("StoryScripts::SetStoryFlag");
}
void StoryScripts::RunKilledHook(Entity&) {
    Unbuilt("StoryScripts::RunKilledHook");
}
// The answer is fixed: true leaves the player's words to the caller, as false would mean that the
// story has taken them over.
bool StoryScripts::RunNpcReactionHookA(Entity&, Entity&) {
    NoteUnbuilt("StoryScripts::RunNpcReactionHookA");
    return true;
}
void StoryScripts::RunNpcReactionHookB(Entity&, Entity&) {
    Unbuilt("StoryScripts::RunNpcReactionHookB");
}

void StoryScripts::RunKeyItemHook(int32_t, Entity&) {
    Unbuilt("StoryScripts::RunKeyItemHook");
}

// The target is a pointer, unlike the player, so a caller can pass null when there is none.
void StoryScripts::RunInteractHook(Entity&, Entity*, int32_t) {
    Unbuilt("StoryScripts::RunInteractHook");
}

void StoryScripts::RunPlayerCommandHookA(Entity&, int32_t) {
    Unbuilt("StoryScripts::RunPlayerCommandHookA");
}

void StoryScripts::RunPlayerCommandHookB(Entity&, ActorRelation&) {
    Unbuilt("StoryScripts::RunPlayerCommandHookB");
}

bool StoryScripts::RunNpcReactionHookC(Entity&, Entity&) {
    return Unbuilt<bool>("StoryScripts::RunNpcReactionHookC");
}

// The talk methods from here to PlayerTalkChapter6B share one signature. A caller that picks the
// wrong one still compiles, so chapter and letter need care.
void StoryScripts::PlayerTalkChapter1A(Entity&, Entity&, int32_t) {
    Unbuilt("StoryScripts::PlayerTalkChapter1A");
}

void StoryScripts::PlayerTalkChapter1B(Entity&, Entity&, int32_t) {
    Unbuilt("StoryScripts::PlayerTalkChapter1B");
}

void StoryScripts::PlayerTalkChapter1C(Entity&, Entity&, int32_t) {
    Unbuilt("StoryScripts::PlayerTalkChapter1C");
}

void StoryScripts::PlayerTalkChapter1D(Entity&, Entity&, int32_t) {
    Unbuilt("StoryScripts::PlayerTalkChapter1D");
}

void StoryScripts::PlayerTalkChapter2A(Entity&, Entity&, int32_t) {
    Unbuilt("StoryScripts::PlayerTalkChapter2A");
}

void StoryScripts::PlayerTalkChapter2B(Entity&, Entity&, int32_t) {
    Unbuilt("StoryScripts::PlayerTalkChapter2B");
}

void StoryScripts::PlayerTalkChapter2C(Entity&, Entity&, int32_t) {
    Unbuilt("StoryScripts::PlayerTalkChapter2C");
}

void StoryScripts::PlayerTalkChapter3A(Entity&, Entity&, int32_t) {
    Unbuilt("StoryScripts::PlayerTalkChapter3A");
}

void StoryScripts::PlayerTalkChapter4A(Entity&, Entity&, int32_t) {
    Unbuilt("StoryScripts::PlayerTalkChapter4A");
}

void StoryScripts::PlayerTalkChapter6A(Entity&, Entity&, int32_t) {
    Unbuilt("StoryScripts::PlayerTalkChapter6A");
}

void StoryScripts::PlayerTalkChapter6B(Entity&, Entity&, int32_t) {
    Unbuilt("StoryScripts::PlayerTalkChapter6B");
}

void StoryScripts::CompleteChapterStep() {
    Unbuilt("StoryScripts::CompleteChapterStep");
}

bool StoryScripts::Chapter1TriggerAction(Entity&, Entity&) {
    return Unbuilt<bool>("StoryScripts::Chapter1TriggerAction");
}

// Callers have to test for null before they use the result, as the call point, StoryWatcher160 and
// RuntimeEntity274 do. The call point asks anew at every call instead of keeping the pointer.
Entity* StoryScripts::FindCharacter(int32_t) const {
    return Unbuilt<Entity*>("StoryScripts::FindCharacter");
}

// Static, so subtitles can ask without a StoryScripts object. The view owns no text, which must
// therefore live longer than the call.
std::string_view StoryScripts::DisplayName(int32_t) {
    return Unbuilt<std::string_view>("StoryScripts::DisplayName");
}

void StoryScripts::ResolveCharacterName(Entity&) {
    Unbuilt("StoryScripts::ResolveCharacterName");
}

void StoryScripts::RunMonsterSpawnHook(Entity&) {
    Unbuilt("StoryScripts::RunMonsterSpawnHook");
}

bool StoryScripts::RunActorPairHook(Entity&, Entity&, ActorRelation&) {
    return Unbuilt<bool>("StoryScripts::RunActorPairHook");
}

bool StoryScripts::RunTargetHook(Entity&, Entity&, int32_t) {
    return Unbuilt<bool>("StoryScripts::RunTargetHook");
}

void StoryScripts::RunNpcFrameEventHook(Entity&) {
    Unbuilt("StoryScripts::RunNpcFrameEventHook");
}

// Both the other and the activator can be null, the character can't.
bool StoryScripts::RunNpcDeathOrUseHook(Entity&, Entity*, Entity*) {
    return Unbuilt<bool>("StoryScripts::RunNpcDeathOrUseHook");
}
void StoryScripts::RunNpcAiRoutineHook(Entity&) {
    Unbuilt("StoryScripts::RunNpcAiRoutineHook");
}
void StoryScripts::Chapter1NpcSpawnAction(Entity&) {
    Unbuilt("StoryScripts::Chapter1NpcSpawnAction");
}
// The step is a view of the caller's text: whoever wants it after the call has to copy it.
void StoryScripts::RunSequenceStepHook(Entity&, std::string_view) {
    Unbuilt("StoryScripts::RunSequenceStepHook");
}
void StoryScripts::RunFigureTouchHook(Entity&, Entity&) {
    Unbuilt("StoryScripts::RunFigureTouchHook");
}

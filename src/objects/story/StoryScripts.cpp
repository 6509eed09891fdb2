#include "objects/story/StoryScripts.h"

#include "foundation/Unbuilt.h"

void StoryScripts::ResetFlags() {
    Unbuilt("StoryScripts::ResetFlags");
}
void StoryScripts::AssignCharacter(Entity&, int32_t) {
    Unbuilt("StoryScripts::AssignCharacter");
}
void StoryScripts::SetStoryFlag(Entity&, int32_t) {
    Unbuilt("StoryScripts::SetStoryFlag");
}
void StoryScripts::RunKilledHook(Entity&) {
    Unbuilt("StoryScripts::RunKilledHook");
}
void StoryScripts::RunNpcReactionHookA(Entity&, Entity&) {
    Unbuilt("StoryScripts::RunNpcReactionHookA");
}
void StoryScripts::RunNpcReactionHookB(Entity&, Entity&) {
    Unbuilt("StoryScripts::RunNpcReactionHookB");
}

void StoryScripts::CompleteChapterStep() {
    Unbuilt("StoryScripts::CompleteChapterStep");
}

bool StoryScripts::Chapter1TriggerAction(Entity&, Entity&) {
    return Unbuilt<bool>("StoryScripts::Chapter1TriggerAction");
}

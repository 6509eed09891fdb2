/*
 * Both methods report their names to Unbuilt, without reading entity or number.
 */
#include "characters/StoryScripts.h"

#include "foundation/Unbuilt.h"

void StoryScripts::ResetFlags() {
    Unbuilt("StoryScripts::ResetFlags");
}
void StoryScripts::AssignCharacter(Entity&, int32_t) {
    Unbuilt("StoryScripts::AssignCharacter");
}

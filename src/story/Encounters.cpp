/*
 * Sets characters on the player or on one another, or sends them running to a place. RunToShelter
 * picks the place and leaves the running to RunTo, while SendHelpersAgainst makes two helpers
 * hostile but leaves their chase to the caller. The DrawsRunners flag on a place tells
 * RunToShelter that somebody was sent there before.
 */
#include "story/Encounters.h"

#include "characters/quarrels/CharacterQuarrels.h"
#include "characters/quarrels/Fighting.h"
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/Storyteller.h"
#include "story/StoryVoices.h"
#include "world/EntitySearch.h"
#include "world/physics/Pose.h"
#include "world/speech/VoiceLineBank.h"

bool GuardPlace(Character& character, Character& player) {
    if (!character.enemy) {
        const bool isTheirPlace = player.territory.side == character.side;
        if (!isTheirPlace || Distance(character.position, player.position) > Character::ThreatDistance) return true;
        MakeHostile(character, player);
        StartChase(character, player);
    }
    character.walk.target = nullptr;
    return false;
}

void RunTo(Character& character, Entity& place) {
    place.stateFlags |= StateFlag::DrawsRunners;
    character.walk.target = &place;
    character.gait.hurries = character.walk.isErrand = true;
    StartRole(character, MoveRole::Run);
}

void RunToShelter(Character& character, Character& player, int32_t shelterKind) {
    // Also the distance a shelter must exceed: of three that are 300, 500 and 700 away the first
    // is skipped and the last is chosen. With none beyond 384 he doesn't run.
    float best = 384;
    Entity* farthest = nullptr;
    for (Entity* place : EntitiesOfKind(shelterKind)) {
        const float away = Distance(place->position, character.position);
        if (away <= best) continue;
        best = away;
        farthest = place;
    }
    if (!farthest || !character.standingOn) return;
    // Read before RunTo sets the flag, so that the first to run calls for help and later ones keep
    // quiet.
    const bool isTaken = farthest->stateFlags & StateFlag::DrawsRunners;
    if (!isTaken) VoiceLines().Say(character, &player, Saying::CallsForHelp);
    RunTo(character, *farthest);
}

void SendHelpersAgainst(Character& victim) {
    for (int32_t person : {Person::Hagen, Person::Ruul}) {
        Character* helper = Story().FindCharacter(person);
        if (!helper) continue;
        helper->reaction.delay = 0; // that was for the quarrels of others
        MakeHostile(*helper, victim);
    }
}

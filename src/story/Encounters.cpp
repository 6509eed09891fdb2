#include "story/Encounters.h"

#include "characters/decisions/Hostility.h"
#include "characters/decisions/MonsterReactions.h"
#include "entities/CharacterNames.h"
#include "entities/Entity.h"
#include "entities/Storyteller.h"
#include "world/EntitySearch.h"
#include "world/physics/Pose.h"
#include "world/speech/VoiceCategories.h"
#include "world/speech/VoiceLineBank.h"

bool GuardPlace(Entity& character, Entity& player) {
    constexpr float armsLength = 200;
    if (!character.enemy) {
        const bool isTheirPlace = player.zoneNumber == character.team;
        if (!isTheirPlace || Distance(character.position, player.position) > armsLength) return true;
        Quarrels().MakeHostile(character, player);
        Reactions().StartChase(character, player);
    }
    character.walkTarget = nullptr;
    return false;
}

void RunToShelter(Entity& character, Entity& player, int32_t shelterKind) {
    constexpr int32_t callForHelp = 25;
    float best = 384;
    Entity* farthest = nullptr;
    for (Entity* place : EntitiesOfKind(shelterKind)) {
        const float away = Distance(place->position, character.position);
        if (away <= best) continue;
        best = away;
        farthest = place;
    }
    if (!farthest || !character.standingOn) return;
    int32_t& taken = farthest->actorState.flags;
    if (!(taken & ActorFlag::TakenAsGoal)) VoiceLines().SayReply(character, &player, Saying::Challenge, callForHelp);
    taken |= ActorFlag::TakenAsGoal;
    character.walkTarget = farthest;
    character.actorState.flags |= ActorFlag::Hurries | ActorFlag::HasGoal;
    StartRole(character, MoveRole::Run);
}

void SendHelpersAgainst(Entity& victim) {
    for (int32_t person : {Person::Hagen, Person::Ruul})
        if (Entity* helper = Story().FindCharacter(person)) Quarrels().MakeHostile(*helper, victim);
}

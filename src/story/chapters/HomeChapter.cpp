/*
 * Lets Nadir open the conversation when the player first comes near, and hides weapons on home
 * levels. Meet borrows AnswerPlayer both to speak and to find out whether this is the right
 * person.
 */
#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/LevelRecord.h"
#include "foundation/Vector.h"
#include "story/chapters/Chapters.h"
#include "story/StoryTalk.h"
#include "world/CharacterRelations.h"
#include "world/physics/Pose.h"

bool HomeChapter::AnswerPlayer(Character& character) {
    if (character.person != Person::Nadir) return false;
    StoryTalk(character).SayInTurn(Saying::NadirIsAtHome);
    return true;
}

void HomeChapter::Prepare(Character& character) {
    if (Level().isHome) HideWeapons(character); // a level without a chapter is here, too
}

// He speaks first, and comes along through the garden.
bool HomeChapter::Meet(Character& character, Character& other, Relation& relation) {
    constexpr float closeBy = 300;
    const bool isWelcome = other.isPlayer && relation.talkStep == 0;
    // At exactly 300 he is still too far away, and a relation whose talkStep has moved on is not
    // greeted again.
    if (!isWelcome || Distance(character.position, other.position) >= closeBy) return false;
    if (AnswerPlayer(character)) character.leader = &other;
    return false;
}

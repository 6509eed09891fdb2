#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "foundation/Vector.h"
#include "story/chapters/Chapters.h"
#include "story/StoryTalk.h"
#include "world/CharacterRelations.h"

bool HomeChapter::AnswerPlayer(Character& character) {
    if (character.person != Person::Nadir) return false;
    StoryTalk(character).SayInTurn(Saying::NadirIsAtHome);
    return true;
}

// He speaks first.
bool HomeChapter::Meet(Character& character, Character& other, Relation& relation) {
    constexpr float closeBy = 300;
    const bool isWelcome = other.isPlayer && relation.talkStep == 0;
    if (isWelcome && Distance(character.position, other.position) < closeBy) AnswerPlayer(character);
    return false;
}

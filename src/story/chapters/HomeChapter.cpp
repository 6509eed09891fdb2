#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "story/chapters/Chapters.h"
#include "story/StoryTalk.h"

bool HomeChapter::AnswerPlayer(Character& character) {
    if (character.person != Person::Nadir) return false;
    StoryTalk(character).SayInTurn(Saying::NadirIsAtHome);
    return true;
}

#pragma once

#include <cstdint>
#include <string_view>

class Entity;
class StoryTalk;
struct ActorRelation;

// What the chapters make of what happens. An answer of true means that the story has dealt with it.

// Character 18 sells the way through a locked door, in every chapter but the fifth (GuideOffer.cpp).
bool TalkOfGuide(const StoryTalk& talk, int32_t chapter);
// He remembers insults when he has made his offer.
void OffendGuide(const Entity& player, ActorRelation& relation, int32_t chapter);

namespace Chapter1 {
// Chapter1Talk.cpp
bool Greet(const StoryTalk& talk);
bool FaceOffender(const StoryTalk& talk);
// Chapter1Relations.cpp
bool MeetPair(Entity& character, Entity& other, ActorRelation& relation);
void TouchFigure(const Entity& toucher);
// Chapter1Scenes.cpp
void PlayStep(Entity& character, std::string_view step);
bool GoToTheDead(Entity& character, Entity* other);
} // namespace Chapter1

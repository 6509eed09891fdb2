#pragma once

#include <cstdint>
#include <span>
#include <string_view>

class Entity;
class StoryTalk;
struct ActorRelation;

// What the chapters make of what happens. An answer of true means that the story has dealt with it, except in
// `UseCharacter`: there it means that the player's words have their usual effect.

// Guide Merrow sells the way through a locked door, in every chapter but the fifth (GuideOffer.cpp).
bool TalkOfGuide(const StoryTalk& talk, int32_t chapter);
// He remembers insults when he has made his offer.
void OffendGuide(const Entity& player, ActorRelation& relation, int32_t chapter);

// Companions whom the player sends to a locked door (CompanionOrders.cpp).
struct DoorOpener {
    int32_t person;
    bool hidesWeapons;
};
void SendToDoor(Entity& player, const Entity& pointedAt, std::string_view label, std::span<const DoorOpener> openers);
// He stands where the door's target is.
bool HasArrived(const Entity& character);
void UseByLabel(std::string_view label, Entity& user);

namespace Chapter1 {
// Chapter1Talk.cpp
bool Greet(const StoryTalk& talk);
bool FaceOffender(const StoryTalk& talk);
bool UseCharacter(const StoryTalk& talk);
// Chapter1Relations.cpp
bool MeetPair(Entity& character, Entity& other, ActorRelation& relation);
void TouchFigure(const Entity& toucher);
// Chapter1Scenes.cpp
void PlayStep(Entity& character, std::string_view step);
bool GoToTheDead(Entity& character, Entity* other);
} // namespace Chapter1

namespace Chapter2 {
// Chapter2Talk.cpp
bool Greet(const StoryTalk& talk);
bool FaceOffender(const StoryTalk& talk);
bool MeetPair(Entity& character, Entity& other, const ActorRelation& relation);
// Chapter2Companions.cpp
bool UseCharacter(const StoryTalk& talk);
void PointAt(Entity& player, const Entity& target);
void Arrive(Entity& character);
void ActAtTarget(Entity& character);
void RememberDead(const Entity& victim);
void OpenWithoutOpeners(Entity& player);
} // namespace Chapter2

namespace Chapter3 {
bool Greet(const StoryTalk& talk);
bool FaceOffender(const StoryTalk& talk);
bool MeetPair(Entity& character, Entity& other);
bool UseCharacter(const StoryTalk& talk);
void RememberDead(const Entity& victim);
} // namespace Chapter3

namespace Chapter4 {
// Chapter4Talk.cpp
bool Greet(const StoryTalk& talk);
bool FaceOffender(const StoryTalk& talk);
bool MeetPair(Entity& character, Entity& other, ActorRelation& relation);
// Chapter4Companion.cpp
bool UseCharacter(const StoryTalk& talk);
void TakeLeave(Entity& volume, const Entity& toucher);
void PointAt(Entity& player, const Entity& target);
void Arrive(Entity& character);
void ActAtTarget(Entity& character);
void RememberDead(const Entity& victim);
} // namespace Chapter4

namespace Chapter5 {
bool Greet(const StoryTalk& talk);
bool FaceOffender(const StoryTalk& talk);
} // namespace Chapter5

namespace Chapter6 {
bool Greet(const StoryTalk& talk);
bool FaceOffender(const StoryTalk& talk);
bool MeetPair(Entity& character, Entity& other);
bool UseCharacter(const StoryTalk& talk);
void RememberDead(const Entity& victim);
} // namespace Chapter6

#pragma once

class Character;
class Entity;

// What characters do that stand about.

// Faces its enemy, or where he may come from: not the wall between them.
void WatchFor(Character& character, const Entity& enemy);
// What sets it going when nothing holds it up (SettingOff.cpp).
void DecideWhileStanding(Character& character);
bool ShouldFollow(const Character& character, const Entity& leader);
void StartRunOrLowMove(Character& character);

#pragma once

class Entity;

// Somebody who has fallen comes to lie along the floor, on a stair or a slope too. Where part of him would hang over a
// ledge or stick in a wall, he slides and turns as little as it takes.
void BedOnFloor(Entity& body);
// From then on it stays with what it lies on, wherever that goes,
bool LiesForGood(const Entity& entity);
// and falls on when that is gone.
void LetFall(Entity& body);

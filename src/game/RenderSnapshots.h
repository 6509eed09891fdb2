#pragma once

class Entity;

// What the picture needs to blend between two states of an entity: taken before each step, and finished after it.
void BeginSnapshot(Entity& entity);
void FinishSnapshot(Entity& entity);
// Before the first step of a level: where it stands, and not on its way there.
void ShowInPlace(Entity& entity);

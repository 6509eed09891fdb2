#pragma once

class Entity;

// What the picture needs to blend between two states of an entity: taken before each step, and finished after it.
void BeginSnapshot(Entity& entity);
void FinishSnapshot(Entity& entity);

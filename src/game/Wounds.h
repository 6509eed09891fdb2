#pragma once

class Entity;

// What fire, wounds and time do to a character or the player in each step.
void StepWounds(Entity& entity);

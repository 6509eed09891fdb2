#pragma once

class Character;

// What fire, wounds and time do to a character or the player in each step.
void StepWounds(Character& character);

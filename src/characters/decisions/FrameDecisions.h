#pragma once

class Character;

// What the frames of a move do with the distance they come with; Decision:: has the same names.

void Stand(Character& character, float distance);
void Idle(Character& character);
void FaceEnemy(Character& character, float distance);
void Approach(Character& character, float distance);
void Strafe(Character& character, float distance);
void Burn(Character& character, float distance);
void StepFacing(Character& character, float distance);
void Go(Character& character, float distance);
void StepFacingEnemy(Character& character, float distance);
void GoToTarget(Character& character, float distance);
void Stroll(Character& character, float distance);

// In a frame of a landing: waits for the ground, and feels a long fall.
void CheckLanding(Character& character);

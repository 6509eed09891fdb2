#pragma once

class Character;

// What follows a move that has played out.

void EndActionResume(Character& character);
void EndActionReconsider(Character& character);
void EndActionSettleCorpse(Character& character); // Corpse.cpp
void StandOnGround(Character& character);
void RunOrCrouch(Character& character);
void ChooseFollowMove(Character& character);

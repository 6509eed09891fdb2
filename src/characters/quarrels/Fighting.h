#pragma once

class Character;

// How characters take notice of the player, of shots and of attacks, and keep up a fight.

// Once a step, before any entity runs: who sees its enemy, and who has just lost it.
void StepAwareness();

void StartChase(Character& character, Character& enemy);
// Sends a character to its point, or uses those that a dead one won't come to any more. True when a living one is on
// its way.
bool SendToCombatPoint(Character& character);
// Who hurts a character becomes its enemy, if it was meant.
void RetaliateAgainst(Character& character, Character& attacker);

// True when the character has begun to attack. Otherwise it may have run or turned, to attack later.
bool TryAttack(Character& character);
// Also who only cowered before a weapon is a fighter from then on.
bool BeginAttack(Character& character);
// In each frame that fires: whether the attack may go on. Otherwise the character does something else already.
bool MaintainAttack(Character& character);

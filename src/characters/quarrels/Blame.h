#pragma once

class Character;

// What the player does to people, and who holds it against him. Guards, townspeople, hired men and the story ask here.

// Of no side, and no bold man with a gun. Whoever shoots such people is a murderer, and no friend helps him.
bool IsTownsman(const Character& person);

// Others than the witness's people hunt him, or did so many seconds ago. What flies about then was meant for them, and
// is no reason to join them.
bool PlayerDefendsHimself(const Character& witness, float memory = 2);
// So it was when he hit this friend or townsman, who lets it pass.
bool IsAccident(const Character& victim);

// The player has hurt or killed somebody. True if it was a crime: then the victim, and those of his kind who see it,
// want nothing to do with him any more, and one of them says so.
bool JudgeDeed(Character& victim);
// Has no friendly word for the player, no errand, and asks him for more money.
bool BlamesPlayer(const Character& person);
// Seconds until he feels safe again after a shot: more once he has seen the player shoot at people.
float TimeToCalm(const Character& person);
// He does from now on, and leaves him. False if he did before.
bool TurnFromPlayer(Character& person);
// Tells the player what he has seen, or heard, and that once. False when there is nothing to say.
bool SpeakOfDeeds(Character& person);

#pragma once

class Character;

// Whom an idle character talks to (TalkPartner.cpp).
bool FindTalkPartner(Character& character);
// Says what the character has to say to its talk partner.
void Talk(Character& character);

#pragma once

#include <string>

class PlayerEntity;

// Tells the player what he can do with what is before him, and with himself when he steers somebody or is dead. Once a
// frame, before his input is read.
void UpdateInteractionPrompt();

// Who or what a dead player reads that has killed him; empty if nothing did.
std::string NameOfKiller(const PlayerEntity& player);

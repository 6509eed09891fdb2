#pragma once

// Tells the player what he can do with what is before him, and with himself when he steers somebody or is dead. Once a
// frame, before his input is read.
void UpdateInteractionPrompt();

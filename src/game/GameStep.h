#pragma once

// One fixed step of the current level.
void RunLevelStep();

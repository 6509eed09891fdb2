#pragma once

#include "engine/Routine.h"

// Into the data folder, without the HUD.
engine::Routine TakeScreenshot();

#pragma once

#include "entities/ProfileRecord.h"

// A new one when there is none yet, or it can't be read.
ProfileRecord LoadProfile();
// On a thread of its own: a slow disk holds nobody up.
void SaveProfile(const ProfileRecord& profile);
void WaitForProfile();

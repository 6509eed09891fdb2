#pragma once

#include "entities/ProfileRecord.h"

// A new one when there is none yet, or it can't be read.
ProfileRecord LoadProfile();
void SaveProfile(const ProfileRecord& profile);

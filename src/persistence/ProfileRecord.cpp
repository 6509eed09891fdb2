/*
 * Hands the name of each ProfileRecord method to Unbuilt; LoadOrCreate returns what that gives.
 */
#include "persistence/ProfileRecord.h"

#include "foundation/Unbuilt.h"

ProfileRecord ProfileRecord::LoadOrCreate() {
    return Unbuilt<ProfileRecord>("ProfileRecord::LoadOrCreate");
}
void ProfileRecord::Save() const {
    Unbuilt("ProfileRecord::Save");
}

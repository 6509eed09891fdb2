/*
 * Both methods report their names to Unbuilt and leave the times unread.
 */
#include "characters/VoiceLineBank.h"

#include "foundation/Unbuilt.h"

void CueScriptPlayer::Advance(float) {
    Unbuilt("CueScriptPlayer::Advance");
}
void VoiceLineBank::ResetTimers(float) {
    Unbuilt("VoiceLineBank::ResetTimers");
}

/*
 * The methods of the cue player and of the bank report their own qualified names to Unbuilt.
 * Speakers, listeners and line numbers go unread, and exchangeTime and cuePlayer are not touched.
 */
#include "audio/VoiceLineBank.h"

#include "foundation/Unbuilt.h"

void CueScriptPlayer::Advance(float) {
    Unbuilt("CueScriptPlayer::Advance");
}
void CueScriptPlayer::Reset() {
    Unbuilt("CueScriptPlayer::Reset");
}
void VoiceLineBank::ResetTimers(float) {
    Unbuilt("VoiceLineBank::ResetTimers");
}
void VoiceLineBank::SayLine(Entity&, Entity*, int32_t, int32_t, int32_t) {
    Unbuilt("VoiceLineBank::SayLine");
}
void VoiceLineBank::SayReply(Entity&, Entity*, int32_t, int32_t) {
    Unbuilt("VoiceLineBank::SayReply");
}
// Only this method returns something, the float that Unbuilt gives.
float VoiceLineBank::GetLastPlayed(int32_t, int32_t) const {
    return Unbuilt<float>("VoiceLineBank::GetLastPlayed");
}

void CueScriptPlayer::Start(Entity&) {
    Unbuilt("CueScriptPlayer::Start");
}

void VoiceLineBank::SayDeathLine(Entity&, Entity*, int32_t, int32_t, int32_t) {
    Unbuilt("VoiceLineBank::SayDeathLine");
}

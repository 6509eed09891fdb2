/*
 * The methods report their own qualified names, and no argument is read. The getters for the
 * entity and the timeline return what Unbuilt gives for their type.
 */
#include "audio/SoundInstance.h"

#include "foundation/Unbuilt.h"

SoundPlaybackState SoundInstance::GetPlaybackState() {
    NoteUnbuilt("SoundInstance::GetPlaybackState");
    // Stopped is named outright because Playing is 0: a zeroed state would tell a caller who waits
    // for the end that the sound still runs.
    return SoundPlaybackState::Stopped;
}
void SoundInstance::Stop() {
    Unbuilt("SoundInstance::Stop");
}
void SoundInstance::SetVolume(float) {
    Unbuilt("SoundInstance::SetVolume");
}
void SoundInstance::SetMaxDistance(float) {
    Unbuilt("SoundInstance::SetMaxDistance");
}
void SoundInstance::AttachToEntity(Entity*) {
    Unbuilt("SoundInstance::AttachToEntity");
}
Entity* SoundInstance::GetAttachedEntity() const {
    return Unbuilt<Entity*>("SoundInstance::GetAttachedEntity");
}
int32_t SoundInstance::GetTimelinePosition() const {
    return Unbuilt<int32_t>("SoundInstance::GetTimelinePosition");
}
void SoundInstance::SetTimelinePosition(int32_t) {
    Unbuilt("SoundInstance::SetTimelinePosition");
}

/*
 * Every method hands its own qualified name to Unbuilt and does nothing else. The parameters have
 * no names because no body reads them, so neither the event nor its place or volume changes the
 * outcome. No state is kept between calls, and no method here relies on another having run first.
 */
#include "audio/SoundSystem.h"

#include "audio/SoundInstance.h"
#include "foundation/Unbuilt.h"

// The type given to Unbuilt is the declared return type. Whoever changes one has to change the
// other, here and in the other methods that return a value.
std::shared_ptr<SoundInstance> SoundSystem::StartSoundAtEntity(SoundEventId, Entity*, int32_t, float, float) {
    return Unbuilt<std::shared_ptr<SoundInstance>>("SoundSystem::StartSoundAtEntity");
}
std::shared_ptr<SoundInstance> SoundSystem::StartSoundAtPosition(SoundEventId, Vector3, int32_t, float, float) {
    return Unbuilt<std::shared_ptr<SoundInstance>>("SoundSystem::StartSoundAtPosition");
}
void SoundSystem::Play2DInstance(SoundEventId) {
    Unbuilt("SoundSystem::Play2DInstance");
}
void SoundSystem::PauseInstance(bool) {
    Unbuilt("SoundSystem::PauseInstance");
}
void SoundSystem::ReleaseInstance() {
    Unbuilt("SoundSystem::ReleaseInstance");
}
bool SoundSystem::Is2DPlaying() const {
    return Unbuilt<bool>("SoundSystem::Is2DPlaying");
}
void SoundSystem::Stop2D() {
    Unbuilt("SoundSystem::Stop2D");
}
void SoundSystem::PauseBus(bool) {
    Unbuilt("SoundSystem::PauseBus");
}
void SoundSystem::SetGlobalParameter(float) {
    Unbuilt("SoundSystem::SetGlobalParameter");
}
float SoundSystem::GetGlobalParameter() const {
    return Unbuilt<float>("SoundSystem::GetGlobalParameter");
}
void SoundSystem::PreloadSampleData(SoundEventId) {
    Unbuilt("SoundSystem::PreloadSampleData");
}
void SoundSystem::StopAll() {
    Unbuilt("SoundSystem::StopAll");
}
void SoundSystem::RunFrameUpdate() {
    Unbuilt("SoundSystem::RunFrameUpdate");
}
void SoundSystem::NotifyLevelChanged() {
    Unbuilt("SoundSystem::NotifyLevelChanged");
}
void SoundSystem::SetVolumes(const VolumeSettings&) {
    Unbuilt("SoundSystem::SetVolumes");
}

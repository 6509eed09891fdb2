#include "engine/VideoPlayer.h"

#include "engine/Resources.h"
#include "engine/Time.h"

#include <algorithm>
#include <nlohmann/json.hpp>

namespace engine {

void VideoPlayer::Prepare() {
    Stop();
    length = 0;
    error.clear();
    auto file = Resources::ReadFile(clip + ".json");
    if (!file) {
        error = clip + ": there is no such video";
        return;
    }
    try {
        length = nlohmann::json::parse(*file).at("seconds");
        if (!(length > 0)) error = clip + ": the video has no length";
    } catch (const nlohmann::json::exception& damage) {
        error = clip + ": " + damage.what();
    }
}

void VideoPlayer::Play() {
    if (!IsPrepared()) Prepare();
    playing = IsPrepared();
}

void VideoPlayer::Stop() {
    playing = false;
    time = 0;
}

void VideoPlayer::SetTime(double seconds) {
    time = std::clamp(seconds, 0.0, length);
    seekCompleted(*this);
}

void VideoPlayer::Update() {
    if (!playing) return;
    time += engine::Time::UnscaledDeltaTime();
    if (time >= length) Stop();
}

} // namespace engine

#include "world/speech/CueScriptPlayer.h"

#include "entities/CharacterNames.h"
#include "entities/Entity.h"
#include "entities/GameState.h"
#include "entities/StoryHooks.h"
#include "foundation/Numbers.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <fmt/format.h>
#include <string_view>
#include <vector>

struct Cue {
    float time; // seconds from the beginning
    int32_t speaker;
};

struct CueList {
    std::string_view recording;
    int32_t startEvent, endEvent; // of the story; 0: none
    std::vector<Cue> cues;
};

namespace {

constexpr size_t ForEmitters = 14; // the lists before are for camera points
constexpr size_t Announcement = 27;

// clang-format off
const std::vector<CueList> Lists{
        {"grpa/r00", 0, 1, {{2.3f, 105}, {5.3f, 106}, {8.1f, 105}, {10.5f, 106}, {13.1f, 106}, {16.8f, 105}}},
        {"grpa/r01", 0, 2, {{0, 52}, {1.9f, 52}, {6, 101}, {7.4f, 101}}},
        {"grpa/r02", 0, 0, {{0.4f, 21}, {4.4f, 21}, {7.5f, 22}}},
        {"grpa/r03", 0, 0, {{0.8f, 101}}},
        {"grpa/r04", 0, 0, {{0.5f, 103}, {3, 102}, {7.3f, 104}, {8.6f, 102}, {9.2f, 103}, {10.4f, 102}, {14.1f,
     103}, {15.8f, 102}, {16.6f, 103}, {18.8f, 102}, {19.8f, 103}, {21.6f, 103}}},
        {"grpa/r05", 0, 0, {{0, 101}, {1.6f, 101}}},
        {"grpa/r06", 0, 0, {{4.6f, 50}, {5.9f, 97}, {7.1f, 50}, {10.1f, 97}, {13.4f, 50}, {15, 97}, {18.5f, 50},
     {20.9f, 50}}},
        {"grpa/r07", 4, 0, {{0.2f, 50}, {3.6f, 50}, {6, 52}, {7.2f, 50}, {9.4f, 50}, {13.5f, 52}, {16.6f, 50},
     {20.8f, 52}, {24.1f, 52}, {28.2f, 50}, {32.8f, 52}, {34.4f, 50}, {37.7f, 50}, {42.8f, 52}}},
        {"grpa/r08", 0, 0, {{0.5f, 50}, {3.3f, 52}, {4.4f, 50}, {8.3f, 50}, {10.9f, 51}, {12.8f, 50}, {16.6f, 50},
     {21.7f, 51}}},
        {"grpa/r09", 6, 0, {{0.2f, 51}, {3.5f, 51}, {6.9f, 50}, {10.9f, 50}, {13.5f, 51}, {16, 52}, {17.3f, 50},
     {21.9f, 50}, {22.8f, 50}, {25.9f, 50}, {30.2f, 50}}},
        {"grpa/r10", 9, 0, {{6.2f, 101}, {7.8f, 97}, {8.9f, 97}}},
        {"grpa/r11", 0, 0, {{1.1f, 109}, {2.9f, 101}, {4, 109}, {5.6f, 101}, {7.3f, 101}, {8.8f, 101}}},
        {"grpb/r12", 0, 0, {{0, 50}}},
        {"grpb/r13", 0, 0, {{0, 5}, {1.67f, 5}, {5.55f, 5}}},
        {"grpa/r14", 8, 0, {{6.6f, 51}, {8.2f, 51}, {10.1f, 51}, {12.3f, 51}, {14.2f, 51}}},
        {"grpa/r15", 0, 3, {{8.5f, 101}, {11.9f, 101}}},
        {"grpa/r16", 5, 0, {{0.2f, 107}, {1.8f, 108}}},
        {"grpa/r17", 0, 7, {{0.1f, 50}, {1.7f, 50}, {5.2f, 50}, {6.1f, 50}}},
        {"grpc/hub/mechaniclune/r18", 0, 0, {{0, 86}}},
        {"grpc/hub/mechaniclune/r19", 0, 0, {{0, 86}}},
        {"grpc/hub/mechaniclune/r20", 0, 0, {{0, 86}}},
        {"grpc/hub/mechaniclune/r21", 0, 0, {{0, 86}}},
        {"grpc/r22", 0, 0, {{0.3f, 0}, {1.8f, 0}}},
        {"grpc/hub/huba/r23", 0, 0, {{0, 0}}},
        {"grpd/r24", 0, 0, {{0, 110}, {1, 110}, {1.75f, 110}}},
        {"grpb/wardenkrell", 0, 0, {{0, 35}}},
        {"grpb/r26", 0, 0, {{0, 111}, {0, 111}, {0, 111}}},
        {"grpb/r27", 0, 0, {{0, 101}}},
        {"grpb/r28", 0, 0, {{0, 101}}},
        {"grpb/r29", 0, 0, {{0, 0}, {1.2f, 0}}},
        {"grpe/r30", 0, 0, {{0, 12}}},
        {"grpe/r31", 0, 0, {{1, 49}}},
};
// clang-format on

// Who hears it knows something that he would also find out in a certain place.
void TakeAnnouncementIn(Entity& player) {
    constexpr int32_t known = 1 << 31;
    constexpr int32_t place = 14;
    if (player.storyFlags & known) return;
    Story().SetStoryFlag(player, known);
    if (Entity* volume = World().FindNextByKind(2, place)) volume->DispatchTouch(&player, nullptr, nullptr);
}

} // namespace

void CueScriptPlayer::Start(Entity& emitter) {
    constexpr int32_t cameraPoint = 63;
    std::string recording = ToLower(emitter.scriptName);
    recording.resize(std::min(recording.size(), recording.find('.')));
    auto found = std::ranges::find(Lists, recording, &CueList::recording);
    if (found == Lists.end()) return;
    auto number = static_cast<size_t>(found - Lists.begin());
    if ((emitter.kindId == cameraPoint) != (number < ForEmitters)) return;
    if (number == Announcement) TakeAnnouncementIn(*Player());
    current = &*found;
    clock = 0;
    next = 0;
    if (found->startEvent != 0) Story().OnStoryEvent(found->startEvent);
}

void CueScriptPlayer::Advance(float seconds) {
    if (!current) return;
    clock += seconds;
    const Cue& cue = current->cues[next];
    if (clock < cue.time) return;
    bool isPlayer = cue.speaker == CharacterNames::Player;
    const std::string entry = fmt::format("cue_{}_{}", current - Lists.data(), next);
    ShowInHud({.kind = HudEventKind::Subtitle,
               .text = entry,
               .table = "CueScriptTexts",
               .speaker = CharacterNames::DisplayName(cue.speaker),
               .colour = isPlayer ? SpeakerColour::Player : SpeakerColour::Friend});
    if (++next < current->cues.size()) return;
    if (int32_t event = std::exchange(current, nullptr)->endEvent; event != 0) Story().OnStoryEvent(event);
}

#include "world/speech/CueScriptPlayer.h"

#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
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

enum class CueSource { Film, Emitter };

struct CueList {
    std::string_view recording;
    CueSource source; // played by anything else it has no lines
    StoryEvent startEvent, endEvent;
    std::vector<Cue> cues;
};

namespace {

using namespace Person;

using enum CueSource;

constexpr std::string_view Announcement = "grpb/r27";

// clang-format off
const std::vector<CueList> Lists{
    {"grpa/r00", Film, {}, StoryEvent::VaultKeyMentioned, {{2.3f, FirstMonk}, {5.3f, SecondMonk}, {8.1f, FirstMonk},
     {10.5f, SecondMonk}, {13.1f, SecondMonk}, {16.8f, FirstMonk}}},
    {"grpa/r01", Film, {}, StoryEvent::BellsMentioned, {{0, Ild}, {1.9f, Ild}, {6, Traveller}, {7.4f, Traveller}}},
    {"grpa/r02", Film, {}, {}, {{0.4f, FirstClerk}, {4.4f, FirstClerk}, {7.5f, SecondClerk}}},
    {"grpa/r03", Film, {}, {}, {{0.8f, Traveller}}},
    {"grpa/r04", Film, {}, {}, {{0.5f, SecondSmuggler}, {3, FirstSmuggler}, {7.3f, Lookout}, {8.6f, FirstSmuggler},
     {9.2f, SecondSmuggler}, {10.4f, FirstSmuggler}, {14.1f, SecondSmuggler}, {15.8f, FirstSmuggler},
     {16.6f, SecondSmuggler}, {18.8f, FirstSmuggler}, {19.8f, SecondSmuggler}, {21.6f, SecondSmuggler}}},
    {"grpa/r05", Film, {}, {}, {{0, Traveller}, {1.6f, Traveller}}},
    {"grpa/r06", Film, {}, {}, {{4.6f, Voss}, {5.9f, Nadir}, {7.1f, Voss}, {10.1f, Nadir}, {13.4f, Voss}, {15, Nadir},
     {18.5f, Voss}, {20.9f, Voss}}},
    {"grpa/r07", Film, StoryEvent::FilmOfCopper, {}, {{0.2f, Voss}, {3.6f, Voss}, {6, Ild}, {7.2f, Voss}, {9.4f, Voss},
     {13.5f, Ild}, {16.6f, Voss}, {20.8f, Ild}, {24.1f, Ild}, {28.2f, Voss}, {32.8f, Ild}, {34.4f, Voss},
     {37.7f, Voss}, {42.8f, Ild}}},
    {"grpa/r08", Film, {}, {}, {{0.5f, Voss}, {3.3f, Ild}, {4.4f, Voss}, {8.3f, Voss}, {10.9f, Kade}, {12.8f, Voss},
     {16.6f, Voss}, {21.7f, Kade}}},
    {"grpa/r09", Film, StoryEvent::FilmOfEmber, {}, {{0.2f, Kade}, {3.5f, Kade}, {6.9f, Voss}, {10.9f, Voss},
     {13.5f, Kade}, {16, Ild}, {17.3f, Voss}, {21.9f, Voss}, {22.8f, Voss}, {25.9f, Voss}, {30.2f, Voss}}},
    {"grpa/r10", Film, StoryEvent::GameFinished, {}, {{6.2f, Traveller}, {7.8f, Nadir}, {8.9f, Nadir}}},
    {"grpa/r11", Film, {}, {}, {{1.1f, LastCaller}, {2.9f, Traveller}, {4, LastCaller}, {5.6f, Traveller},
     {7.3f, Traveller}, {8.8f, Traveller}}},
    {"grpb/r12", Film, {}, {}, {{0, Voss}}},
    {"grpb/r13", Film, {}, {}, {{0, Mirren}, {1.67f, Mirren}, {5.55f, Mirren}}},
    {"grpa/r14", Emitter, StoryEvent::LastHallReached, {}, {{6.6f, Kade}, {8.2f, Kade}, {10.1f, Kade}, {12.3f, Kade},
     {14.2f, Kade}}},
    {"grpa/r15", Emitter, {}, StoryEvent::BellsExplained, {{8.5f, Traveller}, {11.9f, Traveller}}},
    {"grpa/r16", Emitter, StoryEvent::FilmOfDune, {}, {{0.2f, BridgeVoice}, {1.8f, GateVoice}}},
    {"grpa/r17", Emitter, {}, StoryEvent::LastHallMentioned, {{0.1f, Voss}, {1.7f, Voss}, {5.2f, Voss}, {6.1f, Voss}}},
    {"grpc/hub/mechaniclune/r18", Emitter, {}, {}, {{0, Lune}}},
    {"grpc/hub/mechaniclune/r19", Emitter, {}, {}, {{0, Lune}}},
    {"grpc/hub/mechaniclune/r20", Emitter, {}, {}, {{0, Lune}}},
    {"grpc/hub/mechaniclune/r21", Emitter, {}, {}, {{0, Lune}}},
    {"grpc/r22", Emitter, {}, {}, {{0.3f, FirstClerk}, {1.8f, FirstClerk}}},
    {"grpc/hub/huba/r23", Emitter, {}, {}, {{0, Stranger}}},
    {"grpd/r24", Emitter, {}, {}, {{0, Crowd}, {1, Crowd}, {1.75f, Crowd}}},
    {"grpb/wardenkrell", Emitter, {}, {}, {{0, Krell}}},
    {"grpb/r26", Emitter, {}, {}, {{0, Loudspeaker}, {0, Loudspeaker}, {0, Loudspeaker}}},
    {"grpb/r27", Emitter, {}, {}, {{0, Traveller}}},
    {"grpb/r28", Emitter, {}, {}, {{0, Traveller}}},
    {"grpb/r29", Emitter, {}, {}, {{0, Stranger}, {1.2f, Stranger}}},
    {"grpe/r30", Emitter, {}, {}, {{0, LedgerVoice}}},
    {"grpe/r31", Emitter, {}, {}, {{1, RadioCall}}},
};
// clang-format on

// Who hears it knows something that he would also find out in a certain place.
void TakeAnnouncementIn(Character& player) {
    constexpr int32_t known = CopperFlag::MillLacksFuse;
    if (player.storyFlags & known) return;
    Story().SetStoryFlag(player, known);
    if (Entity* volume = World().FindByKind(Kinds::FusePlace)) volume->BeTouched(&player);
}

} // namespace

const CueList* CueScriptPlayer::FindLines(int32_t kind, std::string_view recording) {
    std::string path = ToLower(recording) + '/';
    std::ranges::replace(path, '.', '/');
    auto found = std::ranges::find_if(Lists, [&](const CueList& list) {
        return path.starts_with(list.recording) && path[list.recording.size()] == '/';
    });
    if (found == Lists.end()) return nullptr;
    const CueSource source = kind == Kinds::CameraPoint ? Film : Emitter;
    return found->source == source ? &*found : nullptr;
}

void CueScriptPlayer::Start(Entity& emitter) {
    const CueList* found = FindLines(emitter.kindId, emitter.scriptName);
    if (!found) return;
    if (found->recording == Announcement) TakeAnnouncementIn(*Player());
    current = found;
    clock = 0;
    next = 0;
    if (found->startEvent != StoryEvent::None) Story().OnStoryEvent(found->startEvent);
}

void CueScriptPlayer::Advance(float seconds) {
    if (!current) return;
    clock += seconds;
    const Cue& cue = current->cues[next];
    if (clock < cue.time) return;
    bool isPlayer = cue.speaker == Person::Traveller;
    const std::string entry = fmt::format("cue_{}_{}", current - Lists.data(), next);
    ShowInHud({.kind = HudEventKind::Subtitle,
               .text = entry,
               .table = "CueScriptTexts",
               .speaker = CharacterNames::DisplayName(cue.speaker),
               .colour = isPlayer ? SpeakerColour::Player : SpeakerColour::Friend});
    if (++next < current->cues.size()) return;
    StoryEvent event = std::exchange(current, nullptr)->endEvent;
    if (event != StoryEvent::None) Story().OnStoryEvent(event);
}

#include "world/speech/CueScriptPlayer.h"

#include "entities/Character.h"
#include "entities/CharacterNames.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "entities/Sides.h"
#include "entities/StoryFlags.h"
#include "entities/Storyteller.h"
#include "world/CharacterRelations.h"
#include "world/EntitySearch.h"
#include "world/EntityWorld.h"
#include "world/Senses.h"
#include "world/sound/SoundInstance.h"

#include <algorithm>
#include <fmt/format.h>

namespace {

using namespace Person;

using enum CueSource;

constexpr std::string_view FuseIsGone = "fuse_is_gone";

// clang-format off
const std::vector<CueList> Lists{
    {"monks_hear_bell", Film, {}, StoryEvent::VaultKeyMentioned, {{2.3f, FirstMonk}, {5.3f, SecondMonk},
     {8.1f, FirstMonk}, {10.5f, SecondMonk}, {13.1f, SecondMonk}, {16.8f, FirstMonk}}},
    {"melt_the_bells", Film, {}, StoryEvent::BellsMentioned, {{0, Ild}, {1.9f, Ild}, {6, Traveller},
     {7.4f, Traveller}}},
    {"clerks_lost_ledger", Film, {}, {}, {{0.4f, FirstClerk}, {4.4f, FirstClerk}, {7.5f, SecondClerk}}},
    {"at_customs_house", Film, {}, {}, {{0.8f, Traveller}}},
    {"smugglers", Film, {}, {}, {{0.2f, Dace}, {2.1f, Lodd}, {5.2f, Lookout}, {7.7f, Dace}, {9, Lodd},
     {12.3f, Dace}, {14.3f, Lodd}}},
    {"boat_is_warm", Film, {}, {}, {{0, Traveller}, {1.6f, Traveller}}},
    {"doctor_refuses", Film, {}, {}, {{4.6f, Voss}, {5.9f, Nadir}, {7.1f, Voss}, {10.1f, Nadir}, {13.4f, Voss},
     {15, Nadir}, {18.5f, Voss}, {20.9f, Voss}}},
    {"let_him_wonder", Film, StoryEvent::FilmOfCopper, {}, {{0.2f, Voss}, {3.6f, Voss}, {6, Ild}, {7.2f, Voss},
     {9.4f, Voss}, {13.5f, Ild}, {16.6f, Voss}, {20.8f, Ild}, {24.1f, Voss}, {28.2f, Voss}, {32.8f, Ild}, {34.4f, Voss},
     {37.7f, Voss}, {42.8f, Ild}}},
    {"weapon_tomorrow", Film, {}, {}, {{0.5f, Voss}, {3.3f, Kade}, {4.4f, Voss}, {8.3f, Voss}, {10.9f, Kade},
     {12.8f, Voss}, {16.6f, Voss}, {21.7f, Kade}}},
    {"every_lamp_goes_dark", Film, StoryEvent::FilmOfEmber, {}, {{0.2f, Kade}, {3.5f, Kade}, {6.9f, Voss},
     {10.9f, Voss}, {13.5f, Kade}, {16, Ild}, {17.3f, Voss}, {21.9f, Voss}, {22.8f, Voss}, {25.9f, Voss},
     {30.2f, Voss}}},
    {"it_is_over", Film, StoryEvent::GameFinished, {}, {{6.2f, Traveller}, {7.8f, Nadir}, {8.9f, Nadir}}},
    {"everybody_keeps_one", Film, {}, {}, {{6.8f, Traveller}, {9.6f, Nadir}}},
    {"tower_is_lost", Film, {}, {}, {{1.1f, LastCaller}, {2.9f, Traveller}, {4, LastCaller}, {5.6f, Traveller},
     {7.3f, Traveller}, {8.8f, Traveller}}},
    {"bring_what_he_carries", Film, {}, {}, {{0, Voss}}},
    {"you_came_back", Film, {}, {}, {{0, Mirren}, {1.67f, Mirren}, {5.55f, Mirren}}},
    {"reactor_runs_alone", Emitter, StoryEvent::LastHallReached, {}, {{6.6f, Kade}, {8.2f, Kade}, {10.1f, Kade},
     {12.3f, Kade}, {14.2f, Kade}}},
    {"bells_are_copper", Emitter, {}, StoryEvent::BellsExplained, {{8.5f, Traveller}, {11.9f, Traveller}}},
    {"who_is_on_bridge", Emitter, StoryEvent::FilmOfDune, {}, {{0.2f, BridgeVoice}, {1.8f, GateVoice}}},
    {"last_page_is_yours", Emitter, {}, StoryEvent::LastHallMentioned, {{0.1f, Voss}, {1.7f, Voss}, {5.2f, Voss},
     {6.1f, Voss}}},
    {"at_your_valves", Emitter, {}, {}, {{0, Voss}, {2.2f, Voss}}},
    {"only_what_is_owed", Emitter, {}, {}, {{0, Voss}, {3.4f, Voss}}},
    {"who_keeps_the_lamps", Emitter, {}, {}, {{0, Voss}, {2.8f, Voss}}},
    {"name_and_date", Emitter, {}, {}, {{0, Voss}, {3, Voss}}},
    {"they_will_remember", Emitter, {}, {}, {{0, Voss}, {3, Voss}, {7.4f, Voss}}},
    {"old_man_in_a_coat", Emitter, {}, {}, {{0, Voss}, {3.4f, Voss}}},
    {"one_is_enough", Emitter, {}, {}, {{0, Voss}, {1.9f, Voss}}},
    {"bring_him_to_me", Emitter, {}, {}, {{0, Voss}}},
    {"look_in_the_dark", Emitter, {}, {}, {{0, Voss}, {2, Voss}}},
    {"settle_this_account", Film, {}, {}, {{0, Voss}, {3.5f, Voss}}},
    {"one_entry_is_open", Emitter, {}, {}, {{0, Voss}, {2.1f, Voss}}},
    {"nobody_at_the_rope", Film, {}, {}, {{0.6f, Traveller}, {4, Traveller}}},
    {"paid_to_finch", Emitter, {}, {}, {{0, Traveller}, {3, Traveller}}},
    {"burn_the_books", Emitter, {}, {}, {{0, Finch}}},
    {"last_two_shelves", Emitter, {}, {}, {{0, Tolan}}},
    {"that_bell_is_sold", Emitter, {}, {}, {{0, Finch}, {2.8f, Finch}}},
    {"double_pay", Emitter, {}, {}, {{0, Finch}}},
    {"hands_off_engine", Emitter, {}, {}, {{0, Lune}}},
    {"coal_first", Emitter, {}, {}, {{0, Lune}}},
    {"engine_purrs", Emitter, {}, {}, {{0, Lune}}},
    {"he_wants_engine", Emitter, {}, {}, {{0, Lune}}},
    {"who_stopped_my_mill", Emitter, {}, {}, {{0, Malk}}},
    {"eleven_years_of_pots", Emitter, {}, {}, {{0.6f, Hadi}}},
    {"gate_hangs_open", Emitter, {}, {}, {{0.3f, Imra}, {2.8f, Imra}}},
    {"water_in_the_court", Film, {}, {}, {{1.2f, Noor}, {4, Bez}}},
    {"one_crate_is_ours", Film, {}, {}, {{0.4f, Dask}, {3.6f, Bez}, {5.4f, Dask}}},
    {"they_heard_my_door", Emitter, {}, {}, {{0, Farid}}},
    {"there_was_water", Emitter, {}, {}, {{0, Farid}}},
    {"now_the_pilot", Emitter, {}, {}, {{0.3f, FirstClerk}, {1.8f, FirstClerk}}},
    {"take_back_door", Emitter, {}, {}, {{0, DoorVoice}}},
    {"nobody_has_seen_me", Emitter, {}, {}, {{0, CopperThief}, {1.6f, CopperThief}}},
    {"there_is_their_thief", Emitter, {}, {}, {{0, Traveller}, {2.6f, Traveller}}},
    {"there_he_is", Emitter, {}, {}, {{0, CustomsMan}, {2.1f, CustomsMan}, {2.85f, CustomsMan}}},
    {"only_just_landed", Emitter, {}, {}, {{0, Traveller}, {1.8f, CustomsMan}}},
    {"thief_in_that_cabin", Emitter, {}, {}, {{0, Traveller}, {2.2f, CustomsMan}}},
    {"behind_you", Emitter, {}, {}, {{0, CustomsMan}}},
    {"lamps_out", Emitter, {}, {}, {{0, CustomsMan}}},
    {"drop_the_weight", Emitter, {}, {}, {{0, CustomsMan}, {3.2f, CustomsMan}}},
    {"what_creaks", Film, {}, {}, {{0.3f, CustomsMan}}},
    {"a_copper_thief", Emitter, {}, {}, {{0, Hale}, {2, Hale}, {4.6f, Hale}}},
    {"thief_with_a_pipe", Film, {}, {}, {{1.6f, CustomsMan}, {3.4f, CustomsMan}}},
    {"guest_for_ever", Emitter, {}, {}, {{0, Krell}}},
    {"guards_to_gates", Emitter, {}, {}, {{0, Loudspeaker}, {2.6f, Loudspeaker}, {4.4f, Loudspeaker}}},
    {FuseIsGone, Emitter, {}, {}, {{0, Traveller}}},
    {"bells_of_birch", Emitter, {}, {}, {{0, Traveller}}},
    {"opens_from_inside", Emitter, {}, {}, {{0, Traveller}, {1.2f, Traveller}}},
    {"ledger_page_one", Emitter, {}, {}, {{0, Traveller}}},
    {"any_station", Emitter, {}, {}, {{1, RadioCall}}},
    {"guns_obey_me", Emitter, {}, {}, {{0, Varr}}},
    {"crates_went_past", Emitter, {}, {}, {{0, Corden}}},
    {"men_hang_for_less", Emitter, {}, {}, {{0, Varr}}},
    {"nobody_saw_this", Emitter, {}, {}, {{0, Varr}, {2, Varr}}},
    {"he_has_the_ledger", Emitter, {}, {}, {{0, FirstClerk}, {2, SecondClerk}}},
    {"he_drops_my_bridge", Emitter, {}, {}, {{0, FurnaceMan}}},
    {"every_name_is_in_it", Emitter, {}, {}, {{0, Ansel}, {2.1f, Ansel}}},
    {"last_bell", Emitter, {}, {}, {{0, Traveller}, {2.4f, Traveller}}},
    {"coil_in_the_winch", Film, {}, {}, {{0.3f, Ild}, {3.7f, Ild}}},
    {"all_asleep_here", Emitter, {}, {}, {{0, Doorkeeper}, {1.9f, Doorkeeper}}},
    {"who_is_in_my_boat", Emitter, {}, {}, {{0, Ild}, {2.2f, Ild}}},
    {"if_i_fall", Emitter, {}, {}, {{0, Ild}, {2.6f, Ild}}},
    {"no_crate_tonight", Emitter, {}, {}, {{0, Corden}, {2.3f, Corden}}},
    {"lamp_stays_out", Emitter, {}, {}, {{0, Dace}, {2.1f, Lodd}}},
    {"god_gets_up", Film, {}, {}, {{0.6f, Raider}, {3.6f, Raider}}},
    {"tracks_in_the_sand", Emitter, {}, {}, {{0, Raider}, {2.6f, Raider}}},
    {"nine_days_at_a_dry_well", Emitter, {}, {}, {{0, Tamm}, {3, Osk}, {5.8f, Tamm}}},
    {"somebody_on_the_stair", Emitter, {}, {}, {{0, Osk}, {2, Tamm}}},
    {"birch_has_written", Emitter, {}, {}, {{0, Nadir}, {2.8f, Nadir}}},
    {"sand_in_your_scarf", Emitter, {}, {}, {{0, Nadir}, {2.3f, Nadir}}},
    {"last_of_the_wheel", Emitter, {}, {}, {{1.4f, Nadir}, {3.9f, Nadir}}},
    {"nobody_sells_it", Emitter, {}, {}, {{0, Nadir}, {1.7f, Nadir}}},
    {"lune_is_on_time", Emitter, {}, {}, {{0, Nadir}, {2.6f, Nadir}}},
    {"tell_me_later", Film, {}, {}, {{1, Nadir}}},
    {"marshals_plane", Emitter, {}, {}, {{0.4f, Loudspeaker}, {3.3f, Loudspeaker}}},
    {"her_tanks_are_full", Emitter, {}, {}, {{0.4f, Loudspeaker}, {2.4f, Loudspeaker}}},
    {"guests_at_beer", Emitter, {}, {}, {{0, Gade}, {2.2f, Berta}, {5.2f, Gade}, {7.8f, Berta}}},
    {"guests_at_cards", Emitter, {}, {}, {{0, Jonn}, {2.4f, Veit}, {4.6f, Jonn}, {6.8f, Veit}}},
    {"there_is_amber", Emitter, {}, {}, {{0, Bode}, {3, Bode}, {6, Bode}, {8.4f, Bode}}},
    {"nobody_leaves", Emitter, {}, {}, {{0, CustomsMan}, {2, CustomsMan}}},
    {"cool_melons", Emitter, {}, {}, {{0, Tarek}, {5, Tarek}}},
    {"he_counts_us", Emitter, {}, {}, {{0, Brisk}, {2.2f, Brisk}}},
    {"we_have_barred_it", Emitter, {}, {}, {{0, Jute}, {2.2f, Brisk}}},
    {"up_the_stair", Emitter, {}, {}, {{0, Brisk}, {1.7f, Brisk}}},
    {"you_wear_no_steel", Emitter, {}, {}, {{0, Doorkeeper}, {2.4f, Doorkeeper}}},
    {"one_two", Emitter, {}, {}, {{0, Doorkeeper}, {1.8f, Doorkeeper}}},
    {"one_two_three", Emitter, {}, {}, {{0, Doorkeeper}, {3.4f, Doorkeeper}}},
    {"books_are_saved", Emitter, {}, {}, {{0, FirstMonk}, {2.9f, FirstMonk}}},
    {"nine_hours", Film, {}, {}, {{0.4f, Malk}, {4.4f, Malk}}},
    {"who_gave_it_light", Film, {}, {}, {{0, Malk}, {2.9f, Malk}}},
    {"they_ring_for_you", Emitter, {}, {}, {{0, Malk}, {2.7f, Malk}}},
    {"do_it_by_hand", Emitter, {}, {}, {{0, Malk}, {1.2f, Malk}}},
    {"back_to_your_cell", Emitter, {}, {}, {{0, Krell}, {2.4f, Krell}}},
    {"bars_dont_mind", Emitter, {}, {}, {{0.2f, Krell}, {2.7f, Traveller}}},
    {"not_past_the_harbour", Emitter, {}, {}, {{0, Krell}}},
    {"out_of_my_cage", Emitter, {}, {}, {{0, Krell}}},
    {"my_shutter", Emitter, {}, {}, {{0, CustomsMan}, {2.2f, Lookout}, {3.8f, CustomsMan}}},
    {"bright_since_the_fire", Emitter, {}, {}, {{0, Tamsin}, {3, Hale}}},
    {"he_has_their_engine", Emitter, {}, {}, {{0, YoungerDunn}, {2.6f, YoungerDunn}}},
    {"gate_holds", Emitter, {}, {}, {{0, YoungerDunn}, {1.9f, YoungerDunn}}},
};
// clang-format on

// Some people stand in a level twice, for two parts of its story.
bool LiesDead(int32_t speaker) {
    bool isDead = false;
    for (const Entity* entity : ActiveEntities()) {
        const Character* person = entity->AsActor();
        if (!person || person->person != speaker) continue;
        if (person->IsAlive()) return false;
        isDead = true;
    }
    return isDead;
}

bool IsAfraidOfPlayer(int32_t speaker) {
    constexpr float untilItIsQuiet = 3;
    const Character* person = Story().FindCharacter(speaker);
    if (!person || person->side != Side::None) return false;
    const Relation* opinion = Relations().FindRelation(*person, *Player());
    const bool mindsWeapon = opinion && ((opinion->flags & RelationFlag::MadeHostile) ||
                                         (opinion->graceUntil != 0 && Level().levelTime < opinion->graceUntil));
    return mindsWeapon || HasFiredWithin(*Player(), untilItIsQuiet);
}

// Who hears it knows something that he would also find out in a certain place.
void LearnAboutFuse(Character& player) {
    constexpr int32_t known = CopperFlag::MillLacksFuse;
    if (player.storyFlags & known) return;
    Story().SetStoryFlag(known);
    if (Entity* volume = World().FindByKind(Kinds::FusePlace)) volume->BeTouched(&player);
}

} // namespace

std::string CueList::TextKey(size_t line) const {
    return fmt::format("cue_{}_{}", recording, line);
}

bool CueList::IsOfTheDead() const {
    if (startEvent != StoryEvent::None || endEvent != StoryEvent::None) return false;
    return std::ranges::any_of(cues, [](const Cue& cue) { return LiesDead(cue.speaker); });
}

bool CueList::IsOfTheFrightened() const {
    return std::ranges::any_of(cues, [](const Cue& cue) { return IsAfraidOfPlayer(cue.speaker); });
}

const CueList* CueScriptPlayer::FindLines(int32_t kind, std::string_view recording) {
    const auto found = std::ranges::find_if(
        Lists, [&](const CueList& list) { return recording == fmt::format("talk/{}.snd", list.recording); });
    if (found == Lists.end()) return nullptr;
    const CueSource source = kind == Kinds::CameraPoint ? Film : Emitter;
    return found->source == source ? &*found : nullptr;
}

void CueScriptPlayer::Start(Entity& emitter, std::shared_ptr<SoundInstance> sound) {
    const CueList* found = FindLines(emitter.kindId, emitter.givenName);
    if (!found) return;
    recording = std::move(sound);
    waits = false;
    if (found->recording == FuseIsGone) LearnAboutFuse(*Player());
    current = found;
    clock = 0;
    next = 0;
    if (found->startEvent != StoryEvent::None) Story().OnStoryEvent(found->startEvent);
}

void CueScriptPlayer::Reset() {
    current = nullptr;
    recording = nullptr;
}

bool CueScriptPlayer::IsInterrupted() {
    if (!recording) return false;
    if (current->IsOfTheDead()) {
        recording->Stop();
        Reset();
        return true;
    }
    const bool waited = std::exchange(waits, current->IsOfTheFrightened());
    if (waits != waited) recording->SetPaused(waits);
    return waits;
}

void CueScriptPlayer::Advance(float seconds) {
    if (!current || IsInterrupted()) return;
    clock += seconds;
    const Cue& cue = current->cues[next];
    if (clock < cue.time) return;
    bool isPlayer = cue.speaker == Person::Traveller;
    ShowInHud(News::Subtitle{.speaker = CharacterNames::DisplayName(cue.speaker),
                             .table = "CueScriptTexts",
                             .text = current->TextKey(next),
                             .colour = isPlayer ? SpeakerColour::Player : SpeakerColour::Friend});
    if (++next < current->cues.size()) return;
    StoryEvent event = std::exchange(current, nullptr)->endEvent;
    if (event != StoryEvent::None) Story().OnStoryEvent(event);
}

/*
 * Keeps the player's progress through the story: the flags that were set, the journal lines that
 * hang on them and the chapter in play. SetStoryFlag stores a flag, marks its journal line, shows
 * the sign and tells the objective tracker. Whether a line is open isn't stored;
 * JournalEntry::IsOpen works it out from flags, objectives, belongings and the present level. The
 * level's chapter number picks both the Chapter and the journal. Deeds and story events are passed
 * on to the trackers.
 */
#include "story/StoryProgress.h"

#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/HudEvent.h"
#include "entities/ItemIndex.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "entities/StoryFlags.h"
#include "objects/triggers/MapProgress.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/KeepsakeTracker.h"
#include "story/objectives/Objective.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryTimers.h"
#include "world/CharacterRelations.h"
#include "world/EntityWorld.h"

#include <algorithm>
#include <iterator>

namespace {

// In the order of the journal's texts. The first entry of each chapter is its aim.
const std::vector<JournalEntry> Journals[] = {
    {{.isCurrent = true},
     {.flag = AmberFlag::CrakeAskedForCoin, .endFlags = AmberFlag::CrakeGaveKnife},
     {.flag = AmberFlag::MetTrader, .objective = Objective::BringLedger},
     {.flag = AmberFlag::MetLane, .lastLevel = "amber_2"},
     {.flag = AmberFlag::FoundLanding},
     {.flag = AmberFlag::HeardOfOfficer, .endFlags = AmberFlag::HandedInSignet},
     {.flag = AmberFlag::MetIvo},
     {.flag = AmberFlag::MetReeve, .objective = Objective::FindCrank},
     {.flag = AmberFlag::FoundShip, .endFlags = AmberFlag::HandedInSignet},
     {.flag = AmberFlag::FoundWallWalk, .lastLevel = "amber_7"},
     {.flag = AmberFlag::TomAskedForDrawing, .objective = Objective::FindDrawing},
     {.flag = AmberFlag::ReeveMadeKey, .item = ItemIndex::RedKey},
     {.flag = AmberFlag::TomOpenedStore}},
    {{.isCurrent = true},
     {.flag = BirchFlag::WasRefused, .objective = Objective::SpeakWithAbbot, .endFlags = BirchFlag::MetAbbot},
     {.flag = BirchFlag::HeardOfBellHouse,
      .objective = Objective::EnterBellHouse,
      .endFlags = BirchFlag::EnteredBellHouse},
     {.flag = BirchFlag::HeardOfBellringers, .endFlags = BirchFlag::FoundPassport},
     {.flag = BirchFlag::AbbotGaveKey, .item = ItemIndex::CellarKey},
     {.flag = BirchFlag::NoviceAskedForMoney, .endFlags = BirchFlag::PaidNovice},
     {.flag = BirchFlag::SawNovice, .endFlags = BirchFlag::PaidNovice},
     {.flag = BirchFlag::MachinesLackCoil}},
    {{.isCurrent = true},
     {.flag = CopperFlag::SentToPaymaster, .endFlags = CopperFlag::MetPaymaster},
     {.flag = CopperFlag::HeardOfStore, .endFlags = CopperFlag::SawStore},
     {.flag = CopperFlag::SentToDunn,
      .objective = Objective::BringTelegram,
      .endFlags = CopperFlag::DunnHasTelegram | CopperFlag::DunnDied},
     {.flag = CopperFlag::MillLacksFuse, .objective = Objective::ReplaceFuse},
     {.flag = CopperFlag::HeardOfDunn, .endFlags = CopperFlag::DunnHasTelegram | CopperFlag::DunnDied},
     {.flag = CopperFlag::ToveJoined, .endFlags = CopperFlag::ToveDied},
     {.flag = CopperFlag::FoundTelegram,
      .objective = Objective::BringTelegram,
      .endFlags = CopperFlag::DunnHasTelegram | CopperFlag::DunnDied},
     {.flag = CopperFlag::DunnGaveKey, .item = ItemIndex::TowerKey}},
    {{.isCurrent = true},
     {.flag = DuneFlag::SawRaiders, .endFlags = DuneFlag::MetRaiderLeader},
     {.flag = DuneFlag::HeardOfSand, .endFlags = DuneFlag::HeardOfTemple, .lastLevel = "dune_3"},
     {.flag = DuneFlag::HeardOfDalia,
      .objective = Objective::SpeakWithDalia,
      .endFlags = DuneFlag::MetDalia | DuneFlag::DaliaGaveKey},
     {.flag = DuneFlag::MetDalia,
      .objective = Objective::FindScout,
      .endFlags = DuneFlag::FaridAgrees | DuneFlag::FaridDied | DuneFlag::DaliaGaveKey},
     {.flag = DuneFlag::HeardOfCistern, .lastLevel = "dune_1"},
     {.flag = DuneFlag::HeardOfTemple, .lastLevel = "dune_3"},
     {.flag = DuneFlag::FaridAgrees,
      .objective = Objective::FindScout,
      .endFlags = DuneFlag::FaridDied | DuneFlag::DaliaGaveKey},
     {.flag = DuneFlag::DaliaAwaitsNews, .objective = Objective::TellDaliaOfScout, .endFlags = DuneFlag::DaliaGaveKey},
     {.flag = DuneFlag::FaridDiedUnknown, .endFlags = DuneFlag::FaridJoined},
     {.flag = DuneFlag::FaridDied},
     {.flag = DuneFlag::DaliaGaveKey, .item = ItemIndex::ChapelKey}},
    {{.isCurrent = true},
     {.flag = EmberFlag::MetKeepers},
     {.flag = EmberFlag::HeardOfValveHandle, .objective = Objective::ReturnValveHandle},
     {.flag = EmberFlag::FoundObservatory, .objective = Objective::ReplaceCoil}},
    {{.isCurrent = true},
     {.flag = FjordFlag::MetPrisoners,
      .endFlags = FjordFlag::PrisonersJoined | FjordFlag::GuardsHeardShot,
      .lastLevel = "fjord_3"},
     {.flag = FjordFlag::HeardOfBrassKey, .item = ItemIndex::BrassKey},
     {.flag = FjordFlag::HeardOfLift},
     {.flag = FjordFlag::MetVillagers,
      .endFlags = FjordFlag::PrisonersJoined | FjordFlag::MetPrisoners,
      .lastLevel = "fjord_3"},
     {.flag = FjordFlag::GuardsHeardShot, .endFlags = FjordFlag::PrisonersJoined, .lastLevel = "fjord_3"}},
};

} // namespace

// Inns, shops and trials lie beside his way: there he is as far as where their door leads.
static bool HasPassed(std::string_view lastLevel) {
    const LevelRecord& level = Level();
    const bool isBeside = level.isInn || level.isShop || level.mapName.starts_with("trial_");
    // When no exit is found the level's own name is used, as for a level on his way.
    const Entity* door = isBeside ? World().FindByKind(MapExit::Kind) : nullptr;
    const std::string& place = door ? static_cast<const MapExit*>(door)->Destination() : level.mapName;
    // Compares only as many characters as lastLevel has. With amber_2 as the last level, amber_2
    // gives 0 and isn't past, while amber_3 is, and so is a birch level. A longer name such as
    // amber_2b still counts as amber_2. An empty lastLevel compares nothing and gives 0, so a line
    // without one isn't closed this way.
    return place.compare(0, lastLevel.size(), lastLevel) > 0;
}

// A line needs its flag, unless it has none, and must have met no ending. One ending is enough:
// its objective completed or failed, any bit of endFlags, its item not carried, or its last level
// passed. A line with DunnHasTelegram | DunnDied therefore closes on either.
bool JournalEntry::IsOpen() const {
    const ObjectiveMasks& objectives = Objectives().masks;
    const PlayerBelongings& carried = Player()->Record().carried;
    const bool isOver = (objective & (objectives.completedMask | objectives.failedMask)) != 0 ||
                        (Player()->storyFlags & endFlags) != 0 || (item != 0 && !carried.Has(item)) ||
                        HasPassed(lastLevel);
    return !isOver && (flag == 0 || (Player()->storyFlags & flag) != 0);
}

// Copies the constant table, since isCurrent changes during play.
StoryProgress::StoryProgress() : journals(std::begin(Journals), std::end(Journals)) {}

void StoryProgress::Reset() {
    // Leaves no line current, not even the chapters' aims, which the table marks at first. The
    // player's story flags aren't touched here.
    for (auto& journal : journals)
        for (JournalEntry& line : journal)
            line.isCurrent = false;
    Keepsakes().Reset();
    Objectives().Reset();
}

Chapter& StoryProgress::Now() {
    Chapter* const chapters[] = {&first, &second, &third, &fourth, &fifth, &sixth};
    // Chapter 1 gives first and 6 gives sixth; 0 and 7 give home. A negative number becomes a huge
    // one by the cast and ends at home too.
    const auto number = static_cast<size_t>(Level().chapter);
    return number >= 1 && number <= std::size(chapters) ? *chapters[number - 1] : home;
}

// --- Flags and journal

std::span<JournalEntry> StoryProgress::Journal() {
    const auto number = static_cast<size_t>(Level().chapter);
    // With an empty span the callers' searches run over nothing: outside the chapters no line is
    // marked and CurrentJournalFlag gives 0.
    if (number < 1 || number > journals.size()) return {};
    return journals[number - 1];
}

void StoryProgress::SetStoryFlag(int32_t flag) {
    PlayerCharacter& player = *Player();
    // A flag counts once. Setting it again shows no sign and doesn't reach the tracker.
    if (player.storyFlags & flag) return;
    // Stored before the tracker is told, so that it finds the flag already set on the player.
    player.storyFlags |= flag;
    if (MarkJournalLine(flag)) ShowJournalSign();
    Objectives().OnStoryFlag(player, Level().chapter, flag);
}

bool StoryProgress::MarkJournalLine(int32_t flag) {
    bool isNew = false;
    for (JournalEntry& line : Journal()) {
        // Assigned for every line and not just the matching one, so that the former line loses its
        // mark. A flag without a line in this chapter leaves none current, and the false that
        // follows keeps the sign away.
        line.isCurrent = line.flag == flag;
        isNew |= line.isCurrent;
    }
    return isNew;
}

int32_t StoryProgress::CurrentJournalFlag() {
    const auto journal = Journal();
    const auto current = std::ranges::find(journal, true, &JournalEntry::isCurrent);
    // 0 stands for no current line, and a current line without a flag gives 0 as well.
    return current == journal.end() ? 0 : current->flag;
}

void StoryProgress::ShowJournalSign() {
    // The old sign goes first, so that two don't run at once.
    if (Entity* running = World().FindByKind(JournalSign::Kind)) World().Free(*running);
    World().Create<JournalSign>();
    ShowInHud(News::StoryStep{});
}

Character* StoryProgress::FindCharacter(int32_t person) const {
    Character* found = nullptr;
    Relations().ForEachParticipant([&](Character& entity) {
        if (!found && entity.person == person) found = &entity;
    });
    // Judges only the first participant with this number. If that one is dead, inactive or no
    // actor, the result is null, and a later one with the same number isn't tried. Callers have to
    // expect null even for somebody they found a moment ago.
    bool isThere = found && found->isActive && found->IsActor() && found->IsAlive();
    return isThere ? found : nullptr;
}

// --- Deeds

void StoryProgress::OnDeed(Deed deed, Entity& thing, Entity* doer, int32_t item) {
    // Both trackers hear of each deed, the keepsakes first; neither can hold it back from the
    // other by a result.
    Keepsakes().OnDeed(deed, thing, doer, item);
    Objectives().OnDeed(deed, thing, doer, item);
}

void StoryProgress::OnStoryEvent(StoryEvent event) {
    Objectives().OnStoryEvent(event);
}

void StoryProgress::Unlock(uint64_t achievement) {
    UnlockedAchievements().UnlockAchievement(achievement);
}

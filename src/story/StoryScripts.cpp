/*
 * Passes what happens in the game on to the current chapter, which is read from the level at each
 * call. Where a chapter has no say the hooks answer false or do nothing; only AnswerPlayer answers
 * true. A story flag goes a longer way: SetStoryFlag stores it with the player, marks its journal
 * line, shows a sign if there is one, and then tells the objectives. The guide's dealings with the
 * player are settled before the chapters are asked, except in the fifth.
 */
#include "story/StoryScripts.h"

#include "characters/decisions/Hostility.h"
#include "combat/items/ItemTable.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/StoryFlags.h"
#include "objects/movers/DoorKinds.h"
#include "story/objectives/Achievements.h"
#include "story/objectives/CollectibleMask.h"

#include "entities/CharacterNames.h"
#include "entities/MapDescriptor.h"
#include "entities/PlayerClient.h"
#include "story/chapters/Chapters.h"
#include "story/objectives/ObjectiveTracker.h"
#include "story/StoryTalk.h"
#include "story/StoryTimers.h"
#include "world/EntityPairTable.h"
#include "world/EntityWorld.h"
#include "world/physics/Pose.h"

#include <vector>

namespace {

// The story flags that open the entries of each chapter's journal, in the order of its texts. The first one is always
// open.
const std::vector<int32_t> JournalFlags[] = {
    {0, Chapter1Flag::CrakeAskedForCoin, Chapter1Flag::MetTrader, Chapter1Flag::MetLane, Chapter1Flag::FoundLanding,
     Chapter1Flag::HeardOfOfficer, Chapter1Flag::MetIvo, Chapter1Flag::MetReeve, Chapter1Flag::FoundShip,
     Chapter1Flag::FoundWallWalk, Chapter1Flag::TomAskedForDrawing, Chapter1Flag::ReeveMadeKey,
     Chapter1Flag::TomOpenedStore},
    {0, Chapter2Flag::WasRefused, Chapter2Flag::HeardOfBellHouse, Chapter2Flag::HeardOfBellringers,
     Chapter2Flag::AbbotGaveKey, Chapter2Flag::NoviceAskedForMoney, Chapter2Flag::SawNovice,
     Chapter2Flag::MachinesLackCoil},
    {0, Chapter3Flag::SentToPaymaster, Chapter3Flag::HeardOfStore, Chapter3Flag::SentToDunn,
     Chapter3Flag::MillLacksFuse, Chapter3Flag::HeardOfDunn, Chapter3Flag::ToveJoined, Chapter3Flag::FoundTelegram,
     Chapter3Flag::DunnGaveKey},
    {0, Chapter4Flag::SawRaiders, Chapter4Flag::HeardOfSand, Chapter4Flag::MetDalia, Chapter4Flag::HeardOfDalia,
     Chapter4Flag::HeardOfCistern, Chapter4Flag::HeardOfTemple, Chapter4Flag::FaridAgrees,
     Chapter4Flag::DaliaAwaitsNews, Chapter4Flag::FaridDiedUnknown, Chapter4Flag::FaridDied,
     Chapter4Flag::DaliaGaveKey},
    {0, Chapter5Flag::MetKeepers, Chapter5Flag::HeardOfValveHandle, Chapter5Flag::FoundObservatory},
    {0, Chapter6Flag::MetPrisoners, Chapter6Flag::HeardOfBrassKey, Chapter6Flag::HeardOfLift,
     Chapter6Flag::MetVillagers, Chapter6Flag::GuardsHeardShot},
};

int32_t Chapter() {
    return Level().chapter;
}

} // namespace

StoryScripts::StoryScripts() {
    for (size_t chapter = 0; chapter < ChapterCount; ++chapter) {
        // A list must not outgrow LongestJournal: the first chapter's 13 entries fill it exactly,
        // so one more there needs the constant raised too.
        for (size_t row = 0; row < JournalFlags[chapter].size(); ++row)
            journals[chapter][row].flagMask = JournalFlags[chapter][row];
        journals[chapter].front().isCurrent = true;
    }
}

// --- Flags and journal

void StoryScripts::ResetFlags() {
    // Takes the marks off in every chapter, the first line's too, but leaves flagMask and the
    // player's own flags alone. MarkJournalLine(0) marks the aim again.
    for (auto& journal : journals)
        for (JournalEntry& line : journal)
            line.isCurrent = false;
}

std::span<JournalEntry> StoryScripts::Journal() {
    // Outside chapters 1 to 6 the journal is empty, so MarkJournalLine finds nothing and no sign
    // is shown.
    if (Chapter() < 1 || Chapter() > static_cast<int32_t>(ChapterCount)) return {};
    auto chapter = static_cast<size_t>(Chapter() - 1);
    // Cuts off the unused rows, whose flagMask is still 0. The fifth chapter fills 4 of 13 rows;
    // with the other nine left in, MarkJournalLine(0) would mark ten lines as current.
    return std::span(journals[chapter]).first(JournalFlags[chapter].size());
}

void StoryScripts::SetStoryFlag(Entity& player, int32_t flag) {
    // A flag he already has ends it here, so the same event may be reported again without a new
    // sign. One known bit is enough to stop, so pass one flag at a time.
    if (!player.isPlayer || (player.Client().persistent.storyFlags & flag)) return;
    player.Client().persistent.storyFlags |= flag;
    // The entity holds a copy of the persistent flags. Both are written before the objectives hear
    // of it, so they find the new flag in either.
    player.storyFlags = player.Client().persistent.storyFlags;
    if (MarkJournalLine(flag)) CompleteChapterStep();
    Objectives().OnStoryFlag(player, Chapter(), flag);
}

// Clears the bits in both copies: flags 7 without 2 leaves 5 in each. SetStoryFlag then takes a
// forgotten flag as new again.
void StoryScripts::ForgetFlags(Entity& player, int32_t flags) {
    player.storyFlags = player.Client().persistent.storyFlags &= ~flags;
}

bool StoryScripts::MarkJournalLine(int32_t flag) {
    bool isNew = false;
    for (JournalEntry& line : Journal()) {
        // Goes on after a hit, since the same pass takes the mark off the line that had it before.
        line.isCurrent = line.flagMask == flag;
        isNew |= line.isCurrent;
    }
    return isNew;
}

void StoryScripts::CompleteChapterStep() {
    // A sign still running would go on writing the same brightness in the level as the new one, so
    // it has to go first.
    if (Entity* running = World().FindNextByKind(0, JournalSign::Kind)) World().Free(*running);
    World().Create<JournalSign>();
    ShowInHud({.kind = HudEventKind::StoryStep});
}

// --- Characters

void StoryScripts::AssignCharacter(Entity& entity, int32_t person) {
    entity.characterId = person;
    entity.scriptName = CharacterNames::DisplayName(person);
}

// Find reads the script name before AssignCharacter replaces it with the display name.
void StoryScripts::ResolveCharacterName(Entity& character) {
    AssignCharacter(character, CharacterNames::Find(character.scriptName));
}

std::string_view StoryScripts::DisplayName(int32_t person) {
    return CharacterNames::DisplayName(person);
}

// Only the first participant with that number counts. If he is dead, inactive or no actor, the
// answer is null, even when another with the same number follows.
Entity* StoryScripts::FindCharacter(int32_t person) const {
    Entity* found = nullptr;
    Pairs().ForEachParticipant([&](Entity& entity) {
        if (!found && entity.characterId == person) found = &entity;
    });
    bool isThere = found && found->isActive && found->IsActor() && found->health >= 1;
    return isThere ? found : nullptr;
}

// Nobody harms the guide, and where weapons stay put away nobody shows his.
void StoryScripts::PrepareCharacter(Entity& character) {
    // Address and MeetPair make the same exception for the fifth chapter; the three have to agree
    // on when he is the guide.
    bool isGuide = character.characterId == Person::Merrow && Chapter() != 5;
    bool isPeaceful = Chapter() == 2 && Level().isInn && character.bodyKind != 0;
    bool isUnarmed = Chapter() == 4 && character.characterId == Person::Farid;
    if (isGuide) character.actorState.flags |= ActorFlag::Immune;
    if (!isGuide && !isPeaceful && !isUnarmed) return;
    HideWeapons(character, true);
}

// --- Hooks

bool StoryScripts::Address(Entity& character, Entity& other, int32_t occasion) {
    if (occasion == TalkOccasion::LineOfFire) {
        // In the first chapter whoever gets in the way is looked at.
        if (Chapter() == 1 && character.characterId != Person::Kolb && character.enemy != &other)
            Quarrels().EvaluatePair(character, other, Distance(character.position, other.position));
        return false;
    }
    StoryTalk talk(character, other);
    // Has to come before the switch, or the chapter's own Greet or FaceOffender would get the
    // guide's talk with the player.
    if (character.characterId == Person::Merrow && other.isPlayer && Chapter() != 5)
        return TalkOfGuide(talk, Chapter());
    // The line of fire was dealt with above, so whatever else isn't a greeting goes to
    // FaceOffender.
    bool isGreeting = occasion == TalkOccasion::Greeting;
    switch (Chapter()) {
    case 1: return isGreeting ? Chapter1::Greet(talk) : Chapter1::FaceOffender(talk);
    case 2: return isGreeting ? Chapter2::Greet(talk) : Chapter2::FaceOffender(talk);
    case 3: return isGreeting ? Chapter3::Greet(talk) : Chapter3::FaceOffender(talk);
    case 4: return isGreeting ? Chapter4::Greet(talk) : Chapter4::FaceOffender(talk);
    case 5: return isGreeting ? Chapter5::Greet(talk) : Chapter5::FaceOffender(talk);
    case 6: return isGreeting ? Chapter6::Greet(talk) : Chapter6::FaceOffender(talk);
    default: return false;
    }
}

bool StoryScripts::MeetPair(Entity& character, Entity& other, ActorRelation& relation) {
    if (character.characterId == Person::Merrow && other.isPlayer && Chapter() != 5) {
        // Calms him only when he is hostile, but answers true either way, so that no chapter's
        // MeetPair judges this pair.
        if (relation.state == RelationState::Hostile) StoryTalk(character, other).CalmDown();
        return true;
    }
    switch (Chapter()) {
    case 1: return Chapter1::MeetPair(character, other, relation);
    case 2: return Chapter2::MeetPair(character, other, relation);
    case 3: return Chapter3::MeetPair(character, other);
    case 4: return Chapter4::MeetPair(character, other, relation);
    case 6: return Chapter6::MeetPair(character, other);
    default: return false;
    }
}

bool StoryScripts::GoToTheDead(Entity& character, Entity* other) {
    return Chapter() == 1 && Chapter1::GoToTheDead(character, other);
}

void StoryScripts::PlayStep(Entity& character, std::string_view step) {
    if (Chapter() == 1) Chapter1::PlayStep(character, step);
}

void StoryScripts::TouchFigure(Entity& volume, Entity& toucher) {
    if (Chapter() == 1) Chapter1::TouchFigure(toucher);
    if (Chapter() == 4) Chapter4::TakeLeave(volume, toucher);
}

// The leading colons reach the free function of the same name. Without them the member hides it,
// and a call with three arguments doesn't compile.
void StoryScripts::OffendGuide(Entity& player, ActorRelation& relation) {
    ::OffendGuide(player, relation, Chapter());
}

// Some things tell the player something when he finds them.
void StoryScripts::NoteItem(int32_t item, Entity& receiver) {
    struct Find {
        int32_t chapter, item, flag;
    };
    constexpr Find finds[] = {{1, ItemIndex::Ledger, Chapter1Flag::FoundLedger},
                              {2, ItemIndex::Passport, Chapter2Flag::FoundPassport},
                              {2, ItemIndex::Passport, Chapter2Flag::DoorIsOpen},
                              {3, ItemIndex::Telegram, Chapter3Flag::FoundTelegram}};
    // Doesn't stop at the first hit, because one item may set two flags: in chapter 2 the passport
    // sets FoundPassport and then DoorIsOpen. SetStoryFlag turns away a receiver who isn't the
    // player.
    for (const Find& find : finds)
        if (find.chapter == Chapter() && find.item == item) SetStoryFlag(receiver, find.flag);
}

void StoryScripts::PlayStoryFrame(Entity& character) {
    if (Chapter() == 2) Chapter2::Arrive(character);
    if (Chapter() == 4) Chapter4::Arrive(character);
}

void StoryScripts::EndStoryMove(Entity& character) {
    if (Chapter() == 2) Chapter2::ActAtTarget(character);
    if (Chapter() == 4) Chapter4::ActAtTarget(character);
}

void StoryScripts::RememberDead(Entity& victim) {
    switch (Chapter()) {
    case 2: return Chapter2::RememberDead(victim);
    case 3: return Chapter3::RememberDead(victim);
    case 4: return Chapter4::RememberDead(victim);
    case 6: return Chapter6::RememberDead(victim);
    default: return;
    }
}

void StoryScripts::PointAt(Entity& player, Entity& target) {
    if (Chapter() == 2) Chapter2::PointAt(player, target);
    if (Chapter() == 4) Chapter4::PointAt(player, target);
}

bool StoryScripts::AnswerPlayer(Entity& player, Entity& character) {
    // The character speaks and the player listens, the reverse of this method's own order.
    StoryTalk talk(character, player);
    switch (Chapter()) {
    case 1: return Chapter1::UseCharacter(talk);
    case 2: return Chapter2::UseCharacter(talk);
    case 3: return Chapter3::UseCharacter(talk);
    case 4: return Chapter4::UseCharacter(talk);
    case 6: return Chapter6::UseCharacter(talk);
    default: return true;
    }
}

void StoryScripts::NoteCompanion(Entity& player, Entity& character) {
    bool opensDoors = character.characterId == Person::Holt || character.characterId == Person::Bray;
    if (Chapter() == 2 && opensDoors) SetStoryFlag(player, Chapter2Flag::HasCompanion);
}

// Who takes an order to go to a door.
bool StoryScripts::TakesDoorOrders(Entity& player, Entity& character) {
    int32_t person = character.characterId;
    // Bray takes orders from anybody, Holt only from the player, as does Farid in the fourth
    // chapter.
    if (Chapter() == 2) return person == Person::Bray || (person == Person::Holt && player.isPlayer);
    return Chapter() == 4 && person == Person::Farid && player.isPlayer;
}

// --- Deeds

void StoryScripts::OnDeed(Deed deed, Entity& thing, Entity* doer, int32_t item) {
    Collectibles().OnDeed(deed, thing, doer, item);
    Objectives().OnDeed(deed, thing, doer, item);
}

void StoryScripts::OnStoryEvent(StoryEvent event) {
    Objectives().OnStoryEvent(event);
}

void StoryScripts::Unlock(uint64_t achievement) {
    Awards().UnlockAchievement(achievement);
}

#include "story/StoryScripts.h"

#include "characters/decisions/Hostility.h"
#include "combat/items/ItemTable.h"
#include "entities/GameState.h"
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

// The story flags that open the entries of each chapter's journal. The first one is always open.
const std::vector<int32_t> JournalFlags[] = {
    {0, 0x1, 0x8, 0x800000, 0x10000000, 0x2000000, 0x4000000, 0x200, 0x8000000, 0x1000000, 0x20000000, 0x2000,
     0x200000},
    {0, 0x1000000, 0x80000, 0x10000, 0x800000, 0x800, 0x10000000, 0x40000000},
    {0, 0x40000000, 0x1, 0x20000000, 1 << 31, 0x800, 0x2000, 0x4, 0x400000},
    {0, 0x4000, 0x40000, 0x2000, 0x8000, 0x10000, 0x80000, 0x800, 0x200000, 0x400000, 0x100, 0x1000},
    {0, 0x20, 0x8, 0x40},
    {0, 0x80, 0x200000, 0x400000, 0x800000, 0x20},
};

constexpr int32_t Guide = 18;

int32_t Chapter() {
    return Level().chapter;
}

} // namespace

StoryScripts::StoryScripts() {
    for (size_t chapter = 0; chapter < ChapterCount; ++chapter) {
        for (size_t row = 0; row < JournalFlags[chapter].size(); ++row)
            journals[chapter][row].flagMask = JournalFlags[chapter][row];
        journals[chapter].front().isCurrent = true;
    }
}

// --- Flags and journal

void StoryScripts::ResetFlags() {
    for (auto& journal : journals)
        for (JournalEntry& line : journal)
            line.isCurrent = false;
}

std::span<JournalEntry> StoryScripts::Journal() {
    if (Chapter() < 1 || Chapter() > static_cast<int32_t>(ChapterCount)) return {};
    auto chapter = static_cast<size_t>(Chapter() - 1);
    return std::span(journals[chapter]).first(JournalFlags[chapter].size());
}

void StoryScripts::SetStoryFlag(Entity& player, int32_t flag) {
    if (!player.isPlayer || (player.Client().persistent.storyFlags & flag)) return;
    player.Client().persistent.storyFlags |= flag;
    player.storyFlags = player.Client().persistent.storyFlags;
    if (MarkCurrentObjective(flag)) CompleteChapterStep();
    Objectives().OnStoryFlag(player, Chapter(), flag);
}

void StoryScripts::ForgetFlags(Entity& player, int32_t flags) {
    player.storyFlags = player.Client().persistent.storyFlags &= ~flags;
}

bool StoryScripts::MarkCurrentObjective(int32_t flag) {
    bool isNew = false;
    for (JournalEntry& line : Journal()) {
        line.isCurrent = line.flagMask == flag;
        isNew |= line.isCurrent;
    }
    return isNew;
}

void StoryScripts::CompleteChapterStep() {
    if (Entity* running = World().FindNextByKind(0, JournalSign::Kind)) World().Free(*running);
    World().Create<JournalSign>();
    ShowInHud({.kind = HudEventKind::StoryStep});
}

// --- Characters

void StoryScripts::AssignCharacter(Entity& entity, int32_t number) {
    entity.characterId = number;
    entity.scriptName = CharacterNames::DisplayName(number);
}

void StoryScripts::ResolveCharacterName(Entity& character) {
    AssignCharacter(character, CharacterNames::Find(character.scriptName));
}

std::string_view StoryScripts::DisplayName(int32_t number) {
    return CharacterNames::DisplayName(number);
}

Entity* StoryScripts::FindCharacter(int32_t number) const {
    Entity* found = nullptr;
    Pairs().ForEachParticipant([&](Entity& entity) {
        if (!found && entity.characterId == number) found = &entity;
    });
    bool isThere = found && found->isActive && found->IsActor() && found->health >= 1;
    return isThere ? found : nullptr;
}

// Nobody harms the guide, and where weapons stay put away nobody shows his.
void StoryScripts::PrepareCharacter(Entity& character) {
    constexpr int32_t unarmed = 80;
    bool isGuide = character.characterId == Guide && Chapter() != 5;
    bool isPeaceful = Chapter() == 2 && Level().fallbackWeaponMap && character.bodyKind != 0;
    bool isUnarmed = Chapter() == 4 && character.characterId == unarmed;
    if (isGuide) character.actorState.flags |= ActorFlag::Immune;
    if (!isGuide && !isPeaceful && !isUnarmed) return;
    HideWeapons(character, true);
}

// --- Hooks

bool StoryScripts::Address(Entity& character, Entity& other, int32_t occasion) {
    if (occasion == TalkOccasion::LineOfFire) {
        // Whoever gets in the way is looked at.
        if (character.enemy != &other)
            Quarrels().EvaluatePair(character, other, Distance(character.position, other.position));
        return false;
    }
    StoryTalk talk(character, other);
    if (character.characterId == Guide && other.isPlayer && Chapter() != 5) return TalkOfGuide(talk, Chapter());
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
    if (character.characterId == Guide && other.isPlayer && Chapter() != 5) {
        if (relation.state == RelationState::Hostile) StoryTalk(character, other).CalmDown();
        return true;
    }
    switch (Chapter()) {
    case 1: return Chapter1::MeetPair(character, other, relation);
    case 2: return Chapter2::MeetPair(character, other, relation);
    case 3: return Chapter3::MeetPair(character, other, relation);
    case 4: return Chapter4::MeetPair(character, other, relation);
    case 6: return Chapter6::MeetPair(character, other, relation);
    default: return false;
    }
}

bool StoryScripts::GoToTheDead(Entity& character, Entity* other, Entity*) {
    return Chapter() == 1 && Chapter1::GoToTheDead(character, other);
}

void StoryScripts::PlayStep(Entity& character, std::string_view step) {
    if (Chapter() == 1) Chapter1::PlayStep(character, step);
}

void StoryScripts::TouchFigure(Entity&, Entity& toucher) {
    if (Chapter() == 1) Chapter1::TouchFigure(toucher);
}

void StoryScripts::OffendGuide(Entity& player, ActorRelation& relation) {
    ::OffendGuide(player, relation, Chapter());
}

// Some things tell the player something when he finds them.
void StoryScripts::NoteItem(int32_t item, Entity& receiver) {
    struct Find {
        int32_t chapter, item, flag;
    };
    constexpr Find finds[] = {{1, 19, 0x10}, {2, 26, 0x4}, {2, 26, 0x8000000}, {3, 23, 0x4}};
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

void StoryScripts::PointAt(Entity& player, Entity* target, int32_t) {
    if (!target) return;
    if (Chapter() == 2) Chapter2::PointAt(player, *target);
    if (Chapter() == 4) Chapter4::PointAt(player, *target);
}

bool StoryScripts::AnswerPlayer(Entity& player, Entity& character) {
    StoryTalk talk(character, player);
    switch (Chapter()) {
    case 2: return Chapter2::UseCharacter(talk);
    case 3: return Chapter3::UseCharacter(talk);
    case 4: return Chapter4::UseCharacter(talk);
    case 6: return Chapter6::UseCharacter(talk);
    default: return true;
    }
}

void StoryScripts::NoteCompanion(Entity& player, Entity& character) {
    constexpr int32_t hasCompanion = 0x10;
    bool opensDoors = character.characterId == 16 || character.characterId == 44;
    if (Chapter() == 2 && opensDoors) SetStoryFlag(player, hasCompanion);
}

// Who takes an order to go to a door.
bool StoryScripts::TakesDoorOrders(Entity& player, Entity& character) {
    int32_t number = character.characterId;
    if (Chapter() == 2) return number == 44 || (number == 16 && player.isPlayer);
    return Chapter() == 4 && number == 80 && player.isPlayer;
}

// --- Deeds

void StoryScripts::OnDeed(Deed deed, Entity& thing, Entity* doer, int32_t item) {
    ObjectiveTracker& objectives = Objectives();
    CollectibleMask& collectibles = Collectibles();
    switch (deed) {
    case Deed::DoorUsed:
        if (thing.kindId == SlidingDoor::Kind) {
            collectibles.CheckDoor34Use(thing, doer);
            objectives.CheckDoor34Use(thing, doer);
        } else if (thing.kindId == TurningDoor::Kind) {
            collectibles.CheckDoor35Use(thing, doer);
            objectives.CheckDoor35Use(thing, doer);
        }
        return;
    case Deed::SwitchUsed: return collectibles.CheckMover33Use(thing, doer);
    case Deed::WallBroken: return collectibles.CheckBrushDestroyed(thing, doer);
    case Deed::LockTried: return objectives.CheckLockedUse(*doer, thing, item);
    case Deed::Unlocked:
        objectives.CheckKeyUnlock(*doer, thing, item);
        return collectibles.CheckKeyUnlock(*doer, thing, item);
    case Deed::ItemTaken: return objectives.CheckItemPickup(*doer, *ItemTable::GetByIndex(item));
    case Deed::ItemGiven: return objectives.CheckKind177Use(thing, doer, *ItemTable::GetByIndex(item));
    case Deed::CounterUsed: return objectives.CheckKind173Use(thing);
    case Deed::VolumeTouched: return objectives.CheckKind180Touch(thing, doer);
    case Deed::SecretFound: return collectibles.CheckTrigger184(thing, doer);
    case Deed::LockOpened: return collectibles.CheckKind183Event(thing);
    case Deed::PropPlayed: return collectibles.CheckProp131(thing);
    }
}

void StoryScripts::OnStoryEvent(int32_t event) {
    Objectives().OnStoryEvent(event);
}

void StoryScripts::Unlock(uint64_t achievement) {
    Awards().UnlockAchievement(achievement);
}

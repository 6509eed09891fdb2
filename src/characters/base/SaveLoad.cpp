#include "characters/base/Actor.h"
#include "characters/decisions/CharacterDecisions.h"
#include "characters/markers/PlacesToGo.h"
#include "combat/damage/DamageTypes.h"
#include "entities/Character.h"
#include "entities/EntityTable.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "world/EntityWorld.h"
#include "world/navigation/NavigationGraph.h"
#include "world/physics/Pose.h"

// What a save holds of a character. Each list below serves both ways and gives every field its place in the record.

namespace {

constexpr size_t IntCount = 44;
constexpr size_t FloatCount = 20;
constexpr size_t TornPlace = 5, ThinkPlace = 21; // among the numbers
constexpr size_t ScalePlace = 2;                 // among the floats
constexpr size_t HomePlace = 2, HomeAngles = 5;  // among the vectors

template <class Character, class Visit> void VisitInts(Character& c, const Visit& visit) {
    visit(0, c.actorFlags);
    visit(1, c.currentMoveId);
    visit(2, c.seenLinkCount);
    visit(3, c.roleMoves[MoveRole::Stand]);
    visit(4, c.eyeHeight);
    visit(6, c.frame);
    visit(7, c.renderSnapshot.frame);
    visit(8, c.renderSnapshot.blendFromFrame);
    visit(9, c.temperament);
    visit(10, c.plan.healthTriggerLevel);
    visit(13, c.territory.side);
    visit(19, c.collisionKind);
    visit(20, c.moveKind);
    visit(22, c.answersUse);
    visit(23, c.damageMode);
    visit(24, c.deathState);
    visit(25, c.drawn.flags);
    visit(26, c.renderFlags);
    visit(27, c.worldFlags);
    visit(28, c.spawnOptions);
    visit(29, c.stateFlags);
    visit(30, c.contentMask);
    visit(33, c.side);
    visit(36, c.money);
    visit(37, c.relationPlace);
    visit(38, c.isActive);
    visit(41, c.storyFlags);
}

template <class Character, class Visit> void VisitReferences(Character& c, const Visit& visit) {
    visit(14, c.enemy);
    visit(15, c.walkTarget);
    visit(16, c.post);
    visit(17, c.leader);
    visit(18, c.standingOn);
    visit(35, c.territory.border);
    visit(39, c.navGoal);
    visit(40, c.hunted);
}

template <class Character, class Visit> void VisitFloats(Character& c, const Visit& visit) {
    visit(0, c.renderSnapshot.frameBlendStart);
    visit(1, c.renderSnapshot.placeBlendStart);
    visit(3, c.desiredYaw);
    visit(4, c.turnSpeed);
    visit(5, c.maxHealth);
    visit(6, c.health);
    visit(7, c.airUntil);
    visit(9, c.fireHeat);
    visit(10, c.thinkDueTime);
    visit(11, c.fall.startZ);
    visit(12, c.fall.lastTime);
    visit(13, c.lastGroundedTime);
    visit(14, c.standHeight);
    visit(15, c.attackRange);
    visit(16, c.awarenessRange);
    visit(17, c.pauseUntil);
    visit(18, c.territory.crossedAt);
}

template <class Character, class Visit> void VisitStrings(Character& c, const Visit& visit) {
    visit(0, c.plan.combatLabel);
    visit(1, c.plan.nextCombatLabel);
    visit(2, c.dropItemName);
    visit(3, c.plan.deathLabel);
    visit(4, c.labels.target);
    visit(5, c.plan.leaderName);
    visit(6, c.plan.healthTriggerLabel);
}

// What has been shot off a body: eight meshes each of head, legs and torso.
int32_t TornMeshes(const Character& character) {
    int32_t torn = 0;
    if (character.model.slots)
        for (int32_t part = BodySlot::Head; part <= BodySlot::Torso; ++part)
            torn |= (*character.model.slots)[part].hiddenMeshMask << 8 * part;
    return torn;
}

void TearOff(Character& character, int32_t torn) {
    if (!character.model.slots) return;
    ModelSlots& slots = *character.model.slots;
    for (int32_t part = BodySlot::Head; part <= BodySlot::Torso; ++part)
        slots[part].hiddenMeshMask = static_cast<uint8_t>(torn >> 8 * part);
    if (slots[BodySlot::Head].IsWhole()) return;
    for (int32_t worn : {BodySlot::Hat, BodySlot::FaceWear})
        slots[worn].hiddenMeshMask = slots[BodySlot::Head].hiddenMeshMask;
}

// How hurt each part of the body looks.
template <class Character, class Visit> void VisitWounds(Character& c, const Visit& visit) {
    for (int32_t part = BodySlot::Head; part <= BodySlot::Torso; ++part)
        for (auto& mesh : (*c.model.slots)[part].layers)
            visit(mesh.currentState);
}

void SaveWounds(const Character& character, SaveRecordGroup& group) {
    if (!character.model.slots) return;
    EntitySaveRecord record{.id = SavedRecord::Wounds};
    VisitWounds(character, [&](int32_t wound) { record.ints.push_back(wound); });
    group.AddRecord(std::move(record));
}

void LoadWounds(Character& character, const SaveRecordGroup& group) {
    const EntitySaveRecord* record = group.FindOptionalRecord(SavedRecord::Wounds); // older saves have none
    if (!record || !character.model.slots) return;
    size_t place = 0;
    VisitWounds(character, [&](int32_t& wound) {
        if (place < record->ints.size()) wound = record->ints[place++];
    });
}

} // namespace

void Actor::Save(SaveRecordGroup& group) {
    Entity::Save(group);
    EntitySaveRecord record{.id = SavedRecord::Actor,
                            .ints = std::vector<int32_t>(IntCount),
                            .floats = std::vector<float>(FloatCount),
                            .strings = std::vector<std::string>(9),
                            .vectors = {velocity, previousPosition, home ? home->position : Vector3{}, boundsMin,
                                        boundsMax, home ? home->eulerAngles : Vector3{}}};
    VisitInts(*this, [&](size_t place, auto value) { record.ints[place] = static_cast<int32_t>(value); });
    record.ints[TornPlace] = TornMeshes(*this);
    record.ints[ThinkPlace] = NumberOfThink(think);
    VisitReferences(*this,
                    [&](size_t place, const auto& other) { record.ints[place] = Entities().SlotForSave(other); });
    VisitFloats(*this, [&](size_t place, float value) { record.floats[place] = value; });
    record.floats[ScalePlace] = scale - 1; // a load has it from the map or the companion
    VisitStrings(*this, [&](size_t place, const std::string& value) { record.strings[place] = value; });
    group.AddRecord(std::move(record));
    SaveWounds(*this, group);
    NavigationGraph::SaveNodeState(routeState, group);
}

void Actor::Load(const SaveRecordGroup& group) {
    Entity::Load(group);
    const EntitySaveRecord& record = group.FindRecord(SavedRecord::Actor);
    VisitInts(*this, [&]<class Field>(size_t place, Field& field) { field = static_cast<Field>(record.Int(place)); });
    VisitFloats(*this, [&](size_t place, float& field) { field = record.Float(place); });
    VisitStrings(*this, [&](size_t place, std::string& field) { field = record.String(place); });
    TearOff(*this, record.Int(TornPlace));
    LoadWounds(*this, group);
    think = ThinkOfNumber(record.Int(ThinkPlace));
    velocity = record.Vector(0);
    previousPosition = record.Vector(1);
    boundsMin = record.Vector(3);
    boundsMax = record.Vector(4);
    NavigationGraph::LoadNodeState(routeState, group);
    stateFlags &= ~StateFlag::LiesInBlood;
    actorFlags &= ~ActorFlag::ReactionPending; // unless a surprise comes out of the save too
    if (!IsAlive()) HideWeapons(*this);        // they lie beside it
}

void Actor::RestoreLinks(const SaveRecordGroup& group) {
    const EntitySaveRecord& record = group.FindRecord(SavedRecord::Actor);
    VisitReferences(*this, [&](size_t place, auto& other) { other = World().GetEntity(record.Int(place)); });
    const Vector3 homePlace = record.Vector(HomePlace);
    auto* marker = homePlace == ZeroVector ? nullptr : World().Create<HomeMarker>();
    if (marker) {
        static_cast<HomeMarker*>(marker)->AttachTo(*this);
        marker->position = homePlace;
        if (record.vectors.size() > HomeAngles) marker->eulerAngles = record.Vector(HomeAngles); // not in older saves
        home = marker;
    }
    SetMove(currentMoveId);
    Entity::RestoreLinks(group);
}

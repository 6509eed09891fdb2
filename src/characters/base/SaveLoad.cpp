/*
 * Writes a character into a save record and reads it back in two passes. Load fills plain values,
 * flags, wounds and the route; RestoreLinks then turns slot numbers into entities, makes the home
 * marker anew and sets the move again. The Visit templates name each field with its place once,
 * and Save, Load and RestoreLinks pass in what to do with it. Those places are the format of the
 * record, so a changed number would misread saves already made.
 */
#include "characters/base/Actor.h"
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

// Must exceed the highest place in use, which is 43, for the wait marker. Save writes by index
// into a record of this size.
constexpr size_t IntCount = 44;
constexpr size_t FloatCount = 20;
constexpr size_t FlagsPlace = 0, LinkCountPlace = 2, TornPlace = 5, ThinkPlace = 21; // among the numbers
constexpr size_t WalkTargetPlace = 15;
constexpr size_t ScalePlace = 2;                // among the floats
constexpr size_t HomePlace = 2, HomeAngles = 5; // among the vectors

// The template takes a const character as well as one that can be changed. Places left out here
// belong to the flags, links, torn meshes, think and references, or stay 0.
template <class Character, class Visit> void VisitInts(Character& c, const Visit& visit) {
    visit(1, c.currentMove.id);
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
    visit(26, c.drawn.flags);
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

// One bit of a number for each.
template <class Character, class Visit> void VisitFlags(Character& c, const Visit& visit) {
    // Each flag needs a bit of its own within the single number at FlagsPlace.
    visit(0x1, c.gait.staysWhenFacing);
    visit(0x4, c.voice.isSilent);
    visit(0x20, c.orders.isToAttack);
    visit(0x40, c.attack.isClose);
    visit(0x80, c.travel.leavesHeights);
    visit(0x100, c.stance.wantsToStand);
    visit(0x200, c.walk.isErrand);
    visit(0x1000, c.hunt.staysInCover);
    visit(0x4000, c.orders.isForStory);
    visit(0x8000, c.isImmune);
    visit(0x10000, c.voice.keepsGesturing);
    visit(0x20000, c.travel.climbsToNode);
    visit(0x40000, c.orders.isToWait);
    visit(0x80000, c.hunt.takesCover);
    visit(0x200000, c.playsFast);
    visit(0x800000, c.travel.ignoresWays);
    visit(0x1000000, c.stance.tiltsToSlope);
    visit(0x2000000, c.dialogue.isOpen);
    visit(0x4000000, c.attack.aimsAside);
    visit(0x8000000, c.gait.isBlocked);
    visit(0x10000000, c.gait.hurries);
    visit(0x20000000, c.gait.sprints);
}

// These share the numbers with VisitInts, so a place may appear in one of the two lists but not in
// both. They hold slot numbers, which Load leaves alone.
template <class Character, class Visit> void VisitReferences(Character& c, const Visit& visit) {
    visit(14, c.enemy);
    visit(WalkTargetPlace, c.walk.target);
    visit(16, c.post);
    visit(17, c.leader);
    visit(18, c.standingOn);
    visit(35, c.territory.border);
    visit(39, c.hunt.place);
    visit(40, c.hunt.whom);
    visit(43, c.orders.waitMarker);
}

// Place 2 is missing because Save writes the scale there by itself.
template <class Character, class Visit> void VisitFloats(Character& c, const Visit& visit) {
    visit(0, c.renderSnapshot.frameBlendStart);
    visit(1, c.renderSnapshot.placeBlendStart);
    visit(3, c.gait.desiredYaw);
    visit(4, c.gait.turnSpeed);
    visit(5, c.maxHealth);
    visit(6, c.health);
    visit(7, c.vitals.airUntil);
    visit(8, c.vitals.painUntil);
    visit(9, c.attack.heat);
    visit(10, c.thinkDueTime);
    visit(11, c.fall.startZ);
    visit(12, c.fall.lastTime);
    visit(13, c.lastGroundedTime);
    visit(14, c.stance.uprightHeight);
    visit(15, c.attack.range);
    visit(16, c.reaction.range);
    visit(17, c.gait.pauseUntil);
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
    // Each part has its own byte: a mask of 5 on part 1 becomes 0x500. Without slots the result is
    // 0, as for a whole body.
    int32_t torn = 0;
    if (character.model.slots)
        for (int32_t part = BodySlot::Head; part <= BodySlot::Torso; ++part)
            torn |= (*character.model.slots)[part].hiddenMeshMask << 8 * part;
    return torn;
}

void TearOff(Character& character, int32_t torn) {
    if (!character.model.slots) return;
    ModelSlots& slots = *character.model.slots;
    // The cast keeps the lowest byte after the shift, so 0x500 gives 5 for part 1 again.
    for (int32_t part = BodySlot::Head; part <= BodySlot::Torso; ++part)
        slots[part].hiddenMeshMask = static_cast<uint8_t>(torn >> 8 * part);
    // Hat and face wear have no bits in the save. They lose the same meshes as the head they sit
    // on.
    if (slots[BodySlot::Head].IsWhole()) return;
    for (int32_t worn : {BodySlot::Hat, BodySlot::FaceWear})
        slots[worn].hiddenMeshMask = slots[BodySlot::Head].hiddenMeshMask;
}

// How hurt each part of the body looks.
template <class Character, class Visit> void VisitWounds(Character& c, const Visit& visit) {
    // The values have no names or places, just this order of parts and meshes, so saving and
    // loading must walk alike.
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
    // If the record is shorter than the model has meshes, the rest keep their state: with 10
    // numbers for 12 meshes, the last two stay untouched.
    size_t place = 0;
    VisitWounds(character, [&](int32_t& wound) {
        if (place < record->ints.size()) wound = record->ints[place++];
    });
}

} // namespace

void Actor::Save(SaveRecordGroup& group) {
    Entity::Save(group);
    // The lists get their full size at once because the visits below write by place. The vectors
    // are, from 0: velocity, previous position, home, both bounds and the angles of home. Without
    // a home, its two are zero.
    EntitySaveRecord record{.id = SavedRecord::Actor,
                            .ints = std::vector<int32_t>(IntCount),
                            .floats = std::vector<float>(FloatCount),
                            .strings = std::vector<std::string>(9),
                            .vectors = {velocity, previousPosition, home ? home->position : Vector3{}, boundsMin,
                                        boundsMax, home ? home->eulerAngles : Vector3{}}};
    VisitInts(*this, [&](size_t place, auto value) { record.ints[place] = static_cast<int32_t>(value); });
    // Works because the number starts at 0 and nothing else writes to that place.
    VisitFlags(*this, [&](int32_t bit, bool isSet) { record.ints[FlagsPlace] |= isSet ? bit : 0; });
    record.ints[LinkCountPlace] = seenLinkCount;
    record.ints[TornPlace] = TornMeshes(*this);
    record.ints[ThinkPlace] = NumberOfThink(think);
    VisitReferences(*this,
                    [&](size_t place, const auto& other) { record.ints[place] = Entities().SlotForSave(other); });
    // The marker gets another slot when it is made anew, so the character's own slot stands for
    // "on the way home". This must follow VisitReferences, which has just written the marker's
    // slot there.
    if (home && walk.target == home) record.ints[WalkTargetPlace] = slotIndex; // its marker is made anew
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
    // The record holds plain numbers; each is cast back to the type of its field, be it an
    // enumeration or a bool.
    VisitInts(*this, [&]<class Field>(size_t place, Field& field) { field = static_cast<Field>(record.Int(place)); });
    VisitFloats(*this, [&](size_t place, float& field) { field = record.Float(place); });
    VisitStrings(*this, [&](size_t place, std::string& field) { field = record.String(place); });
    VisitFlags(*this, [&](int32_t bit, bool& flag) { flag = record.Int(FlagsPlace) & bit; });
    seenLinkCount = record.Int(LinkCountPlace);
    // The model must have its slots by now, or the torn meshes and the wounds are passed over.
    TearOff(*this, record.Int(TornPlace));
    LoadWounds(*this, group);
    think = ThinkOfNumber(record.Int(ThinkPlace));
    velocity = record.Vector(0);
    previousPosition = record.Vector(1);
    boundsMin = record.Vector(3);
    boundsMax = record.Vector(4);
    NavigationGraph::LoadNodeState(routeState, group);
    // Has to come after VisitInts, which would bring the saved flag back.
    stateFlags &= ~StateFlag::LiesInBlood;
    if (!IsAlive()) HideWeapons(*this); // they lie beside it
}

// Second pass, for what refers to other entities. It looks them up by slot, so they must be in the
// world already.
void Actor::RestoreLinks(const SaveRecordGroup& group) {
    const EntitySaveRecord& record = group.FindRecord(SavedRecord::Actor);
    VisitReferences(*this, [&](size_t place, auto& other) { other = World().GetEntity(record.Int(place)); });
    const Entity* waitsAt = orders.waitMarker; // something else in older saves
    if (waitsAt && waitsAt->kindId != WaitMarker::Kind) orders.waitMarker = nullptr;
    const Vector3 homePlace = record.Vector(HomePlace);
    // A zero vector is what Save writes for a character without a home.
    auto* marker = homePlace == ZeroVector ? nullptr : World().Create<HomeMarker>();
    if (marker) {
        static_cast<HomeMarker*>(marker)->AttachTo(*this);
        // Set after AttachTo, so that the saved place holds and not where the character stands
        // now.
        marker->position = homePlace;
        if (record.vectors.size() > HomeAngles) marker->eulerAngles = record.Vector(HomeAngles); // not in older saves
        home = marker;
    }
    if (walk.target == this) walk.target = home;
    // The save holds just the number of the move; its frames are looked up again here.
    SetMove(currentMove.id);
    Entity::RestoreLinks(group);
}

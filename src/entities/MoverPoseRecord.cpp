/*
 * Writes a mover's journey into one record of a save group and reads it back. The record holds
 * bare lists without names, so Save and Load must agree on each value's place.
 */
#include "entities/MoverPoseRecord.h"

#include "persistence/SaveRecords.h"

// Another number here would keep Load from finding the record in saves written before.
static constexpr int32_t PoseRecord = 303;

// The sounds come from the map again.
void MoverPoseRecord::Save(SaveRecordGroup& group) const {
    group.AddRecord({.id = PoseRecord,
                     .ints = {state, finishCallbackId},
                     .floats = {acceleration, speed, deceleration, distance, wait, currentSpeed, nextSpeed,
                                remainingDistance, decelerationDistance},
                     .vectors = {startPosition, startAngles, endPosition, endAngles, direction}});
}

void MoverPoseRecord::Load(const SaveRecordGroup& group) {
    const EntitySaveRecord& record = group.FindRecord(PoseRecord);
    state = record.Int(0);
    finishCallbackId = record.Int(1);
    // Counted in the order Save lists them; a float added in the middle would shift those after it
    // in existing saves.
    acceleration = record.Float(0);
    speed = record.Float(1);
    deceleration = record.Float(2);
    distance = record.Float(3);
    wait = record.Float(4);
    currentSpeed = record.Float(5);
    nextSpeed = record.Float(6);
    remainingDistance = record.Float(7);
    decelerationDistance = record.Float(8);
    startPosition = record.Vector(0);
    startAngles = record.Vector(1);
    endPosition = record.Vector(2);
    endAngles = record.Vector(3);
    direction = record.Vector(4);
}

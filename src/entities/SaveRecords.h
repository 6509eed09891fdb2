#pragma once

#include "foundation/Vector.h"

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

class MapKeys;

// A save that can't be what this game wrote. Whoever loads it names the file.
struct SaveError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// By which numbers saves find the records that several kinds share. One that a single kind has bears that kind's.
namespace SavedRecord {
enum : int32_t {
    Entity = 0,
    RoutePoint = 1,
    Actor = 299,
    Mover = 300,
    Pickup = 301,
    Film = 302,
    MovePlan = 303,
    Flame = 304,
    Light = 305,
    BurstingProp = 306,
    ExplosiveProp = 307,
    Crate = 308,
    Trigger = 309,
    Door = 310,
    Route = 312,
    Wounds = 313,
    Missile = 314,
};
} // namespace SavedRecord

// Plain values that one class wrote of one entity. What each position means only that class knows.
struct EntitySaveRecord {
    int32_t id = 0; // SavedRecord, or the kind
    std::vector<int32_t> ints = {};
    std::vector<float> floats = {};
    std::vector<std::string> strings = {};
    std::vector<Vector3> vectors = {};

    // The value at a position, or a SaveError.
    int32_t Int(size_t index) const { return At(ints, index); }
    float Float(size_t index) const { return At(floats, index); }
    const std::string& String(size_t index) const { return At(strings, index); }
    Vector3 Vector(size_t index) const { return At(vectors, index); }

private:
    template <class T> const T& At(const std::vector<T>& values, size_t index) const {
        if (index >= values.size()) ThrowMissing(index);
        return values[index];
    }
    [[noreturn]] void ThrowMissing(size_t index) const;
};

// All that a save holds of one slot.
struct SaveRecordGroup {
    int32_t kindId = 0; // 0: the slot was empty
    std::shared_ptr<const MapKeys> mapKeys;
    std::vector<EntitySaveRecord> records; // those of base classes first

    void AddRecord(EntitySaveRecord record) { records.push_back(std::move(record)); }
    // Throws a SaveError when there is none with the id.
    const EntitySaveRecord& FindRecord(int32_t id) const;
    const EntitySaveRecord* FindOptionalRecord(int32_t id) const;
};

#include "game/saves/SaveCheck.h"

#include "combat/items/ItemPickup.h"
#include "entities/Entity.h"
#include "entities/EntityTable.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "entities/MapKeys.h"
#include "entities/SaveRecords.h"
#include "game/saves/SaveGameRoot.h"
#include "objects/triggers/WorldEntity.h"
#include "world/RelationTable.h"

#include <algorithm>
#include <fmt/format.h>

namespace {

// How many values of each sort a record has at least: what later versions added may be missing.
struct RecordSize {
    size_t ints = 0, floats = 0, strings = 0, vectors = 0;
};
struct RecordRow {
    int32_t id = 0;
    RecordSize size = {};
};

constexpr RecordSize EntityRecordSize{.vectors = 2}; // which every entity has

// All other records that every version saved. A record belongs to the kind of the same number...
constexpr RecordRow RecordSizes[] = {
    {SavedRecord::RoutePoint, {0, 0, 1, 0}},
    {Kinds::LiftApproach, {0, 0, 2, 0}},
    {Kinds::RaiderPlace, {1, 0, 0, 0}},
    {Kinds::FirstMachine, {1, 0, 0, 0}},
    {Kinds::SecondMachine, {1, 0, 0, 0}},
    {Kinds::FusePlace, {1, 0, 0, 0}},
    {Kinds::CoilPlace, {1, 0, 0, 0}},
    {Kinds::ValvePlace, {1, 0, 0, 0}},
    {Kinds::RainVolume, {1, 0, 0, 0}},
    {Kinds::PortalSwitch, {1, 0, 0, 0}},
    {Kinds::RotatingBrush, {1, 0, 0, 1}},
    {Kinds::RepeatingTimer, {1, 1, 0, 0}},
    {Kinds::SwitchableWall, {3, 0, 0, 0}},
    {Kinds::WallSwitch, {1, 0, 0, 0}},
    {Kinds::Lift, {3, 1, 1, 2}},
    {Kinds::TurningTrain, {1, 3, 0, 5}},
    {Kinds::ErrandSpot, {3, 1, 0, 0}},
    {Kinds::BellSpot, {3, 1, 0, 0}},
    {Kinds::ForemanSpot, {3, 1, 0, 0}},
    {Kinds::MeetingPoint, {2, 2, 0, 0}},
    {Kinds::DisplayCase, {5, 1, 1, 0}},
    {Kinds::SpinningVane, {1, 1, 0, 0}},
    {Kinds::MusicBox, {1, 1, 0, 0}},
    {Kinds::Rat, {5, 2, 0, 0}},
    {Kinds::RatHole, {1, 1, 0, 0}},
    {Kinds::Oven, {2, 1, 0, 0}},
    {Kinds::PlankWall, {6, 1, 0, 0}},
    {Kinds::FallingStall, {3, 1, 0, 0}},
    {Kinds::TumblingCrates, {3, 1, 0, 0}},
    {Kinds::FallingBookcase, {3, 1, 0, 0}},
    {Kinds::GlassCaseLong, {3, 1, 0, 0}},
    {Kinds::ShopWindow, {3, 1, 0, 0}},
    {Kinds::GlassCaseWide, {3, 1, 0, 0}},
    {Kinds::GlassCase, {3, 1, 0, 0}},
    {Kinds::GlassCaseTall, {3, 1, 0, 0}},
    {Kinds::Press, {2, 1, 0, 0}},
    {Kinds::Boiler, {1, 0, 0, 0}},
    {Kinds::DishMast, {3, 1, 0, 0}},
    {Kinds::HangingSign, {3, 1, 0, 0}},
    {Kinds::MarketStall, {1, 1, 0, 0}},
    {Kinds::SwayingBars, {1, 1, 0, 0}},
    {Kinds::RisingStatue, {3, 1, 0, 0}},
    {Kinds::LightBeam, {0, 1, 0, 0}},
    {Kinds::VendingMachine, {3, 1, 0, 0}},
    {Kinds::WallFan, {1, 1, 0, 0}},
    {Kinds::WallPiece, {6, 1, 0, 0}},
    {Kinds::FishSchool, {1, 1, 0, 0}},
    {Kinds::Fish, {5, 2, 0, 0}},
    {Kinds::FallingCage, {4, 1, 0, 0}},
    {Kinds::LogPile, {3, 1, 0, 0}},
    {Kinds::Lever, {4, 1, 0, 0}},
    {Kinds::Gulls, {3, 1, 0, 0}},
    {Kinds::Aeroplane, {3, 1, 0, 0}},
    {Kinds::Balloon, {3, 1, 0, 0}},
    {Kinds::Airship, {3, 1, 0, 0}},
    {Kinds::SkyRocket, {3, 1, 0, 0}},
    {Kinds::WallBell, {3, 1, 0, 0}},
    {Kinds::SkyLantern, {3, 1, 0, 0}},
    {Kinds::PassingTrain, {3, 1, 0, 0}},
    {Kinds::SailingBoat, {3, 1, 0, 0}},
    {Kinds::ShotWatcher, {0, 1, 0, 0}},
    {Kinds::FlagWatcher, {0, 1, 0, 0}},
    {Kinds::ExplosionPoint, {2, 2, 0, 0}},
    {Kinds::FirePoint, {5, 6, 0, 0}},
    {Kinds::EffectBurst, {4, 0, 0, 0}},
    {CoilPickup::Kind, {4, 0, 0, 4}},
    {Kinds::CoverPoint, {1, 1, 0, 0}},
    {Kinds::DelayedUse, {3, 1, 3, 0}},
    {SavedRecord::Actor, {44, 20, 9, 5}},
    {SavedRecord::Mover, {5, 1, 0, 1}},
    {SavedRecord::Pickup, {12, 1, 0, 0}},
    {SavedRecord::Film, {4, 2, 0, 0}},
    {SavedRecord::MovePlan, {2, 8, 0, 5}},
    {SavedRecord::Flame, {0, 1, 0, 0}},
    {SavedRecord::Light, {1, 0, 0, 0}},
    {SavedRecord::BurstingProp, {2, 1, 0, 0}},
    {SavedRecord::ExplosiveProp, {2, 1, 1, 0}},
    {SavedRecord::Crate, {8, 2, 1, 0}},
    {SavedRecord::Trigger, {9, 4, 0, 0}},
    {SavedRecord::Door, {4, 0, 3, 1}},
    {SavedRecord::Route, {3, 2, 0, 0}},
};

// ... or to all kinds of a class.
struct ClassRecord {
    uint32_t kindClass = 0;
    int32_t id = 0;
};
constexpr ClassRecord ClassRecords[] = {
    {KindClass::RoutePoint, SavedRecord::RoutePoint},
    {KindClass::Lift, Kinds::Lift},
    {KindClass::HuntMarker, Kinds::CoverPoint},
    {KindClass::Actor, SavedRecord::Actor},
    {KindClass::Actor, SavedRecord::Route},
    {KindClass::Mover, SavedRecord::Mover},
    {KindClass::Mover, SavedRecord::MovePlan},
    {KindClass::Pickup, SavedRecord::Pickup},
    {KindClass::Film, SavedRecord::Film},
    {KindClass::Flame, SavedRecord::Flame},
    {KindClass::Light, SavedRecord::Light},
    {KindClass::BurstingProp, SavedRecord::BurstingProp},
    {KindClass::HeavyProp, SavedRecord::ExplosiveProp},
    {KindClass::Crate, SavedRecord::Crate},
    {KindClass::Trigger, SavedRecord::Trigger},
    {KindClass::Door, SavedRecord::Door},
};

void CheckRecord(const SaveRecordGroup& group, int32_t id, const RecordSize& needed) {
    const EntitySaveRecord& record = group.FindRecord(id);
    if (record.ints.size() < needed.ints || record.floats.size() < needed.floats ||
        record.strings.size() < needed.strings || record.vectors.size() < needed.vectors)
        throw SaveError(fmt::format("record {} of an entity of kind {} is cut", id, group.kindId));
}

const RecordSize* FindSize(int32_t recordId) {
    const auto row = std::ranges::find(RecordSizes, recordId, &RecordRow::id);
    return row == std::end(RecordSizes) ? nullptr : &row->size;
}

} // namespace

void CheckSavedEntity(const SaveRecordGroup& group) {
    constexpr int32_t lastWithoutRecords = 2; // free slots and the player
    if (group.kindId >= 0 && group.kindId <= lastWithoutRecords) return;
    const KindRow* kind = FindKind(group.kindId);
    if (!kind) throw SaveError(fmt::format("there are no entities of kind {}", group.kindId));
    if (!kind->makers.isKept) return; // a load leaves it out
    CheckRecord(group, SavedRecord::Entity, EntityRecordSize);
    if (const RecordSize* size = FindSize(group.kindId)) CheckRecord(group, group.kindId, *size);
    for (const ClassRecord& record : ClassRecords)
        if (kind->makers.classes & record.kindClass) CheckRecord(group, record.id, *FindSize(record.id));
    if (group.mapKeys) Entity(*group.mapKeys); // throws for values that can't be read
}

void CheckSavedLevel(const LevelSnapshot& level) {
    if (level.groups.size() > EntityTable::SlotCount) throw SaveError("a level has too many entities");
    if (!level.groups.empty() && level.groups.front().kindId != WorldEntity::Kind)
        throw SaveError("a level has no world entity");
    const bool hasPlaces = std::ranges::all_of(level.relationCells, [](const RelationCellSnapshot& cell) {
        return RelationTable::IsPlace(cell.row) && RelationTable::IsPlace(cell.column);
    });
    if (!hasPlaces || level.participantCount < 0 || level.participantCount > RelationTable::Size)
        throw SaveError("the characters of a level don't know each other as they could");
    std::ranges::for_each(level.groups, CheckSavedEntity);
}

/*
 * Holds what all kinds share: the link to their references, think times, blend fractions and
 * saving. The constructor makes the link, and the destructor deletes it only if no reference is
 * left. Save and Load both go through ListSaved, so a kind names its fields once for both
 * directions.
 */
#include "entities/Entity.h"

#include "entities/EntityTable.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/SavedFields.h"
#include "entities/SaveRecords.h"
#include "entities/SectorTree.h"

Entity::Entity() : link(new EntityLink{this, 0}) {}

Entity::Entity(std::string_view kindName) : Entity() {
    this->kindName = kindName;
}

Entity::~Entity() {
    if (sector.list) sector.list->Remove(*this); // a constructor may throw after linking
    // References that remain keep the link and find null in it instead of a dead entity.
    link->entity = nullptr;
    if (link->references == 0) delete link;
}

void Entity::SetThinkDue(float delay) {
    thinkDueTime = Level().levelTime + delay;
}

namespace {

float BlendFraction(float start) {
    return Clamp01((Level().levelTime - start) / EntityRenderSnapshot::BlendSeconds);
}

} // namespace

float Entity::HeldBlendFraction() const {
    return BlendFraction(renderSnapshot.heldBlendStart);
}

float Entity::FrameBlendFraction() const {
    return BlendFraction(renderSnapshot.frameBlendStart);
}

// With a blend of 0.1 seconds, 0.03 passed and 0.02 from the step fraction, this gives 0.5.
float Entity::PlaceBlendFraction(float stepFraction) const {
    const float passed = Level().levelTime - renderSnapshot.placeBlendStart + stepFraction * StepSeconds;
    return Clamp01(passed / renderSnapshot.placeBlendSeconds);
}

void Entity::Save(SaveRecordGroup& group) {
    // Load reads these vectors by index, 0 and 1, so their order must stay.
    group.AddRecord({.id = SavedRecord::Entity, .vectors = {position, eulerAngles}});
    SavedFields fields(group);
    ListSaved(fields);
}

void Entity::Load(const SaveRecordGroup& group) {
    const EntitySaveRecord& record = group.FindRecord(SavedRecord::Entity);
    position = record.Vector(0);
    eulerAngles = record.Vector(1);
    SavedFields fields(group, SavedFields::Pass::Read);
    ListSaved(fields);
}

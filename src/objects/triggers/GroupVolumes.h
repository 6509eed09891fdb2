#pragma once

#include "entities/Entity.h"

// Brushes that nobody sees, and that steer the characters of a team who walk into them.
class GroupVolume : public Entity {
protected:
    GroupVolume(int32_t kind, TouchId touch, const PairListMap& keys, SpawnKeyScratch& scratch);
    void TakeBrush();
};

// Nobody of its team pursues anybody beyond it.
class TriggerEntity3 : public GroupVolume {
public:
    TriggerEntity3(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
};

// Its team turns against whoever intrudes.
class TriggerEntity5 : public GroupVolume {
public:
    TriggerEntity5(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);

private:
    void Alarm(Entity& member, Entity& intruder);
};

// Before a lift: who comes here steps on it when it is or will be there.
class TriggerEntity7 : public GroupVolume {
public:
    TriggerEntity7(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Think();
    void Touch(Entity* other);

    void ListSaved(SavedFields& saved) override;
};

// The boundary of a team's territory, which lies where its angle points to.
class TriggerEntity15 : public GroupVolume {
public:
    TriggerEntity15(const PairListMap& keys, SpawnKeyScratch& scratch);
    void Touch(Entity* other);
};

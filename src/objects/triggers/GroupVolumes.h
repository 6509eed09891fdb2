#pragma once

#include "entities/Entity.h"

// Brushes that nobody sees, and that steer the characters of a side who walk into them.
class GroupVolume : public Entity {
protected:
    GroupVolume(int32_t kind, const MapKeys& keys);
};

// Nobody of its side pursues anybody beyond it.
class PursuitLimit : public GroupVolume {
public:
    static constexpr int32_t Kind = 3;

    PursuitLimit(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;

private:
    int32_t temperament = 0; // it holds back nobody who is bolder
};

// Its side turns against whoever intrudes.
class AlarmVolume : public GroupVolume {
public:
    static constexpr int32_t Kind = 5;

    AlarmVolume(const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;

private:
    void Alarm(Character& member, Character& intruder);

    float lastAlarmTime = 0;
};

// Where something is about to strike. Each use of it frightens about half of those who stand there, and they run out.
class DangerVolume : public GroupVolume {
public:
    static constexpr int32_t Kind = 2003;

    DangerVolume(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
};

// Whoever follows the player and stands here is put at one of its targets, behind the cut of a film or a blast.
class CompanionVolume : public GroupVolume {
public:
    static constexpr int32_t Kind = 2006;

    CompanionVolume(const MapKeys& keys);
    void Use(Entity* other, Entity* activator) override;
};

// Before a lift: who comes here steps on it when it is or will be there.
class LiftApproach : public GroupVolume {
public:
    static constexpr int32_t Kind = 7;

    LiftApproach(const MapKeys& keys);
    void Think();
    void Touch(Entity* other, const Contact& contact) override;

    void ListSaved(SavedFields& saved) override;

private:
    EntityRef lift;
};

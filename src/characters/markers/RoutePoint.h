#pragma once

#include "entities/Character.h"
#include "entities/Kinds.h"

namespace RoutePointOption {
inline constexpr int32_t ReachedAtOnce = 1;
} // namespace RoutePointOption

// Characters walk from point to point: each names the next one, or several of which one is taken by chance. Their
// `target` or `combat_target` names the first. A point can fire its `path` targets when somebody arrives, and make him
// wait. A patrol point stays where the map puts it; a walk point lies on the floor.
class RoutePoint : public Entity {
public:
    RoutePoint(int32_t kind, const MapKeys& keys);
    void Touch(Entity* other, const Contact& contact) override;

    void ListSaved(SavedFields& saved) override;

private:
    // One that wishes so is reached at once.
    Entity* ChooseNext(Character& character) const;
    void SendOn(Character& character) const;

    std::string combatLabel; // for who arrives: where he goes when a fight begins
    std::string storyStep;   // that he plays
};

// What the point sets off for somebody who arrives there: `path_target` names it, while `target` names the next point.
void UsePathTargets(Entity& point, Entity* user);

inline bool IsRoutePoint(const Entity& entity) {
    return entity.kindId == Kinds::PatrolPoint || entity.kindId == Kinds::WalkPoint;
}

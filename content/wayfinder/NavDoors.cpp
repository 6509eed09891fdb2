/*
 * Finds shut doors that a wall switch opens, and for each a spot on both sides with the yaw toward
 * the button there. FindDoors picks the candidates, ExamineDoor tries places across the doorway,
 * and FindButton with IsForPeople decides which switches count. A door must not block traces while
 * it is examined, because the walk tests go right through it.
 */
#include "wayfinder/NavDoors.h"

#include "entities/BodySize.h"
#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "entities/MapKeys.h"
#include "foundation/GameMath.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"

#include <set>
#include <sstream>
#include <string>

namespace {

using Labels = std::set<std::string>;

bool Names(const Entity& entity, const Labels& labels) {
    if (!entity.mapKeys) return false;
    for (const auto& [key, value] : *entity.mapKeys) {
        // A value may hold several words; each is compared whole, so "door1" isn't found in
        // "door12".
        std::istringstream words(value);
        for (std::string word; words >> word;)
            if (labels.contains(word)) return true;
    }
    return false;
}

// It comes out again, and all it does is to open the door: nothing else waits for that, no hint and no machine. Buttons
// that do more are the player's.
bool IsForPeople(const Entity& button, const Entity& door) {
    const std::string& used = button.labels.target;
    if (used.empty() || !button.mapKeys || button.mapKeys->Float("wait") < 0) return false;
    // What the button sets off: its own target, and what relays of that name pass it on to. A
    // button for "r" and a relay "r" for "d" give {r, d}; relays behind that relay aren't
    // followed.
    Labels labels{used};
    for (const Entity* relay : EntitiesWithLabel(used))
        if (relay->kindId == Kinds::Relay && !relay->labels.target.empty()) labels.insert(relay->labels.target);
    if (!labels.contains(door.label)) return false;
    for (const Entity* other : ActiveEntities()) {
        // The button itself passes this test too, since it is a switch with that very target.
        const bool isPart = other == &door || (other->kindId == Kinds::WallSwitch && other->labels.target == used) ||
                            (other->kindId == Kinds::Relay && labels.contains(other->label));
        if (!isPart && Names(*other, labels)) return false;
    }
    return true;
}

// Who stands there reaches it.
const Entity* FindButton(const NavSpot& spot, const Entity& door, Vector3 through) {
    constexpr float reach = 80;
    const auto isInFront = [&](Vector3 place) { return Dot(place - door.Middle(), through) > 0; };
    for (const Entity* button : EntitiesOfKind(Kinds::WallSwitch)) {
        // The button must be on the same side of the door as the spot, or it would be reached
        // through the shut door.
        if (isInFront(spot.position) == isInFront(button->Middle()) &&
            Distance(spot.position, button->Middle()) < reach && IsForPeople(*button, door))
            return button;
    }
    return nullptr;
}

NavDoor::End MakeEnd(Vector3 place, const Entity& door, Vector3 through) {
    const NavSpot spot{.position = place};
    const Entity* button = FindButton(spot, door, through);
    if (!button) return {spot, {}};
    return {spot, static_cast<int16_t>(GameMath::YawToward(place, button->Middle()))};
}

// Straight through it, where people before and behind it reach the most buttons.
std::optional<NavDoor> ExamineDoor(const Entity& door) {
    constexpr float closeBy = 24;
    const Vector3 half = (door.absBoundsMax - door.absBoundsMin) * 0.5f;
    // The thinner side tells which way one passes. A door 8 by 64 has half sizes 4 and 32, so the
    // spots are sought 28 units from its middle along x.
    const bool facesEast = half.x < half.y;
    const Vector3 through = facesEast ? Vector3{half.x + closeBy, 0, 0} : Vector3{0, half.y + closeBy, 0};
    const Vector3 along = facesEast ? Vector3{0, half.y, 0} : Vector3{half.x, 0, 0};
    Vector3 threshold = door.Middle();
    threshold.z = door.absBoundsMin.z + NavSpot::Height + PlayerStep;
    std::optional<NavDoor> best;
    int mostButtons = 0;
    for (float part : {0.0f, 0.3f, -0.3f, 0.6f, -0.6f}) {
        const std::optional<Vector3> before = FindFloor(threshold + along * part - through, false);
        const std::optional<Vector3> behind = FindFloor(threshold + along * part + through, false);
        if (!before || !behind) continue;
        const NavDoor found{{MakeEnd(*before, door, through), MakeEnd(*behind, door, through)}};
        const auto& [one, other] = found.ends;
        const int buttons = one.buttonYaw.has_value() + other.buttonYaw.has_value();
        // Only more buttons than before replace the best. So a door without a button in reach is
        // never found, and among equals the place nearest to the middle stays.
        if (buttons <= mostButtons || !CanWalk(one.spot, other.spot) || !CanWalk(other.spot, one.spot)) continue;
        best = found;
        mostButtons = buttons;
    }
    return best;
}

} // namespace

std::vector<NavDoor> FindDoors() {
    std::vector<NavDoor> doors;
    for (Entity* door : ActiveEntities()) {
        const bool isShut = door->OpensByHand() && !door->IsAtFarEnd() && door->interaction.lockCode == 0;
        if (!isShut || door->label.empty()) continue;
        const std::optional<NavDoor> found = ExamineDoor(*door);
        if (!found) continue;
        doors.push_back(*found);
        // From here on the door is shut for whoever explores, so each side is explored from its
        // own end.
        Collision().LinkEntity(*door);
    }
    return doors;
}

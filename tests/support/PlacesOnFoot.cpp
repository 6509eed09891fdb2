/*
 * Explores a level breadth first by running the movement code of the game on copies of the
 * player's state. `Add` enters the starts, then `Grow` takes one open place after the other and
 * tries to leave it in eight directions; wherever an attempt comes to rest is added in turn. Space
 * is divided into cells, and an arrival in a known cell yields a step but no new place, which
 * keeps the search finite. `Grow` may be called again after the level has changed: it then reopens
 * the places near whatever moved and goes on from there.
 */
#include "support/PlacesOnFoot.h"

#include "assets/map/MapFormat.h"
#include "entities/BodySize.h"
#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "foundation/GameMath.h"
#include "objects/triggers/HurtVolumes.h"
#include "player/PlayerEntity.h"
#include "player/PlayerMove.h"
#include "support/player/PlayersBody.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <fmt/format.h>
#include <optional>
#include <utility>

namespace {

constexpr float RunSpeed = 300;
constexpr int32_t Forward = 400, Up = 200;
constexpr int StepOfSides = 45;

Vector3 Toward(float yaw) {
    return GameMath::AnglesToAxes({0, yaw, 0}).forward;
}

// With a `way` of zero this tells whether he fits at the place at all.
bool IsFree(Vector3 place, Vector3 way) {
    return Collision().Trace(place, BodyMins, BodyMaxs, place + way, &PlayersBody(), ContentMask::Player).fraction == 1;
}

// One place in each cell is enough, and one on what may carry him.
uint64_t CellOf(const PlacesOnFoot::Place& place) {
    // Rounding down keeps the cells on both sides of 0 apart, and the offset makes the numbers
    // positive: an x of -30 lies in cell -2 of width 24, stored as 16382. Each axis has 20 bits,
    // and the two flags lie above them, so that a wet place or one on a lift doesn't hide a dry
    // one in the same cell.
    const float width = place.isWet ? 72 : 24, height = place.isWet ? 72 : 20;
    const auto cell = [](float value, float size) {
        return static_cast<uint64_t>(static_cast<int64_t>(std::floor(value / size)) + 0x4000);
    };
    return cell(place.at.x, width) << 40 | cell(place.at.y, width) << 20 | cell(place.at.z, height) |
           static_cast<uint64_t>(place.isWet) << 60 | static_cast<uint64_t>(place.ground != nullptr) << 61;
}

PlayerCommandState StandingAt(const PlacesOnFoot::Place& place, float yaw) {
    PlayerCommandState standing;
    standing.state.origin = place.at;
    standing.state.gravity = 800;
    standing.state.flags =
        (place.isWet ? 0 : PlayerMoveFlag::Grounded) | (place.isCrouched ? PlayerMoveFlag::Crouched : 0);
    standing.runActive = true;
    standing.command = {.duration = 1 / 60.0f, .angles = {0, yaw, 0}, .forwardMove = Forward};
    return standing;
}

bool IsSwimming(const PlayerCommandState& moving) {
    return moving.liquidLevel >= LiquidLevel::Waist;
}

bool Carries(const Entity& ground) {
    return ground.kindId == Kinds::Lift || ground.kindId == Kinds::Train || ground.kindId == Kinds::SlidingDoor ||
           ground.kindId == Kinds::SlidingBridge;
}

constexpr float Moved = 4; // less is no move

// Such a place hangs where its ground used to be. It stays in the list, since steps refer to it by
// number, and counts again when the ground comes back.
bool HasLostGround(const PlacesOnFoot::Place& place) {
    return place.ground && Distance(place.ground->position, place.groundAt) > Moved;
}

} // namespace

// How he moves after so many commands, if he gets that far.
struct PlacesOnFoot::Moment {
    int commands;
    std::optional<PlayerCommandState> moving = {};
};

bool PlacesOnFoot::Box::Overlaps(Vector3 otherMins, Vector3 otherMaxs) const {
    return otherMins.x < maxs.x && otherMaxs.x > mins.x && otherMins.y < maxs.y && otherMaxs.y > mins.y &&
           otherMins.z < maxs.z && otherMaxs.z > mins.z;
}

bool PlacesOnFoot::Place::Touches(const Entity& entity) const {
    if (HasLostGround(*this)) return false;
    const Vector3 top{BodyMaxs.x, BodyMaxs.y, isCrouched ? CrouchedHeight : BodyMaxs.z};
    return Box{entity.absBoundsMin, entity.absBoundsMax}.Overlaps(at + BodyMins, at + top);
}

void PlacesOnFoot::Add(Vector3 start) {
    PlayerCommandState standing;
    standing.state.origin = start;
    standing.groundEntity =
        Collision()
            .Trace(start, BodyMins, BodyMaxs, start - Vector3{0, 0, PlayerStep}, &PlayersBody(), ContentMask::Player)
            .entity;
    // The -1 marks a start: no step leads to it, and `DescribeWayTo` ends there.
    Add(standing, -1);
}

bool PlacesOnFoot::Add(const PlayerCommandState& arrived, int32_t from) {
    Place place;
    place.at = arrived.state.origin;
    place.isCrouched = (arrived.state.flags & PlayerMoveFlag::Crouched) != 0;
    place.isWet = IsSwimming(arrived);
    place.from = from;
    if (Entity* ground = arrived.groundEntity; ground && Carries(*ground)) {
        place.ground = ground;
        place.groundAt = ground->position;
    }
    // The number is given out before the place is in `all`, so a new place has to be appended
    // below without another one in between.
    const auto [cell, isNew] = known.emplace(CellOf(place), static_cast<int32_t>(all.size()));
    // Noted for known cells as well, for `FindPits` needs each way out of a place and not just the
    // one by which it was found.
    if (from >= 0) steps.emplace_back(from, cell->second);
    if (!isNew) return false;
    place.isOutside = IsOutside(place.at);
    open.push_back(static_cast<int32_t>(all.size()));
    all.push_back(place);
    return true;
}

void PlacesOnFoot::Grow() {
    FindDangers();
    NoteChanges();
    PlayerEntity& body = PlayersBody();
    Collision().UnlinkEntity(body);
    // `LeaveFrom` appends to `open`, so this goes by index until nothing new comes.
    for (size_t next = 0; next < open.size(); ++next)
        LeaveFrom(open[next]);
    open.clear();
    Collision().LinkEntity(body);
}

std::string PlacesOnFoot::DescribeWayTo(const Place& place) const {
    constexpr float straight = 0.9f;
    std::string way;
    Vector3 ahead;
    const Place* next = &place;
    // Goes back from the goal to a start and puts each point in front, so that the text reads
    // forwards. Stretches that run straight on are left out; a dot product below 0.9 means a turn
    // of more than about 26 degrees.
    for (const Place* last = next; last; last = last->from < 0 ? nullptr : &all[last->from]) {
        const Vector3 back = Normalized(next->at - last->at);
        if (last == next || last->from < 0 || Dot(back, ahead) < straight)
            way = fmt::format(" {:.0f} {:.0f} {:.0f},", last->at.x, last->at.y, last->at.z) + way;
        ahead = back;
        next = last;
    }
    if (!way.empty()) way.pop_back();
    return way;
}

void PlacesOnFoot::FindDangers() {
    constexpr int32_t deadly = 3; // ten times a second
    dangers.clear();
    for (const Entity* volume : EntitiesOfKind(Kinds::DamageVolume)) {
        const bool isSlow = volume->spawnOptions & HurtOption::Slow;
        if (volume->collisionKind == CollisionKind::Trigger && volume->damage >= deadly && !isSlow)
            dangers.push_back({volume->absBoundsMin, volume->absBoundsMax});
    }
    for (const EntityRef& thing : avoided)
        if (thing && !thing->answersTouch) dangers.push_back({thing->absBoundsMin, thing->absBoundsMax});
}

// Compares the solid entities with those of the last call. `shapes` has the boxes of what is at
// rest; what sets out moves to `moving` with the box that it left, until it arrives or is gone.
// Places near a changed box are opened again, and those on a ground that has moved and stopped get
// a counterpart at its new position.
void PlacesOnFoot::NoteChanges() {
    static constexpr Vector3 around{60, 60, 100};
    std::map<int32_t, Box> now, onTheirWay;
    for (const Entity* entity : ActiveEntities()) {
        const bool isSolid =
            entity->collisionKind == CollisionKind::Brush || entity->collisionKind == CollisionKind::Box;
        if (!isSolid) continue;
        const bool isAtRest = entity->velocity == ZeroVector && entity->angularVelocity == ZeroVector;
        if (isAtRest) now[entity->slotIndex] = {entity->absBoundsMin, entity->absBoundsMax};
        else if (shapes.contains(entity->slotIndex)) onTheirWay[entity->slotIndex] = shapes[entity->slotIndex];
        else if (moving.contains(entity->slotIndex)) onTheirWay[entity->slotIndex] = moving[entity->slotIndex];
    }
    for (const EntityRef& thing : avoided)
        if (thing && !thing->answersTouch) now[thing->slotIndex] = {thing->absBoundsMin, thing->absBoundsMax};
    std::vector<Box> changed;
    const auto compare = [&changed](const auto& these, const auto& others) {
        for (const auto& [slot, box] : these) {
            const auto other = others.find(slot);
            if (other == others.end() || Distance(box.mins, other->second.mins) > Moved ||
                Distance(box.maxs, other->second.maxs) > Moved)
                changed.push_back({box.mins - around, box.maxs + around});
        }
    };
    // The first finds what is new or has moved, at its present box, the second what has gone or
    // moved, at its old one. Both may open a way.
    compare(now, shapes);
    compare(shapes, now);
    for (const auto& [slot, box] : moving) // by now it has left for good, or arrived
        if (!onTheirWay.contains(slot)) changed.push_back({box.mins - around, box.maxs + around});
    shapes = std::move(now);
    moving = std::move(onTheirWay);

    // The count is taken first and the place copied, because `Add` below may lengthen `all` and
    // move its elements.
    for (int32_t i = 0, count = static_cast<int32_t>(all.size()); i < count; ++i) {
        const Place place = all[i];
        for (const Box& box : changed) {
            if (!box.Overlaps(place.at, place.at)) continue;
            open.push_back(i);
            break;
        }
        if (!HasLostGround(place) || place.ground->velocity != ZeroVector) continue;
        PlayerCommandState carried = StandingAt(place, 0);
        // He is carried as far as the ground went, and 1 higher to be clear of it: from a z of 24
        // on a lift that rose by 128 he gets to 153.
        carried.state.origin = place.at + place.ground->position - place.groundAt + Vector3{0, 0, 1};
        carried.groundEntity = place.ground;
        const bool hasLeft = IsOutside(carried.state.origin); // as a ferry does
        if (!hasLeft && IsFree(carried.state.origin, {})) Add(carried, i);
    }
}

void PlacesOnFoot::LeaveFrom(int32_t index) {
    const Place place = all[index];
    if (place.isOutside || HasLostGround(place)) return;
    if (!place.isCrouched && !IsFree(place.at, {})) return; // a wall has appeared there
    constexpr int stride = 6, crawl = 18;
    constexpr float free = 22, lowest = -18, runUp = 40;
    for (int yaw = 0; yaw < 360; yaw += StepOfSides) {
        const auto side = static_cast<float>(yaw);
        if (place.isWet) {
            Swim(index, side);
            continue;
        }
        const Vector3 way = Toward(side);
        const PlayerCommandState standing = StandingAt(place, side);
        PlayerCommandState running = standing;
        running.state.velocity = way * RunSpeed;

        PlayerCommandState walking = running;
        const bool arrives = Travel(walking, stride);
        if (!arrives && IsDeadlyAt(walking)) all[index].isAtDeath = true;
        const Vector3 made = walking.state.origin - place.at;
        // Six commands at full speed make about 6 * 300 / 60 = 30 units, so 22 means that hardly
        // anything held him up. Then he needs neither to leap nor to crawl, unless he fell by 18
        // or more: a leap may cross the gap.
        const bool isFree = Length(Vector2(made)) > free;
        if (arrives) Add(walking, index);
        if (arrives && isFree && made.z > lowest) continue;

        // Full speed at the leap takes 40 units of room behind him with a floor below them.
        // Without these he leaps from standing.
        const bool hasRunUp =
            IsFree(place.at + Vector3{0, 0, 2}, way * -runUp) && !IsFree(place.at - way * runUp, {0, 0, -PlayerStep});
        PlayerCommandState leaping = hasRunUp ? running : standing;
        leaping.command.upMove = Up;
        // `Travel` stores his state before commands 22 and 12 of the leap, if it lasts that long.
        // From each he then brakes, which finds landings short of the full leap, even when that
        // leap itself ends in death.
        std::array<Moment, 2> moments{{{22}, {12}}};
        if (Travel(leaping, 3, 0, moments)) Add(leaping, index);
        for (Moment& moment : moments) { // or he brakes in the air
            if (!moment.moving) continue;
            moment.moving->command.forwardMove = -Forward;
            if (Travel(*moment.moving, 3, moment.commands)) Add(*moment.moving, index);
        }
        if (isFree) continue;
        PlayerCommandState crawling = standing;
        crawling.command.upMove = -Up;
        if (Travel(crawling, crawl)) Add(crawling, index);
    }
}

// Ahead, up and down.
void PlacesOnFoot::Swim(int32_t index, float yaw) {
    // He looks up, ahead and down in turn, and strokes upwards as well when he looks up.
    constexpr int stroke = 48;
    for (const float pitch : {-45.0f, 0.0f, 45.0f}) {
        PlayerCommandState swimming = StandingAt(all[index], yaw);
        swimming.command.angles.x = pitch;
        swimming.command.upMove = pitch < 0 ? Up : 0;
        if (Travel(swimming, stroke)) Add(swimming, index);
    }
}

// So many commands, and on until he stands or swims. False when that kills him.
bool PlacesOnFoot::Travel(PlayerCommandState& moving, int commands, int done, std::span<Moment> moments) const {
    // `moving` is left as it was at the end even when the answer is false, and `LeaveFrom` looks
    // there for what killed him. Whoever has found no footing after 300 commands, which are 5
    // seconds, doesn't arrive either.
    constexpr int longest = 300;
    // With a gravity of 800 a fall from rest gets this fast after 1.75 seconds, or 1225 units.
    constexpr float deadlyFall = -1400;
    for (int i = done; i < longest; ++i) {
        for (Moment& moment : moments)
            if (moment.commands == i) moment.moving = moving;
        // Taken before the command, because landing ends the fall and its speed with it.
        const float fall = moving.state.velocity.z;
        PlayerMovement().Run(moving, PlayersBody());
        // One command is enough for a leap, and he shouldn't leap again on landing. In water the
        // stroke goes on.
        if (moving.command.Jumps() && !IsSwimming(moving)) moving.command.upMove = 0;
        if (IsDeadlyAt(moving)) return false;
        if (i + 1 >= commands && (moving.groundEntity || IsSwimming(moving))) return fall > deadlyFall;
    }
    return false;
}

bool PlacesOnFoot::IsDeadlyAt(const PlayerCommandState& moving) const {
    const bool burns = moving.liquidKind & (ContentFlag::Lava | ContentFlag::Slime);
    if (burns && moving.liquidLevel != LiquidLevel::Dry) return true;
    const Vector3 at = moving.state.origin;
    for (const Box& danger : dangers)
        if (danger.Overlaps(at + BodyMins, at + BodyMaxs)) return true;
    return false;
}

// Without any points in `inside` nowhere counts as outside.
bool PlacesOnFoot::IsOutside(Vector3 at) const {
    constexpr float far = 850;
    return !inside.empty() && std::ranges::none_of(inside, [at](Vector3 place) { return Distance(place, at) < far; });
}

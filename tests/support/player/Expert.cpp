#include "support/player/Expert.h"

#include "combat/items/ItemTable.h"
#include "combat/weapons/WeaponInHand.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/ItemIndex.h"
#include "entities/PlayerRecord.h"
#include "entities/Sides.h"
#include "foundation/GameMath.h"
#include "player/CommandWords.h"
#include "player/PlayerEntity.h"
#include "support/player/PlayersBody.h"
#include "support/player/PlayersHands.h"
#include "support/player/Surroundings.h"
#include "world/physics/Pose.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr int Second = PlayersHands::FramesPerSecond;
constexpr int Glance = Second / 10; // so often he thinks again
constexpr int Ambush = 4 * Second;  // so long he waits for somebody out of sight

const PlayerBelongings& Carried() {
    return PlayersBody().Record().carried;
}

int32_t Loaded(const ItemDef& gun) {
    return Carried().magazine[gun.magazineSlot];
}

// The share of its shots that hit, for a gun whose shots are together up to so far.
float Hits(float distance, float together) {
    return std::min(together / distance, 1.0f);
}

// Whom a gun is for.
struct Quarry {
    float distance = 350;
    bool isTough = false; // worth the fuel that he has kept
};

Quarry QuarryOf(const Character& foe) {
    constexpr float threeMen = 300;
    return {Distance(foe.position, PlayersBody().position), foe.maxHealth > threeMen};
}

// About the health that it takes in a second. A machine pistol eats the bullets of which a pistol makes much more.
float PowerOfGun(const ItemDef& gun, Quarry quarry) {
    constexpr int32_t plenty = 70;
    const float distance = quarry.distance, reachOfFlames = &gun == Carried().weapon ? 340 : 260;
    switch (gun.index) {
    case ItemIndex::Pistol: return (Carried().inventory[ItemIndex::LongBarrel] ? 68 : 34) * Hits(distance, 700);
    case ItemIndex::QuietPistol: return 15 * Hits(distance, 700);
    case ItemIndex::Shotgun: return 60 * Hits(distance, 170);
    case ItemIndex::MachinePistol: return (RoundsFor(gun) > plenty ? 100 : 14) * Hits(distance, 330);
    case ItemIndex::Rifle: return 65;
    case ItemIndex::Flamethrower: return quarry.isTough && distance < reachOfFlames ? 150 : 0;
    default: return 0; // among corners he'd blow himself up
    }
}

// He keeps the last rounds of each for when nothing else will do.
float WorthOfGun(const ItemDef& gun, Quarry quarry) {
    constexpr float enough = 30;
    if (!Carried().Has(gun.index) || gun.ammunition == 0) return 0;
    const auto rounds = static_cast<float>(RoundsFor(gun));
    return rounds == 0 ? 0 : PowerOfGun(gun, quarry) * std::min((rounds + enough) / (2 * enough), 1.0f);
}

bool IsGunBusy() {
    const auto state = PlayersBody().Record().weaponState;
    const ItemDef* gun = Carried().weapon;
    return !gun || (gun->magazineSize > 0 && Loaded(*gun) == 0) ||
           (state != WeaponState::Ready && state != WeaponState::Firing && state != WeaponState::WeaponDriven);
}

} // namespace

bool Expert::HasRounds() {
    return std::ranges::any_of(ItemTable::items, [](const ItemDef& gun) { return WorthOfGun(gun, {}) > 0; });
}

void Expert::Forget() {
    foes.clear();
    lastPlaces.clear();
    target = nullptr;
    fightsUntil = boldUntil = restsUntil = 0;
}

bool Expert::Fight(const Entity* victim) {
    const bool wasFighting = ++frame <= fightsUntil;
    LookAround(victim);
    ChooseTarget();
    const std::optional<Vector3> mark = target ? FindOpenMark(EyesOf(PlayersBody()), *target) : std::nullopt;
    if (mark || (target && danger > 0 && IsAfterHim(*target))) fightsUntil = frame + Ambush;
    if (!wasFighting) lastHit = frame;
    if (!target || IsInVain()) fightsUntil = 0;
    if (frame >= fightsUntil) return false;

    if (!wasFighting && frame - lastShot > 4 * Ambush) lastShot = frame; // a new fight: he is patient again
    if (!wasFighting || frame % Glance == 0) {
        const int now = hands.Now();
        TendGun(mark.has_value());
        if (hands.Now() != now) return true; // things have changed meanwhile
        stand = ChooseStand(foes, MakeUpMind(), stand);
    }
    Aim(mark);
    Move();
    return true;
}

// Whom he can't hurt he leaves behind for a while.
bool Expert::IsInVain() {
    constexpr int patience = 10 * Second, rest = 4 * Second;
    if (std::exchange(targetsHealth, target->health) > target->health) lastHit = frame;
    if (frame - lastHit > patience) restsUntil = frame + rest;
    return frame < restsUntil && danger == 0;
}

// Whoever is new and comes for him is waited for.
void Expert::LookAround(const Entity* victim) {
    constexpr float inRange = 2000, sureOfHitting = 900, inEarshot = 700, foresight = 4; // glances
    const PlayerEntity& body = PlayersBody();
    foes.clear();
    danger = 0;
    for (Entity* entity : ActiveEntities()) {
        const Character* actor = entity->AsActor();
        if (!actor || !actor->IsAlive() || (actor->worldFlags & WorldFlag::Hidden)) continue;
        const float distance = Distance(actor->position, body.position);
        const bool isAfterHim = IsAfterHim(*actor) && distance < inRange;
        const bool isWanted = isAfterHim || actor == victim || (actor->side > Side::Player && distance < sureOfHitting);
        if (!isWanted && !IsFightingComrade(*actor)) continue;
        Foe foe{actor, actor->position, isWanted && !actor->isImmune};
        if (isAfterHim) {
            const auto [last, isNew] = lastPlaces.emplace(actor->slotIndex, actor->position);
            if (isNew && distance < inEarshot) fightsUntil = frame + Ambush;
            if (frame % Glance == 0)
                foe.heading += (actor->position - std::exchange(last->second, actor->position)) * foresight;
        }
        foes.push_back(foe);
        danger += foe.DangerAt(EyesOf(body));
    }
}

// Of those in sight the one whose death spares him most, else the nearest who is after him.
void Expert::ChooseTarget() {
    constexpr int reaction = Second / 5;
    constexpr float loyalty = 1.5f, someDanger = 10;
    const Vector3 eye = EyesOf(PlayersBody());
    const Character* best = nullptr;
    float bestWorth = -Anywhere;
    for (const Foe& foe : foes) {
        if (!foe.isTarget) continue;
        float worth = -Distance(foe.who->position, eye);
        if (FindOpenMark(eye, *foe.who))
            worth = (foe.DangerAt(eye) + someDanger) / foe.who->health * (foe.who == target ? loyalty : 1);
        else if (!IsAfterHim(*foe.who) && foe.who != target) continue;
        if (worth <= bestWorth) continue;
        best = foe.who;
        bestWorth = worth;
    }
    if (best == target) return;
    firesFrom = frame + reaction;
    targetsHealth = 0;
    target = best;
}

// He changes and loads it while nobody is near or has a line. Whom he doesn't see yet he will meet nearer.
void Expert::TendGun(bool hasMark) {
    constexpr float near = 300, trouble = 1.4f; // of a change
    Quarry quarry = QuarryOf(*target);
    const bool hasTime = danger == 0 && quarry.distance > near;
    if (!hasMark) quarry.distance = std::min(quarry.distance, Quarry{}.distance);
    const ItemDef* held = Carried().requestedWeapon ? Carried().requestedWeapon : Carried().weapon;
    const auto worth = [&](const ItemDef& gun) { return WorthOfGun(gun, quarry) * (&gun == held ? trouble : 1); };
    const ItemDef& best = *std::ranges::max_element(ItemTable::items, {}, worth);
    if (&best != held) {
        if (worth(best) > 0 && (hasTime || quarry.isTough || !held || worth(*held) == 0)) hands.Wield(best.name);
    } else if (hasTime && !hasMark && Loaded(best) <= best.magazineSize / 2 && RoundsFor(best) > Loaded(best)) {
        hands.Order(CommandWord::Reload);
    }
}

// Whom he doesn't get from cover he has to step out to at last.
Resolve Expert::MakeUpMind() {
    constexpr Resolve cautious{.worthOfShot = 8}, bold{.worthOfShot = 150, .mayCrouch = false};
    constexpr int patience = 3 * Second, sally = 2 * Second;
    if (IsGunBusy()) return {};
    if (frame - lastShot > patience) boldUntil = frame + sally;
    return frame < boldUntil ? bold : cautious;
}

// Without a mark, at where it will come round the corner.
void Expert::Aim(std::optional<Vector3> mark) {
    constexpr float turn = 12, unsteadiness = 0.25f; // degrees: in a frame, beside the mark
    if (frame % (2 * Glance) == 0) {
        std::normal_distribution<float> miss(0, unsteadiness);
        tremor.x = miss(hands.random);
        tremor.y = miss(hands.random);
    }
    const float yaw = PlayersBody().Record().lookAngles.y;
    const Vector2 angles = PlayersHands::AnglesTo(mark.value_or(target->Middle()));
    const float missing = std::remainder(angles.y + tremor.y - yaw, 360.0f);
    hands.Look(angles.x + tremor.x, yaw + std::clamp(missing, -turn, turn));
    const ItemDef* gun = Carried().weapon;
    const bool fires =
        mark && frame >= firesFrom && std::abs(missing) < turn && gun && WorthOfGun(*gun, QuarryOf(*target)) > 0;
    if (fires) lastShot = frame;
    hands.HoldMouse(fires);
}

// He taps the keys so that he stops where he wants to.
void Expert::Move() const {
    constexpr float briskness = 12, topSpeed = 300, slack = 25, there = 14;
    const PlayerEntity& body = PlayersBody();
    const Vector3 way{stand.place.x - body.position.x, stand.place.y - body.position.y, 0};
    const float distance = Length(way);
    const Vector3 push = Normalized(way) * std::min(distance * briskness, topSpeed + 2 * slack) - body.velocity;
    const Axes axes = GameMath::AnglesToAxes({0, body.Record().lookAngles.y, 0});
    const float ahead = Dot(push, axes.forward), right = Dot(push, axes.right);
    hands.Hold("w", ahead > slack);
    hands.Hold("s", ahead < -slack);
    hands.Hold("d", right > slack);
    hands.Hold("a", right < -slack);
    hands.Hold("c", stand.crouches && distance < there);
    hands.Hold("space", false);
}

#include "render/world/IdlePoses.h"

#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "characters/decisions/PlayerWeapon.h"
#include "entities/Character.h"
#include "entities/IdlePose.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "world/EntitySearch.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

// Nobody comes up to him, and he says nothing.
bool IsAtEase(const Character& person) {
    const bool isStill = person.IsAlive() && IsStanding(person) && !PlaysRole(person, MoveRole::Rest) &&
                         IsUpright(person) && person.standingOn && person.burnTime == 0;
    const bool isBusy = person.enemy || person.speechEndTime >= Level().levelTime ||
                        (person.actorFlags & ActorFlag::KeepsGesturing) ||
                        (person.turnsTo && person.turnsTo->isPlayer && IsArmedPlayer(*person.turnsTo));
    return isStill && !isBusy;
}

bool IsAtFire(const Character& person) {
    constexpr float warm = 100;
    for (const Entity* fire : EntitiesOfKind(Kinds::FlameLarge))
        if (Distance(fire->position, person.position) < warm && IsInFront(person, *fire)) return true;
    return false;
}

// 0: there is none, as beasts have no torso.
int32_t FirstIdleFrame(const Character& person) {
    const ModelSlot& torso = (*person.modelSlots)[BodySlot::Torso];
    const ModelFile* model = torso.model ? torso.model->file.get() : nullptr;
    return model ? std::max(model->frameCount - IdlePose::FramesOfAll, 0) : 0;
}

std::span<const IdlePose::Index> PosesOf(const Character& person) {
    using namespace IdlePose;
    static constexpr Index usual[] = {ArmsFolded, HandsOnHips, HandsBehind, HandsInBelt},
                           pious[] = {HandsInSleeves, HandsBehind, ArmsFolded}, holding[] = {HandOnHip, HandInBelt},
                           withGun[] = {GunShouldered, GunAcross, GunLowered}, warm[] = {HandsAtFire};
    if (FirstIdleFrame(person) == 0) return {};
    const ModelSlots& slots = *person.modelSlots;
    const auto holds = [&](int32_t slot) { return slots[slot].model && slots[slot].IsWhole(); };
    if (holds(BodySlot::OtherWeapon)) return {};
    if (holds(BodySlot::Weapon)) {
        const bool isLong =
            person.kindId == Kinds::Guard || person.kindId == Kinds::Soldier || person.kindId == Kinds::Trooper;
        return isLong ? std::span<const Index>(withGun) : holding;
    }
    if (IsAtFire(person)) return warm;
    return person.skinNames.find("habit") != std::string::npos ? std::span<const Index>(pious) : usual;
}

// What somebody does who stands about, again and again.
struct Movement {
    float start, seconds;
    IdlePose::Frame frame;
};
constexpr float Round = 25;
constexpr Movement Movements[] = {
    {0, 0.8f, IdlePose::Still},          {1.7f, 0.06f, IdlePose::Blinks}, {1.85f, 0.06f, IdlePose::Still},
    {3, 1.6f, IdlePose::Swayed},         {6.8f, 1.4f, IdlePose::Still},   {9, 0.06f, IdlePose::Blinks},
    {9.15f, 0.06f, IdlePose::Still},     {10, 0.7f, IdlePose::LooksLeft}, {12.4f, 0.9f, IdlePose::Still},
    {14, 0.06f, IdlePose::Blinks},       {14.2f, 0.06f, IdlePose::Still}, {15, 1.5f, IdlePose::Swayed},
    {18.6f, 0.8f, IdlePose::LooksRight}, {21.2f, 0.9f, IdlePose::Still},  {23, 0.06f, IdlePose::Blinks},
    {23.15f, 0.06f, IdlePose::Still},
};

float Eased(float share) {
    return share * share * (3 - 2 * share);
}

} // namespace

bool IdlePoses::IsShownNear(int32_t pose, const Entity& person, std::span<Entity* const> people) const {
    constexpr float near = 250;
    return std::ranges::any_of(people, [&](const Entity* other) {
        return other != &person && Distance(other->position, person.position) < near &&
               static_cast<size_t>(other->slotIndex) < standing.size() && standing[other->slotIndex].pose == pose;
    });
}

// Another one than before, which nobody beside him has either.
int32_t IdlePoses::ChoosePose(const Character& person, std::span<Entity* const> people) const {
    const std::span<const IdlePose::Index> poses = PosesOf(person);
    if (poses.empty()) return -1;
    const int32_t before = standing[person.slotIndex].pose;
    const auto known = std::ranges::find(poses, before);
    const size_t first = known == poses.end() ? person.slotIndex : known - poses.begin() + 1;
    for (size_t i = 0; i < poses.size(); ++i)
        if (const int32_t pose = poses[(first + i) % poses.size()]; !IsShownNear(pose, person, people)) return pose;
    return poses[first % poses.size()];
}

void IdlePoses::Update(std::span<Entity* const> people, float levelTime) {
    constexpr float outOfSight = 1, comingSeconds = 0.7f, goingSeconds = 0.3f, kept = 40;
    now = levelTime;
    for (const Entity* entity : people) {
        const Character* person = entity->AsCharacter();
        if (!person || !person->modelSlots) continue;
        const auto slot = static_cast<size_t>(person->slotIndex);
        if (slot >= standing.size()) standing.resize(slot + 1);
        Standing& his = standing[slot];
        const float passed = now - std::exchange(his.seenAt, now);
        const bool hasJustCome = passed < 0 || passed > outOfSight;
        const bool isAtEase = IsAtEase(*person);
        if (isAtEase && (hasJustCome || (his.share == 0 && now > his.keptUntil))) {
            his.pose = ChoosePose(*person, people);
            his.keptUntil = now + kept + static_cast<float>(slot % 7) * 3;
        }
        const bool stands = isAtEase && his.pose >= 0 && now <= his.keptUntil;
        if (hasJustCome) his.share = stands ? 1 : 0;
        else his.share = std::clamp(his.share + (stands ? passed / comingSeconds : -passed / goingSeconds), 0.0f, 1.0f);
    }
}

float IdlePoses::ShareOf(const Character& person) const {
    const auto slot = static_cast<size_t>(person.slotIndex);
    return slot < standing.size() ? Eased(standing[slot].share) : 0;
}

FrameBlend IdlePoses::FramesOf(const Character& person) const {
    const int32_t first = FirstIdleFrame(person) + standing[person.slotIndex].pose * IdlePose::FrameCount;
    const float time = std::fmod(now + static_cast<float>(person.slotIndex) * 7.3f, Round);
    const auto next = std::ranges::upper_bound(Movements, time, {}, &Movement::start);
    const Movement& movement = *(next - 1);
    const Movement& before = &movement == Movements ? std::end(Movements)[-1] : *(next - 2);
    return {first + before.frame, first + movement.frame,
            Eased(std::min((time - movement.start) / movement.seconds, 1.0f))};
}

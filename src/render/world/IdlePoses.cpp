/*
 * Chooses an idle pose for people who stand about, from the last frames of their models, and
 * blends it in over the frames they play and out again. Update notes the time, then for each
 * character with body slots finds his manner, picks a pose that suits it and moves his shares and
 * his glance one step on. The results stay in `standing`, by entity slot, from frame to frame.
 * SharesOf and FramesOf read them, so Update has to come first, and FramesOf has a meaning only
 * where SharesOf gives more than 0.
 */
#include "render/world/IdlePoses.h"

#include "assets/ModelCache.h"
#include "assets/ModelFile.h"
#include "characters/gunners/VariantGunner.h"
#include "characters/quarrels/PlayerWeapon.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/Kinds.h"
#include "entities/LevelRecord.h"
#include "foundation/GameMath.h"
#include "world/CharacterRelations.h"
#include "world/EntitySearch.h"
#include "world/physics/Pose.h"
#include "world/Senses.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace {

// He has just told the player to stop, to go or to put his weapon away.
bool IsWarning(const Character& person) {
    // The warning outlasts the grace by a second: with graceUntil at 40 he holds it until level
    // time 41.
    constexpr float inReach = 600, afterGrace = 1;
    const Character* player = Player();
    if (!player || !player->IsAlive() || Distance(player->position, person.position) > inReach) return false;
    const Relation* relation = Relations().FindRelation(person, *player);
    // A graceUntil of 0 means that no grace was given. Without that test everybody in front of the
    // player would seem to warn him during the first second of a level.
    return relation && relation->state != RelationState::Allied && relation->graceUntil != 0 &&
           Level().levelTime < relation->graceUntil + afterGrace && IsInFront(person, *player);
}

// Those of his moves in a fight that leave his hands free.
bool IsStepping(const Character& person) {
    using namespace MoveRole;
    return std::ranges::any_of(
        std::array{GoalWalk, GoalWalkBack, Walk, SideStepLeft, SideStepRight, Airborne, JumpLand},
        [&](Index role) { return HasRole(person, role) && PlaysRole(person, role); });
}

// Nobody comes up to whoever is at ease, and he says nothing.
IdlePoses::Manner MannerOf(const Character& person) {
    using enum IdlePoses::Manner;
    if (!person.IsAlive() || !IsUpright(person) || person.burning.time != 0) return Busy;
    if (person.enemy) {
        // With an enemy he is never AtEase or Warning: he is Fighting while he stands or steps, if
        // he can and means to fight, and Busy otherwise.
        const bool means = person.CanFight() && !IsHarmless(person);
        return means && (PlaysRole(person, MoveRole::Stand) || IsStepping(person)) ? Fighting : Busy;
    }
    if (!IsStanding(person) || !person.standingOn) return Busy;
    if (IsWarning(person)) return Warning;
    // A spokeUntil that equals the level time still counts as speaking.
    const bool isBusy = PlaysRole(person, MoveRole::Rest) || person.voice.spokeUntil >= Level().levelTime ||
                        person.voice.keepsGesturing ||
                        (person.attention.to && person.attention.to->isPlayer && IsArmedPlayer(*person.attention.to));
    return isBusy ? Busy : AtEase;
}

bool IsAtFire(const Character& person) {
    constexpr float warm = 100;
    for (const Entity* fire : EntitiesOfKind(Kinds::FlameLarge))
        if (Distance(fire->position, person.position) < warm && IsInFront(person, *fire)) return true;
    return false;
}

// 0: there is none, as beasts have no torso.
int32_t FirstIdleFrame(const Character& person) {
    const ModelSlot& torso = (*person.model.slots)[BodySlot::Torso];
    const ModelFile* model = torso.model ? torso.model->file.get() : nullptr;
    // The idle frames are the last FramesOfAll of the torso's model. A model with no more frames
    // than that gives 0 too, and so counts as having none.
    return model ? std::max(model->frameCount - IdlePose::FramesOfAll, 0) : 0;
}

// The poses that suit his manner and what he holds, in the order in which ChoosePose goes through
// them. Empty if his model has no idle frames, or if he is at ease with something in the other
// weapon slot. Busy isn't told apart from Fighting here, so callers must sort it out before.
std::span<const IdlePose::Index> PosesOf(const Character& person, IdlePoses::Manner manner) {
    using namespace IdlePose;
    // They are static because the spans returned point into them after the call.
    static constexpr Index usual[] = {ArmsFolded, HandsOnHips, HandsBehind, HandsInBelt, HandAtChin},
                           pious[] = {HandsInSleeves, HandsBehind, ArmsFolded}, holding[] = {HandOnHip, HandInBelt},
                           withGun[] = {GunShouldered, GunAcross, GunLowered}, warm[] = {HandsAtFire},
                           warning[] = {HandRaised}, fighting[] = {FistsUp}, aiming[] = {GunLevelled};
    if (FirstIdleFrame(person) == 0) return {};
    const ModelSlots& slots = *person.model.slots;
    const auto holds = [&](int32_t slot) { return slots[slot].model && slots[slot].IsWhole(); };
    const bool hasLongGun = holds(BodySlot::Weapon) && dynamic_cast<const VariantGunner*>(&person);
    if (manner != IdlePoses::Manner::AtEase)
        return hasLongGun ? aiming : manner == IdlePoses::Manner::Warning ? warning : fighting;
    if (holds(BodySlot::OtherWeapon)) return {};
    // The explicit span is needed as the two arrays differ in length and would otherwise decay to
    // pointers that have lost it.
    if (holds(BodySlot::Weapon)) return hasLongGun ? std::span<const Index>(withGun) : holding;
    if (IsAtFire(person)) return warm;
    return person.outfit.clothes.find("habit") != std::string::npos ? std::span<const Index>(pious) : usual;
}

// What somebody does who stands about, again and again: between these seconds of a round.
struct Habit {
    float from, to;
    IdlePose::Frame frame;
};
// After so many seconds the habits begin again. Their times must lie within 0 and Round and not
// overlap, as the first match is taken.
constexpr float Round = 25;
constexpr Habit Habits[] = {
    {1.7f, 1.8f, IdlePose::Blinks},   {3, 6.8f, IdlePose::Swayed},      {9, 9.1f, IdlePose::Blinks},
    {10, 12.2f, IdlePose::LooksLeft}, {14, 14.1f, IdlePose::Blinks},    {15, 18.4f, IdlePose::Swayed},
    {20, 22, IdlePose::LooksRight},   {23.5f, 23.6f, IdlePose::Blinks},
};

// The frame that his glance should move to, and how far. The default is to stand still.
struct Wish {
    IdlePose::Frame frame = IdlePose::Still;
    float share = 0;
};

// His eyes follow the player who comes by; else he does what he always does.
Wish WishOf(const Character& person, float now) {
    constexpr float notices = 170, ahead = 5, farthestBack = 80, wholeTurn = 42; // the angles in degrees
    // The slot shifts each person's round, or all would blink at once. At time 10, slot 1 is at
    // 17.3 and sways, while slot 2 is at 24.6 and stands still.
    const float time = std::fmod(now + static_cast<float>(person.slotIndex) * 7.3f, Round);
    const auto* habit = std::ranges::find_if(Habits, [&](const Habit& it) { return time >= it.from && time < it.to; });
    const Wish usual = habit == std::end(Habits) ? Wish{} : Wish{habit->frame, 1};
    const Character* player = Player();
    if (!player || Distance(player->position, person.position) > notices) return usual;
    // The remainder brings the angle to between -180 and 180: facing 10 with the player at 350
    // gives -20, not 340.
    const float aside =
        std::remainder(GameMath::YawToward(person.position, player->position) - person.eulerAngles.y, 360.0f);
    if (std::fabs(aside) > farthestBack) return usual;
    // The player is almost straight ahead, so he looks at him without turning or swaying, and only
    // blinks.
    if (std::fabs(aside) < ahead) return usual.frame == IdlePose::Blinks ? usual : Wish{};
    // The share grows with the angle: 21 degrees aside is half of the look, and from 42 on it is
    // the whole.
    return {aside > 0 ? IdlePose::LooksLeft : IdlePose::LooksRight, std::min(std::fabs(aside) / wholeTurn, 1.0f)};
}

// How long the whole way from 0 to 1 takes. A blink of 0.1 seconds in Habits thus has time to
// close.
float SecondsFor(IdlePose::Frame frame) {
    return frame == IdlePose::Blinks ? 0.06f : frame == IdlePose::Swayed ? 1.5f : 0.6f;
}

// Goes at most `step` towards the target and never past it. The step must not be negative, or the
// bounds of the clamp would be the wrong way round.
float Approach(float value, float target, float step) {
    return value + std::clamp(target - value, -step, step);
}

// Starts and ends gently: 0, 0.5 and 1 stay as they are, while 0.25 becomes about 0.16.
float Eased(float share) {
    return share * share * (3 - 2 * share);
}

} // namespace

// Compares the poses and places last recorded, which for those who come later in the same Update
// are still from before. His slot must exist in `standing`.
bool IdlePoses::IsShownNear(int32_t pose, const Character& person) const {
    constexpr float near = 250;
    return std::ranges::any_of(standing, [&](const Standing& other) {
        return &other != &standing[person.slotIndex] && other.pose == pose &&
               Distance(other.place, person.position) < near;
    });
}

// Another one than before, which nobody beside him has either.
int32_t IdlePoses::ChoosePose(const Character& person, Manner manner) const {
    const std::span<const IdlePose::Index> poses = PosesOf(person, manner);
    if (poses.empty()) return -1;
    const int32_t before = standing[person.slotIndex].pose;
    const auto known = std::ranges::find(poses, before);
    // The search starts after the pose he had. If that isn't in this list, his slot spreads people
    // over it: slot 7 with five poses starts at index 2.
    const size_t first = known == poses.end() ? person.slotIndex : known - poses.begin() + 1;
    for (size_t i = 0; i < poses.size(); ++i)
        if (const int32_t pose = poses[(first + i) % poses.size()]; !IsShownNear(pose, person)) return pose;
    // Neighbours have them all, so he shares one. That is also how several people can raise their
    // fists side by side.
    return poses[first % poses.size()];
}

void IdlePoses::Update(std::span<Entity* const> people, float now) {
    // Set before the loop, as the other Update measures against it.
    lastUpdate = now;
    for (const Entity* entity : people)
        if (const Character* person = entity->AsCharacter(); person && person->model.slots) Update(*person);
}

void IdlePoses::Update(const Character& person) {
    constexpr float outOfSight = 1, kept = 40, comingSeconds = 0.7f, goingSeconds = 0.2f, quickly = 0.25f;
    constexpr float longAgo = 100; // unseen, he has done all that takes time
    const auto slot = static_cast<size_t>(person.slotIndex);
    // Growing may move the whole vector, so the reference below is taken only afterwards.
    if (slot >= standing.size()) standing.resize(slot + 1);
    Standing& his = standing[slot];
    his.place = person.position;
    // Reads the old time and stores the new one in one go.
    const float sinceSeen = lastUpdate - std::exchange(his.seenAt, lastUpdate);
    // A negative time means that the clock was set back. The initial seenAt of -1000 makes the
    // first sight count as coming, too.
    const bool hasJustCome = sinceSeen < 0 || sinceSeen > outOfSight;
    // So long a time completes each blend at once, so that nobody is seen folding his arms as he
    // comes into view.
    const float passed = hasJustCome ? longAgo : sinceSeen;

    const Manner manner = MannerOf(person);
    const bool isOver = manner != his.manner || lastUpdate > his.keptUntil;
    // While he is watched, the pose changes only once the old one has faded out, or his arms would
    // jump from one to the other.
    if (manner != Manner::Busy && (hasJustCome || (his.shares.body == 0 && isOver))) {
        his.pose = ChoosePose(person, manner);
        his.manner = manner;
        // The slot spreads the ends, so that neighbours don't change together: slot 9 keeps his
        // pose for 40 + 2 * 3 = 46 seconds.
        his.keptUntil = lastUpdate + kept + static_cast<float>(slot % 7) * 3;
    }
    // When manner or time runs out this turns false, the body fades to 0, and then the choice
    // above can take place.
    const bool stands = manner != Manner::Busy && manner == his.manner && his.pose >= 0 && lastUpdate <= his.keptUntil;
    const float coming = manner == Manner::AtEase ? comingSeconds : quickly;
    // With 0.05 seconds passed, a raised hand comes by a fifth and goes by a quarter.
    const float step = passed / (stands ? coming : goingSeconds);
    his.shares.body = Approach(his.shares.body, stands ? 1 : 0, step);
    // The legs get the pose only while he stands, so a fighter who steps keeps his fists up over
    // walking legs.
    his.shares.legs = Approach(his.shares.legs, stands && IsStanding(person) ? 1 : 0, step);

    // From one frame to another he comes back to where he stands still.
    const Wish wish = WishOf(person, lastUpdate);
    // A new frame is taken only at 0, since FramesOf blends from the pose's first frame to a
    // single other one.
    if (his.moved == 0) his.frame = wish.frame;
    his.moved = Approach(his.moved, his.frame == wish.frame ? wish.share : 0, passed / SecondsFor(his.frame));
}

// Whoever is out of the picture may still throw his shadow into it, and has perhaps gone on.
IdlePoses::Shares IdlePoses::SharesOf(const Character& person) const {
    const auto slot = static_cast<size_t>(person.slotIndex);
    if (slot >= standing.size()) return {};
    const Standing& his = standing[slot];
    // If he wasn't updated in this frame, his record holds only as long as his manner is still the
    // one it was made for. Otherwise he shows the frames that he plays.
    const bool isTrue = his.seenAt == lastUpdate || MannerOf(person) == his.manner;
    return isTrue ? Shares{Eased(his.shares.body), Eased(his.shares.legs)} : Shares{};
}

FrameBlend IdlePoses::FramesOf(const Character& person) const {
    const Standing& his = standing[person.slotIndex];
    // Each pose has FrameCount frames in a row. A pose of -1 would point before the first of them,
    // but then his shares are 0.
    const int32_t first = FirstIdleFrame(person) + his.pose * IdlePose::FrameCount;
    return {first, first + his.frame, Eased(his.moved)};
}

/*
 * Translates between the function an entity thinks with and the number a save holds in its place.
 * Both directions search one constant table, NumberOfThink by function and ThinkOfNumber by
 * number, so a row added there serves saving and loading alike. What the table lacks becomes -1 on
 * the way out and null on the way back. Since -1 is no row's number, an entity without a think
 * also comes back without one.
 */
#include "characters/base/Actor.h"
#include "characters/decisions/DelayedDecisions.h"
#include "characters/markers/HuntMarker.h"
#include "characters/markers/PlacesToGo.h"
#include "combat/items/ItemPickup.h"
#include "combat/shots/Projectiles.h"
#include "entities/SavedFields.h"
#include "objects/creatures/SmallCreature.h"
#include "objects/movers/DoorMover.h"
#include "objects/movers/Lift.h"
#include "objects/movers/Trains.h"
#include "objects/movers/WallSwitch.h"
#include "objects/props/Breakables.h"
#include "objects/props/Crates.h"
#include "objects/props/ExplosiveProps.h"
#include "objects/props/LightObjects.h"
#include "objects/props/Prop.h"
#include "objects/trader/Trader.h"
#include "objects/triggers/EffectPlaces.h"
#include "objects/triggers/GroupVolumes.h"
#include "objects/triggers/MapProgress.h"
#include "objects/triggers/RepeatingTimer.h"
#include "objects/triggers/Trigger.h"
#include "story/ErrandSpots.h"
#include "story/films/Film.h"
#include "story/MeetingPoint.h"
#include "story/StoryTimers.h"
#include "world/DelayedUse.h"

#include <algorithm>

// The thinks that saves name, each by a number which it keeps for good. A think that isn't here is over after a load.

namespace {

// Both fields must be unique across the table, since a search stops at the first row that matches.
struct SavedThink {
    int32_t number;
    ThinkFunction think;
};

// Each method gives its own instance of RunMethod, whose address then stands for that method.
// NumberOfThink can only find a think that was set through the same instance.
template <auto Method> constexpr ThinkFunction Run = &Entity::RunMethod<Method>;

// The numbers are written out and not counted from the position, so rows can be moved or removed
// without shifting the others. After 9 comes 20: a save that holds 12 finds no row and gets null.
// A new row needs a number that was never used, or older saves would start the wrong think.
constexpr SavedThink SavedThinks[] = {
    {0, Run<&PlaceAside::Think>},
    {1, Run<&LiftApproach::Think>},
    {2, Run<&Surprise::Think>},
    {3, Run<&QuarrelJoiner::Think>},
    {4, Run<&DisplayCase::ExplodedThink>},
    {5, Run<&DisplayCase::OpenedThink>},
    {6, Run<&DoorMover::AngularMoveBegin>},
    {7, Run<&DoorMover::AngularMoveDone>},
    {8, Run<&DoorMover::AngularMoveFinal>},
    {9, Run<&Prop::Think>},
    {20, Run<&WallSwitch::ReturnThink>},
    {23, Run<&Actor::Act>},
    {24, Run<&Actor::TriggeredSpawnThink>},
    {25, Run<&HuntMarker::Think>},
    {27, Run<&Crate::BreakThink>},
    {37, Run<&Film::Think>},
    {41, Run<&DoorMover::Close>},
    {43, Run<&ItemPickup::EndThrow>},
    {44, Run<&DraggableProp::SettleThink>},
    {46, Run<&MeetingPoint::StartCall>},
    {47, Run<&MeetingPoint::ReleaseCharacters>},
    {48, Run<&MeetingPoint::CallCharacters>},
    {49, Run<&MeetingPoint::Rearm>},
    {50, Run<&Fish::Think>},
    {52, Run<&CreatureSpawner::Think>},
    {55, Run<&Entity::FreeSelf>},
    {56, Run<&Lift::FindFirstPoint>},
    {57, Run<&RepeatingTimer::Think>},
    {59, Run<&Trader::Think>},
    {62, Run<&Grenade::Think>},
    {67, Run<&ItemPickup::DropToFloor>},
    {69, Run<&LastWords::Think>},
    {70, Run<&Lift::GoToNextPoint>},
    {71, Run<&StandingFlame::Think>},
    {72, Run<&ShatteringProp::Think>},
    {73, Run<&BellSpot::Think>},
    {74, Run<&ForemanSpot::Think>},
    {75, Run<&Mover::BeginConstantMove>},
    {77, Run<&Mover::FinishMove>},
    {78, Run<&Mover::CalcMove>},
    {79, Run<&Trigger::RearmThink>},
    {83, Run<&DisplayCase::SettleThink>},
    {85, Run<&BurstingProp::Think>},
    {88, Run<&Rat::Think>},
    {91, Run<&ShotWatcher::Think>},
    {92, Run<&SmokeEmitter::Think>},
    {95, Run<&FlagWatcher::Think>},
    {96, Run<&ExplosionPoint::Explode>},
    {98, Run<&Mover::AccelStepThink>},
    {101, Run<&DoorMover::SyncTeamSpeeds>},
    {103, Run<&CrumblingProp::AnimationThink>},
    {104, Run<&DelayedUse::Think>},
    {106, Run<&BurstingProp::AnimationThink>},
    {107, Run<&FirePoint::Think>},
    {111, Run<&LightBeam::Think>},
    {114, Run<&RainVolume::Think>},
    {116, Run<&Oven::Think>},
    {120, Run<&DoorMover::SpawnTriggerField>},
    {128, Run<&DraggableProp::ScrapeSoundThink>},
    {129, Run<&HeavyProp::FallApart>},
    {130, Run<&TopplingProp::Think>},
    {133, Run<&Actor::StartThinkGround>},
    {134, Run<&EffectBurst::Burst>},
};

} // namespace

// A null think matches no row and gives -1, like any that isn't listed.
int32_t NumberOfThink(ThinkFunction think) {
    const SavedThink* row = std::ranges::find(SavedThinks, think, &SavedThink::think);
    return row == std::end(SavedThinks) ? -1 : row->number;
}

// 20 gives WallSwitch::ReturnThink and 21 gives null, so the caller must be ready for null.
ThinkFunction ThinkOfNumber(int32_t number) {
    const SavedThink* row = std::ranges::find(SavedThinks, number, &SavedThink::number);
    return row == std::end(SavedThinks) ? nullptr : row->think;
}

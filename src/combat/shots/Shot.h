#pragma once

#include "combat/damage/DamageTypes.h"
#include "foundation/Vector.h"
#include "world/collision/TraceResult.h"

#include <cstdint>

class Entity;

// One bullet, pellet or blow on its way.
struct Shot {
    Entity& shooter;
    Vector3 start;
    Vector3 aim; // unit vector
    int32_t damage = 0;
    int32_t knockback = 0;
    DamageCause cause = DamageCause::Generic;

    bool isQuiet = false;     // as Bullet has it
    Vector3 end;              // how far it would go
    TraceResult trace = {};   // what it has struck so far
    int32_t surfaceFlags = 0; // of that
    bool underwater = false;
    Vector3 liquidEntry = {};
    bool hidesEffect = false; // too many effects near the shooter
    int32_t bloodMark = 0;    // size of the mark behind a struck head; 0: any
    int32_t struckPart = -1;  // BodySlot

    Hit HitAt(Vector3 point, Vector3 normal) const;
};

// What a shot or a blow meets first. It goes past whom the shooter's weapon spares.
TraceResult TraceShot(const Entity& shooter, Vector3 from, Vector3 to, int32_t mask);

// Follows the line of a shot at a character into the box that it struck, where the parts of the body decide. Deals the
// damage, to that character or to what stands behind it.
enum class PartResult {
    Part,     // a part of a body was struck
    Ordinary, // something else took the damage
    Passed,   // the shot went between the parts; shot.trace tells where it ended
};
PartResult ResolveParts(Shot& shot, int32_t passes);

// Of a liquid that takes ripples.
bool IsWater(const TraceResult& surface);

// SurfaceFlag of what was struck; a prop has its own.
int32_t StruckSurface(const TraceResult& trace);

// What is heard when something hard strikes a surface; takes its SurfaceFlag.
int32_t ImpactSound(int32_t surface);

bool IsSky(const TraceResult& trace);

// What one sees where a bullet strikes, unless it hides that.
void ShowImpact(const Shot& shot);
// The player's are heard there, but for quiet ones.
void MakeImpactNoise(const Shot& shot);
// Both of them, and the mark that it leaves on what nothing can hurt.
void DeflectShot(const Shot& shot);
// A blow at something hard is seen and heard.
void StrikeSurface(Entity& shooter, const TraceResult& trace);

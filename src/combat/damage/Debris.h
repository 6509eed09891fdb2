#pragma once

#include "combat/damage/Rubble.h"

#include <string_view>

enum class Blast;

namespace DebrisModel {
inline constexpr std::string_view CrateA = "models/props/debris/crate_a.tri";
inline constexpr std::string_view CrateB = "models/props/debris/crate_b.tri";
inline constexpr std::string_view CrateC = "models/props/debris/crate_c.tri";
inline constexpr std::string_view Bolt = "models/props/debris/metal_a.tri";
inline constexpr std::string_view BentSheet = "models/props/debris/metal_b.tri";
} // namespace DebrisModel

// A piece of a prop, a wall or a crate.
class DebrisPiece : public Rubble {
public:
    static constexpr int32_t OfProp = 280, OfCrate = 281; // its kinds

    explicit DebrisPiece(int32_t kind);

    // Away from what broke, faster with a greater scale.
    void Launch(Entity& source, Vector3 baseVelocity, std::string_view modelName, float scale, Vector3 start);

private:
    bool isCratePiece;
};

// Loads the models of the pieces before something breaks in the middle of a fight.
void PrecacheDebris(int32_t propKind);
void PrecacheCrateDebris();

// Fourteen pieces of what a prop is made of, faster the greater its damage is; fewer when the slots run out, false
// then.
bool ThrowPieces(Entity& prop);
// Frees the prop first, so that the pieces can have its slot.
bool BreakIntoPieces(Entity& prop);
// Chunks and dust from all over a prop, as many as the player wants to see.
void Crumble(Entity& prop);
// Twenty-two from a crate.
bool ThrowCratePieces(Entity& crate);
bool ThrowPiece(int32_t kind, Entity& source, std::string_view modelName, float scale, Vector3 start);

// The flash and the sound of an explosion as strong as the source's damage; it hurts nobody.
void ShowExplosion(const Entity& source, Blast kind, Vector3 place);
// Whatever stands where it mustn't.
void ExplodeAndFree(Entity& entity);

// What a prop holds until it breaks. HoldItem takes only what the game knows; DropHeldItem is false when there is
// nothing.
void HoldItem(Entity& entity, std::string_view item);
bool DropHeldItem(Entity& entity);

// Shows an entity fainter with each of its last `thinks`.
void FadeOut(Entity& entity, int32_t thinksLeft, int32_t thinks);
// The last seconds of what breaks: it fades for 21 thinks, a tenth of a second each, and is freed then. False when it
// is gone.
bool FadeAway(Entity& entity, int32_t& thinksLeft);

#pragma once

#include "entities/EntityFlags.h"
#include "render/world/HeldLight.h"
#include "render/world/IdlePoses.h"
#include "render/world/ShownThings.h"

class Frame;
class PlayerCharacter;
namespace engine {
class Material;
}
struct Matrix4x4;

// Draws people and things.
class ModelPasses {
public:
    ModelPasses(const Frame& frame, const ShownThings& shown) : frame(frame), shown(shown) {}

    // Before another map.
    void Forget() {
        idlePoses.Forget();
        heldLight = {};
    }
    // Once the frame's people are found.
    void Update(const PlayerCharacter& player, float now);

    void DrawOpaque() const;
    // Answers whether there are any.
    bool DrawTranslucent() const;

    // Draws the weapons that the shown people and the player carry, also those put away, for nobody.
    void PrepareWeapons(const PlayerCharacter& player) const;

    // With a material that has begun.
    void Draw(engine::Material& material, int pass, const Entity& entity) const;
    static bool IsAnimated(const Entity& entity);

    // The weapon in the player's hand sits at the eye and turns with the view.
    void DrawHeldWeapon(const PlayerCharacter& player) const;
    Matrix4x4 PlaceOfHeldWeapon(const PlayerCharacter& player) const;

private:
    // Sets the light of the entity and answers the pass for it.
    using PassChoice = int (*)(engine::Material& material, const Entity& entity);
    void DrawAll(const ShownThings::Entities& models, engine::Material& material, PassChoice choosePass) const;
    void Place(const Entity& entity, engine::Material& material) const;
    float ShownTime() const;

    const Frame& frame;
    const ShownThings& shown;
    IdlePoses idlePoses;
    HeldLight heldLight;
};

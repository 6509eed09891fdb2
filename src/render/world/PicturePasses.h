#pragma once

class Frame;
class PlayerCharacter;

// Steps of a frame that go over the whole picture.
namespace PicturePasses {

// Into a target of its own, how much light corners keep.
void DrawOcclusion(const Frame& frame);
// Makes the picture of what the opaque passes and the lights have left.
void Resolve(const Frame& frame);
// What is brighter than full light spreads over its surroundings.
void DrawGlow(const Frame& frame);
// As the player's settings and his state want it; and once more for the menus, when they have asked for it.
void DrawToScreen(const Frame& frame, const PlayerCharacter& player);

} // namespace PicturePasses

#pragma once

#include "foundation/Matrix4x4.h"

class Entity;

// Where things stand in the picture: between the last two places where they were. The fraction is that of the step.

// Of a thing with these angles (in degrees) and place, for the shaders and in their axes.
Matrix4x4 MatrixFromAngles(Vector3 angles, Vector3 origin, float scale = 1);

Vector3 ShownPlace(const Entity& entity, float stepFraction);
Vector3 ShownAngles(const Entity& entity, float stepFraction);
// Doors, lifts and the like move exactly with the steps.
Matrix4x4 MatrixOfBrushes(const Entity& entity, float stepFraction);

#pragma once

#include "modelwriter/ModelShape.h"

// A hand that hangs open beside a person who stands, its palm towards him. These are joints of the left one.
namespace HandShape {

constexpr Vector3 Wrist{0.1f, 8.6f, 11.2f}, Palm{0.5f, 8.6f, 8.6f}, Knuckles{0, 8.6f, 7.9f},
    FingerJoints{0, 8.6f, 6.2f}, ThumbRoot{1.1f, 8.3f, 10};

constexpr Vector3 OnTheRight(Vector3 place) {
    return {place.x, -place.y, place.z};
}

// The parts of its fingers are those of a figure.
void Add(ModelShape& shape, const ModelShape::Material& material, bool isLeft);

} // namespace HandShape

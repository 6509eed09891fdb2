#pragma once

#include "modelwriter/ModelShape.h"

#include <cstddef>
#include <functional>
#include <string>
#include <vector>

// A place that effects begin at, such as a muzzle.
struct ModelTagSource {
    int kind = 0;
    Vector3 place;
    int part = 0;
    int firstFrame = 0, lastFrame = 0;
    float width = 0, jitter = 0; // of what is seen there
    // Of smoke: how fast it rises, how seldom there is some (0: always), how much it hides and how long it stays.
    int rise = 0, rarity = 0;
    float opacity = 0, lifetime = 0;
};

struct ModelSource {
    std::string name; // its path below the content folder, without an ending
    std::string skin = "models/materials";
    ModelShape shape;
    bool isPlain = false; // for the smaller kind of file: all one mesh, without tags, and never shot at
    int frameCount = 1;
    // Where a part is in a frame; none: everything stays as it is.
    std::function<Matrix4x4(int part, int frame)> pose = {};
    std::vector<ModelTagSource> tags = {};

    // The vertices where they are in a frame.
    std::vector<ModelShape::Vertex> Pose(int frame) const;
    // All that its file and its picture depend on.
    std::string Inputs() const;
};

// The bytes of a model file.
std::vector<std::byte> WriteModel(const ModelSource& model);

#pragma once

#include "foundation/Vector.h"

#include <cstdint>

struct ModelFrame {
    Vector3 mins, maxs;
};

// One model as its file describes it.
class ModelFile {
public:
    // None beyond the model's frames and meshes.
    const ModelFrame* GetFrame(int32_t frame, int32_t mesh) const;
};

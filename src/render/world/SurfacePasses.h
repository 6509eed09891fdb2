#pragma once

#include <memory>
#include <vector>

class Frame;
class ShownThings;
struct SurfaceBatchMesh;
namespace engine {
class Material;
}

// Draws walls, floors and all else of the map's surfaces that is opaque and no liquid. Doors, lifts and whatever else
// is made of its brushes and moves have such surfaces, too.
class SurfacePasses {
public:
    SurfacePasses(const Frame& frame, const ShownThings& shown) : frame(frame), shown(shown) {}

    void DrawLevel() const;
    void DrawBrushModels() const;

private:
    void DrawBatches(engine::Material& material, const std::vector<std::shared_ptr<SurfaceBatchMesh>>& batches,
                     int pass) const;

    const Frame& frame;
    const ShownThings& shown;
};

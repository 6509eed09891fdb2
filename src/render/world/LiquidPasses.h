#pragma once

#include <cstdint>
#include <span>
#include <vector>

class Entity;
class Frame;
class ShownThings;
struct MapFace;
namespace engine {
class Material;
}

// Draws the surfaces that keep their order: liquids, panes of glass and whatever else one sees through, of the map and
// of all that is made of its brushes and moves.
class LiquidPasses {
public:
    LiquidPasses(const Frame& frame, const ShownThings& shown) : frame(frame), shown(shown) {}

    void DrawOpaque() const;

    // Something refracts or mirrors what lies behind it, for which it needs a copy of the picture without itself.
    bool HasMirrors() const;
    void DrawTranslucent(bool copyIsWhole);

private:
    using Faces = std::span<const MapFace* const>;

    void DrawOpaque(engine::Material& material, Faces faces) const;
    bool Refracts(const MapFace& face) const;
    void DrawTranslucent(engine::Material& material, Faces faces);
    void DrawTranslucentBrushModels();
    void ListTranslucentFaces(int32_t node, std::vector<const MapFace*>& faces) const;
    void CopyPicture();

    const Frame& frame;
    const ShownThings& shown;
    bool isCopyWhole = true; // what refracts sees all that has been drawn
};

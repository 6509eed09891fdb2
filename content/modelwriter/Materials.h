#pragma once

#include "engine/drawing/Picture.h"
#include "modelwriter/ModelShape.h"
#include "texturewriter/TexturePainter.h"

#include <filesystem>
#include <future>
#include <map>
#include <string>
#include <vector>

class TextureRecipe;

// A picture that is painted when somebody first needs it.
using LatePainting = std::shared_future<PaintedTexture>;
LatePainting PaintLater(const TextureRecipe& recipe);

// What models are made of: the fields of one picture that many of them share.
class Materials {
public:
    // One picture in both visual styles.
    struct Pictures {
        engine::Picture colours, plain;
    };
    // A material as it looks, and what that follows from.
    struct Field {
        LatePainting painting;
        std::string recipe;
    };
    using Fields = std::map<std::string, Field>;

    // Each recipe is a field, of which the picture has so many across. With `span=2` one is twice as wide and high as
    // the others; `reach=10` says how much of a body it covers.
    Materials(std::string skin, const std::filesystem::path& recipes, int fieldsAcross);

    // The picture's name.
    const std::string& Skin() const { return skin; }
    const std::map<std::string, ModelShape::Material>& Places() const { return places; }
    // Some fields may look otherwise.
    Pictures Arrange(const Fields& others = {}) const;
    // All that such a picture depends on.
    std::string Inputs(const Fields& others = {}) const;

private:
    std::string skin;
    int size; // of the picture
    std::map<std::string, ModelShape::Material> places;
    Fields fields;
};

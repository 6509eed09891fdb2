#pragma once

#include "engine/drawing/Picture.h"
#include "texturewriter/TexturePainter.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

// What models are made of: the fields of one picture that nearly all of them share.
class Materials {
public:
    // One picture in both visual styles.
    struct Pictures {
        engine::Picture colours, retro;
    };
    using Fields = std::vector<const PaintedTexture*>;

    explicit Materials(const std::filesystem::path& recipes);

    // Which field each has.
    const std::map<std::string, int>& Numbers() const { return numbers; }
    // To be arranged, some of them perhaps after they were replaced.
    Fields AllFields() const;
    static Pictures Arrange(const Fields& fields, int size);

private:
    std::map<std::string, int> numbers;
    std::vector<PaintedTexture> painted;
};

std::vector<PaintedTexture> PaintAll(const std::vector<TextureRecipe>& recipes);

#pragma once

// Textures by name, in the variant of the current visual style.
class TextureManager {
public:
    void ClearRegistries();
};

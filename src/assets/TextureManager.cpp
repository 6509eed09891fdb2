#include "assets/TextureManager.h"

#include "foundation/Unbuilt.h"

void TextureManager::ClearRegistries() {
    Unbuilt("TextureManager::ClearRegistries");
}

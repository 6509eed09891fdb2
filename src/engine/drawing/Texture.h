/*
 * Holds what pictures and render textures have in common: size, sampling settings and the device's
 * side of them. Setters raise a version number when a setting really changes, by which a device
 * can tell that its copy of the settings is old.
 */
#pragma once

#include "engine/drawing/DeviceSide.h"

namespace engine {

enum class FilterMode { Point, Bilinear, Trilinear };
enum class TextureWrapMode { Repeat, Clamp };

// What shaders sample: a picture or the result of earlier drawing.
class Texture {
public:
    virtual ~Texture() = default;
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    int Width() const { return width; }
    int Height() const { return height; }

    FilterMode GetFilterMode() const { return filterMode; }
    void SetFilterMode(FilterMode mode) { Set(filterMode, mode); }
    TextureWrapMode GetWrapMode() const { return wrapMode; }
    void SetWrapMode(TextureWrapMode mode) { Set(wrapMode, mode); }
    int GetAnisoLevel() const { return anisoLevel; }
    void SetAnisoLevel(int level) { Set(anisoLevel, level); }

    // Can change in a const texture, because devices get textures as const and still have to keep
    // their object here.
    mutable DeviceSide device;

protected:
    Texture(int width, int height) : width(width), height(height) {}

    // Not const, since derived classes set the size after construction, too.
    int width, height;

private:
    template <class T> void Set(T& setting, T value) {
        // Compared before the assignment; setting the same value again leaves the version alone.
        if (setting != value) ++device.settingsVersion;
        setting = value;
    }

    FilterMode filterMode = FilterMode::Bilinear;
    TextureWrapMode wrapMode = TextureWrapMode::Repeat;
    int anisoLevel = 1;
};

} // namespace engine

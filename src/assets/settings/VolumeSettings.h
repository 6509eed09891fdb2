/*
 * Holds the default volumes, with a comparison that takes in all four.
 */
#pragma once

struct VolumeSettings {
    float everything = 1.0f;
    float effects = 0.9f; // and ambience and interface
    float voices = 1.0f;
    float music = 0.65f;

    friend bool operator==(const VolumeSettings&, const VolumeSettings&) = default;
};

#pragma once

#include "assets/map/MapFormat.h"
#include "mapcompiler/Polygon.h"
#include "sourcetext/SourceError.h"

#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// A map before compiling: entities with keys and values, and convex brushes. Read from a text or put together by tests.

struct SideLook {
    std::string texture;
    int32_t flags = 0;                // SurfaceFlag
    int32_t value = 0;                // strength of a glowing surface
    float scale = 0.5f;               // units a texel covers
    Vector2 shift{};                  // in texels
    bool fits = false;                // one picture of 256 texels covers the whole side
    bool isRound = false;             // lit as if the sides that meet were one curve
    Vector3 colour{0.5f, 0.5f, 0.5f}; // of the light it throws back or gives
};

struct SourceSide {
    SourcePlane plane; // looks outward
    SideLook look;
    bool isBack = false; // seen only where no other brush has its surface
};

struct SourceBrush {
    std::vector<SourceSide> sides{};
    int32_t contents = ContentFlag::Solid;
    bool dividesSight = false; // walls between rooms: only they bound what is drawn from where
    int portal = -1;           // 0 and up: an opening that a door or a switch closes for sight and sound
    SourcePlace place{};

    static SourceBrush Box(Vector3 mins, Vector3 maxs, const SideLook& look, int32_t contents = ContentFlag::Solid);
    // Found once: the sides stay as they are then.
    const Bounds& Extent();

    std::optional<Bounds> knownExtent{};
};

struct SourceEntity {
    std::vector<std::pair<std::string, std::string>> keys{};
    Vector3 origin{};                   // of an entity with brushes: the point they turn about
    std::vector<SourceBrush> brushes{}; // in the map's space
    SourcePlace place{};
    std::optional<float> aboveGround{}; // stands so high above the floor that is found at the origin, and not there

    const std::string* Find(const std::string& key) const;
    std::string& ValueOf(const std::string& key); // empty when the key is new
    // Of a key with three numbers.
    Vector3 VectorOf(const std::string& key, Vector3 otherwise = {}) const;
};

struct MapSource {
    std::deque<SourceEntity> entities; // the world first; references to them stay good
    std::vector<Vector3> wayStarts{};  // from where ways are looked for, beside where people stand

    // An empty world.
    MapSource();

    // All that the compiled map depends on.
    std::string Inputs() const;

    SourceEntity& World() { return entities.front(); }
    const SourceEntity& World() const { return entities.front(); }
    void AddBox(Vector3 mins, Vector3 maxs, const std::string& texture, int32_t contents = ContentFlag::Solid);
    // Six walls around an open box.
    void AddRoom(Vector3 mins, Vector3 maxs, const std::string& texture, float thickness = 16);
    SourceEntity& AddEntity(const std::string& kind, Vector3 origin);
};

// What is left of a brush where another one takes space away from it. The sides that this opens look as the hole's do,
// or as the brush's first side where the hole has no texture.
std::vector<SourceBrush> CutAway(const SourceBrush& brush, const SourceBrush& hole);

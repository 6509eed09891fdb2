#pragma once

#include <array>
#include <bit>
#include <cstdint>

// The bytes of a map file: a header with a directory of lumps, each an array of the records below or plain bytes. The
// map compiler writes these records and the game reads them as they stand.

static_assert(std::endian::native == std::endian::little, "map files are little-endian");

namespace MapFormat {

inline constexpr uint32_t Magic = 0x50534249;
inline constexpr int32_t Version = 38;

enum LumpIndex {
    EntityText, // text of all entities, one block in braces each
    Planes,
    Vertices,   // Point
    Visibility, // cluster count, VisibilityOffsets of each cluster, then the compressed rows
    Nodes,
    TextureInfos,
    Faces,
    Lighting, // light samples, three bytes each
    Leaves,
    LeafFaces,   // uint16 face index
    LeafBrushes, // uint16 brush index
    Edges,
    SurfaceEdges, // int32: edge e from its first vertex, or -e from its second
    Models,
    Brushes,
    BrushSides,
    Unused,
    Areas,
    AreaPortals,
    LumpCount,
};

struct Lump {
    int32_t offset; // from the start of the file
    int32_t length; // in bytes
};

struct Header {
    uint32_t magic;
    int32_t version;
    std::array<Lump, LumpCount> lumps;
};

struct Point {
    float x, y, z;
};

struct ShortPoint {
    int16_t x, y, z;
};

struct Plane {
    Point normal;
    float distance;
    int32_t type; // 0, 1, 2: the normal is exactly +x, +y, +z; 3: any other
};

struct VisibilityOffsets { // from the start of the lump
    int32_t visible;
    int32_t hearable;
};

// A child from 0 up is a node, a negative one the leaf -1 - child.
struct Node {
    int32_t plane;
    int32_t frontChild;
    int32_t backChild;
    ShortPoint mins, maxs;
    uint16_t firstFace;
    uint16_t faceCount;
};

struct TextureInfo {
    Point sAxis;
    float sOffset;
    Point tAxis;
    float tOffset;
    uint32_t flags; // SurfaceFlag
    int32_t value;
    std::array<char, 32> name; // up to the first zero byte
    int32_t next;              // next picture of an animated texture, -1: none
};

struct Face {
    uint16_t plane;
    int16_t side; // not 0: the face looks against its plane's normal
    int32_t firstSurfaceEdge;
    int16_t edgeCount;
    int16_t textureInfo;
    std::array<uint8_t, 4> lightStyles; // 255: none from here on
    int32_t lightOffset;                // into the lighting lump
};

struct Leaf {
    uint32_t contents; // ContentFlag
    int16_t cluster;   // -1: none
    int16_t area;
    ShortPoint mins, maxs;
    uint16_t firstLeafFace;
    uint16_t leafFaceCount;
    uint16_t firstLeafBrush;
    uint16_t leafBrushCount;
};

struct Edge {
    uint16_t firstVertex;
    uint16_t secondVertex;
};

struct Model {
    Point mins, maxs;
    Point origin;
    int32_t headNode;
    int32_t firstFace;
    int32_t faceCount;
};

struct Brush {
    int32_t firstSide;
    int32_t sideCount;
    uint32_t contents; // ContentFlag
};

struct BrushSide {
    uint16_t plane;
    int16_t textureInfo; // -1: none
};

struct Area {
    int32_t portalCount;
    int32_t firstPortal;
};

struct AreaPortal {
    int32_t portalNumber; // 0 to 1023: what a door opens and closes
    int32_t otherArea;
};

static_assert(sizeof(Header) == 160 && sizeof(Plane) == 20 && sizeof(Point) == 12 && sizeof(Node) == 28);
static_assert(sizeof(TextureInfo) == 76 && sizeof(Face) == 20 && sizeof(Leaf) == 28 && sizeof(Edge) == 4);
static_assert(sizeof(Model) == 48 && sizeof(Brush) == 12 && sizeof(BrushSide) == 4 && sizeof(Area) == 8);
static_assert(sizeof(AreaPortal) == 8 && sizeof(VisibilityOffsets) == 8);

} // namespace MapFormat

// What fills a brush, a leaf or an entity.
namespace ContentFlag {
inline constexpr int32_t Solid = 0x1;
inline constexpr int32_t Window = 0x2; // solid that light and some looks pass
inline constexpr int32_t Lava = 0x8;
inline constexpr int32_t Slime = 0x10;
inline constexpr int32_t Water = 0x20;
inline constexpr int32_t Sheer = 0x80;           // only shots notice it, and most pass: foliage, netting
inline constexpr int32_t PlayerClip = 0x10000;   // unseen, stops the player
inline constexpr int32_t WalkerClip = 0x20000;   // unseen, stops characters
inline constexpr int32_t Current0 = 0x40000;     // liquid that carries along +x
inline constexpr int32_t Current90 = 0x80000;    // +y
inline constexpr int32_t Current180 = 0x100000;  // -x
inline constexpr int32_t Current270 = 0x200000;  // -y
inline constexpr int32_t CurrentUp = 0x400000;   // +z
inline constexpr int32_t CurrentDown = 0x800000; // -z
inline constexpr int32_t Box = 0x2000000;        // every solid entity with a plain box
inline constexpr int32_t Body = 0x4000000;       // only in masks: the dead block too
inline constexpr int32_t Translucent = 0x10000000;
inline constexpr int32_t Ladder = 0x20000000;

inline constexpr int32_t Liquids = Lava | Slime | Water;
} // namespace ContentFlag

// What a move, a shot or a look stops at.
namespace ContentMask {
inline constexpr int32_t Solid = ContentFlag::Solid | ContentFlag::Window;
inline constexpr int32_t Opaque = ContentFlag::Solid | ContentFlag::Lava | ContentFlag::Slime; // stops light
inline constexpr int32_t Player = Solid | ContentFlag::PlayerClip | ContentFlag::Box;
inline constexpr int32_t DeadPlayer = Solid | ContentFlag::PlayerClip;
inline constexpr int32_t Walker = Solid | ContentFlag::WalkerClip | ContentFlag::Box;
inline constexpr int32_t AllClips = Walker | ContentFlag::PlayerClip;
inline constexpr int32_t LineOfFire = Solid | ContentFlag::Box; // what one aims past, but not bodies on the ground
inline constexpr int32_t Shot = LineOfFire | ContentFlag::Body;
inline constexpr int32_t ShotAndLiquid = Shot | ContentFlag::Liquids | ContentFlag::Sheer;
} // namespace ContentMask

// How a surface looks and what it is made of.
namespace SurfaceFlag {
inline constexpr int32_t Light = 0x1; // glows as strongly as the texture info's value says
inline constexpr int32_t Slick = 0x2;
inline constexpr int32_t Sky = 0x4;
inline constexpr int32_t Waves = 0x8;        // moves like the surface of a liquid
inline constexpr int32_t Translucent = 0x30; // either bit
inline constexpr int32_t Flowing = 0x40;
inline constexpr int32_t NoDraw = 0x80;
inline constexpr int32_t Hint = 0x100;
inline constexpr int32_t Skip = 0x200;
inline constexpr int32_t Cutout = 0x1000; // holes in the texture can be seen and shot through

// The material decides on footsteps and impacts; none counts as stone.
inline constexpr int32_t Wet = 0x80000;
inline constexpr int32_t Stone = 0x100000;
inline constexpr int32_t Cloth = 0x200000;
inline constexpr int32_t Soil = 0x400000;
inline constexpr int32_t Metal = 0x800000;
inline constexpr int32_t Grate = 0x1000000;
inline constexpr int32_t SheetMetal = 0x2000000;
inline constexpr int32_t Glass = 0x4000000;
inline constexpr int32_t Wood = 0x8000000;

inline constexpr int32_t NeverDrawn = Sky | NoDraw | Hint | Skip;
} // namespace SurfaceFlag

#pragma once

#include <cstddef>
#include <cstdint>

// The layout of model files: two words that tell the kind, a header of 32-bit words, and the tables that it points to.
// Plain files hold one mesh; extended ones hold several, with tags and with boxes to strike.
namespace ModelFormat {

struct Kind {
    uint32_t magic, version;
    size_t headerWords;
};
inline constexpr Kind Plain{0x32504449, 8, 15}, Extended{0x58504449, 4, 21};

inline constexpr size_t HeaderStart = 8;

// Places of the header's words. Those that have no name here say nothing new.
inline constexpr size_t FrameSize = 2, SkinCount = 3, VertexCount = 4; // in both kinds
namespace PlainHeader {
inline constexpr size_t FrameCount = 8, Skins = 9, Frames = 12, Commands = 13, End = 14;
}
namespace ExtendedHeader {
inline constexpr size_t FrameCount = 7, TagCount = 8, TrackCount = 9, MeshCount = 10;
inline constexpr size_t Skins = 11, Frames = 13, Commands = 14, Tags = 16, Tracks = 17, Boxes = 18;
} // namespace ExtendedHeader

// In bytes. A frame's header holds scale, place and name; four bytes for each vertex follow.
inline constexpr size_t SkinNameSize = 64, FrameNameSize = 16, FrameHeaderSize = 24 + FrameNameSize;
inline constexpr size_t TagSize = 68, TrackHeaderSize = 12, CornerSize = 12;

} // namespace ModelFormat

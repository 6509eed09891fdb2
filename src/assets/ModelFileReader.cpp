/*
 * Turns the bytes of a model file into a filled ModelFile. The header becomes a layout, which is
 * checked first because the later steps size their tables and seek by it. The lists of triangles
 * then become corners that all meshes share and triangles for each mesh. With the packed frames
 * read as well, tags can be placed and the boxes of plain files found. The corners are moved into
 * their buffer near the end, so steps that need them have to come before. Damage found on the way
 * is thrown as DamagedFile.
 */
#include "assets/ModelFileReader.h"

#include "assets/ModelFormat.h"
#include "assets/TextureManager.h"
#include "engine/drawing/GraphicsBuffer.h"
#include "foundation/GameMath.h"

#include <algorithm>
#include <utility>

namespace {

// Bounds start turned inside out, the least corner at 10000 and the greatest at -10000, so that
// the first point added sets both. A model without frames keeps them like that.
constexpr float Everywhere = 10000;

Vector3 ReadVector(ByteReader& reader) {
    // Each declarator is finished before the next one begins, so the three are read in the order
    // of the file.
    const auto x = reader.Read<float>(), y = reader.Read<float>(), z = reader.Read<float>();
    return {x, y, z};
}

} // namespace

void ModelFileReader::Read(ModelFile::Normals normals) {
    ReadLayout();
    CheckLayout();
    model.frameCount = layout.frameCount;
    model.boundsMin = {Everywhere, Everywhere, Everywhere};
    model.boundsMax = -model.boundsMin;
    model.meshes.resize(layout.meshCount);
    triangles.resize(layout.meshCount);
    ReadCommands(normals);
    // Tags and the boxes of plain files are looked up in these frames, so this comes before both.
    frames = ReadFrames(reader, layout);
    ReadTags();
    PlaceTags();
    if (layout.isExtended) ReadBoxes();
    else FindBoxes();
    for (const ModelMesh& mesh : model.meshes)
        for (const ModelFrame& frame : mesh.frames) {
            GameMath::AddPointToBounds(frame.mins, model.boundsMin, model.boundsMax);
            GameMath::AddPointToBounds(frame.maxs, model.boundsMin, model.boundsMax);
        }
    BuildMeshes();
    RegisterSkins();
}

std::shared_ptr<const PackedFrames> ModelFileReader::ReadFrames(ByteReader file, const Layout& layout) {
    // A start beyond the end gives a size of 0 instead of wrapping round. The section runs to the
    // end of the file, since the last frame may be shorter than `frameSize`.
    const size_t framesSize = file.Size() - std::min<size_t>(layout.frames, file.Size());
    ByteReader section = file.Section(layout.frames, layout.frameCount > 0 ? framesSize : 0);
    return std::make_shared<PackedFrames>(section.Take(section.Left()), layout.frameCount, layout.frameSize,
                                          layout.vertexCount);
}

FramesSource ModelFileReader::SourceOfFrames() const {
    // Without a source the closure shares the frames already unpacked and keeps them in memory.
    // With one it holds only copies of the source and the layout, because this reader is gone by
    // the time a buffer is filled.
    if (!source) return [kept = frames] { return kept; };
    return [source = source, layout = layout]() -> std::shared_ptr<const PackedFrames> {
        try {
            // The bytes from `source()` live until this statement ends. That is long enough, since
            // PackedFrames copies what it keeps.
            return ReadFrames(ByteReader(source()), layout);
        } catch (const DamagedFile&) {
            return nullptr; // somebody has changed the file since; the model stays unseen
        }
    };
}

void ModelFileReader::ReadLayout() {
    const auto magic = reader.Read<uint32_t>(), version = reader.Read<uint32_t>();
    const auto is = [&](const ModelFormat::Kind& kind) { return magic == kind.magic && version == kind.version; };
    layout.isExtended = is(ModelFormat::Extended);
    if (!layout.isExtended && !is(ModelFormat::Plain)) throw DamagedFile("not a model of this game");
    // Sized for the longer header. Words are counted after magic and version, so word 2, the frame
    // size, is at byte 8 + 2 * 4 = 16.
    std::array<int32_t, ModelFormat::Extended.headerWords> words{};
    const size_t wordCount = layout.isExtended ? ModelFormat::Extended.headerWords : ModelFormat::Plain.headerWords;
    for (size_t i = 0; i < wordCount; ++i)
        words[i] = reader.Read<int32_t>();

    layout.frameSize = words[ModelFormat::FrameSize];
    layout.skinCount = words[ModelFormat::SkinCount];
    layout.vertexCount = words[ModelFormat::VertexCount];
    // Plain files leave the other fields at their defaults: one mesh, no tags and no tracks.
    if (layout.isExtended) {
        namespace ExtendedHeader = ModelFormat::ExtendedHeader;
        layout.frameCount = words[ExtendedHeader::FrameCount];
        layout.tagCount = words[ExtendedHeader::TagCount];
        layout.trackCount = words[ExtendedHeader::TrackCount];
        layout.meshCount = words[ExtendedHeader::MeshCount];
        layout.skins = words[ExtendedHeader::Skins];
        layout.frames = words[ExtendedHeader::Frames];
        layout.commands = words[ExtendedHeader::Commands];
        layout.tags = words[ExtendedHeader::Tags];
        layout.tracks = words[ExtendedHeader::Tracks];
        layout.boxes = words[ExtendedHeader::Boxes];
    } else {
        namespace PlainHeader = ModelFormat::PlainHeader;
        layout.frameCount = words[PlainHeader::FrameCount];
        layout.skins = words[PlainHeader::Skins];
        layout.frames = words[PlainHeader::Frames];
        layout.commands = words[PlainHeader::Commands];
    }
}

// Before anything is made room for, since counts come from the file.
void ModelFileReader::CheckLayout() const {
    // Negative numbers have to be caught before the cast, which would make them huge. Section is
    // called for its check of the range alone; the result is dropped.
    const auto holds = [&](int32_t start, int32_t count, size_t size) {
        if (start < 0 || count < 0) throw DamagedFile("a table begins or ends nowhere");
        reader.Section(start, static_cast<size_t>(count) * size);
    };
    constexpr int32_t mostMeshes = 64;
    if (layout.meshCount < 1 || layout.meshCount > mostMeshes) throw DamagedFile("no model has so many meshes");
    holds(layout.commands, 1, 4);
    holds(layout.skins, layout.skinCount, ModelFormat::SkinNameSize);
    holds(layout.tags, layout.tagCount, ModelFormat::TagSize);
    // In 64 bits, so that a huge vertex count can't overflow. With 100 vertices a frame needs 40 +
    // 400 = 440 bytes.
    const int64_t needed = static_cast<int64_t>(ModelFormat::FrameHeaderSize) + int64_t{4} * layout.vertexCount;
    // The distance between frames matters only when there is a second one.
    if (layout.vertexCount < 0 || layout.frameCount < 0 || (layout.frameCount > 1 && layout.frameSize < needed))
        throw DamagedFile("its frames overlap");
    if (layout.frameCount > 0) {
        // All frames but the last must fill their whole `frameSize`; the last needs just its
        // header and vertices.
        holds(layout.frames, layout.frameCount - 1, layout.frameSize);
        reader.Section(layout.frames + static_cast<size_t>(layout.frameCount - 1) * layout.frameSize, needed);
    }
}

void ModelFileReader::ReadCommands(ModelFile::Normals normals) {
    constexpr int64_t mostUses = 64; // of one vertex; or a small file could ask for any amount of memory
    reader.Seek(layout.commands);
    corners.lastOfVertex.assign(layout.vertexCount, -1);
    corners.hasSmoothNormals = normals == ModelFile::Normals::Smoothed;
    std::vector<int32_t> list; // the corners of one strip or fan
    int64_t total = 0;
    // The sign of the count tells the kind of list: above zero a strip, below zero a fan. Zero
    // ends the lists.
    while (const auto count = reader.Read<int32_t>()) {
        const int32_t mesh = layout.isExtended ? reader.Read<int32_t>() : 0;
        // Widened first, since the least 32-bit number has no positive counterpart.
        const int64_t cornerCount = std::abs(int64_t{count});
        if (mesh < 0 || mesh >= layout.meshCount || cornerCount < 3 ||
            cornerCount * ModelFormat::CornerSize > reader.Left())
            throw DamagedFile("a list of triangles is damaged");
        total += cornerCount;
        // With 100 vertices, all lists together may have 6400 corners.
        if (total > mostUses * layout.vertexCount) throw DamagedFile("its triangles repeat themselves");

        list.clear();
        for (int64_t i = 0; i < cornerCount; ++i) {
            const auto s = reader.Read<float>(), t = reader.Read<float>();
            const auto vertex = reader.Read<int32_t>();
            if (vertex < 0 || vertex >= layout.vertexCount) throw DamagedFile("a triangle has no such corner");
            // The vertical place is turned over: 0.25 in the file becomes 0.75.
            const Vector2 place{s, 1 - t};
            // Smoothing adds up normals by corner, so a corner shared between lists would blend
            // their normals. Each list therefore gets new ones.
            const int32_t known = corners.hasSmoothNormals ? -1 : FindCorner(vertex, place);
            list.push_back(known >= 0 ? known : AddCorner(vertex, place));
        }
        AppendTriangles(triangles[mesh], list, count < 0);
    }
}

// -1: none.
int32_t ModelFileReader::FindCorner(int32_t vertex, Vector2 texCoord) const {
    // Follows the chain from the newest corner of this vertex to the oldest, so corners of other
    // vertices are never compared.
    int32_t corner = corners.lastOfVertex[vertex];
    while (corner >= 0 && SqrLength(corners.texCoords[corner] - texCoord) > 0)
        corner = corners.previousOfVertex[corner];
    return corner;
}

int32_t ModelFileReader::AddCorner(int32_t vertex, Vector2 texCoord) {
    const auto corner = static_cast<int32_t>(corners.vertices.size());
    corners.vertices.push_back(vertex);
    corners.texCoords.push_back(texCoord);
    // The new corner becomes the head of the chain and remembers the old head. If vertex 5 gets
    // corners 2 and then 9, `lastOfVertex[5]` is 9, `previousOfVertex[9]` is 2 and
    // `previousOfVertex[2]` is -1. The three vectors must grow together, as one index serves them
    // all.
    corners.previousOfVertex.push_back(std::exchange(corners.lastOfVertex[vertex], corner));
    return corner;
}

// In a strip each second triangle is turned round.
void ModelFileReader::AppendTriangles(std::vector<int32_t>& triangles, std::span<const int32_t> list, bool isFan) {
    // A list of n corners gives n - 2 triangles. From a, b, c, d a fan makes abc and acd, a strip
    // abc and cbd; the swap keeps both facing the same way.
    for (size_t i = 2; i < list.size(); ++i) {
        if (isFan) triangles.insert(triangles.end(), {list[0], list[i - 1], list[i]});
        else if (i % 2 == 0) triangles.insert(triangles.end(), {list[i - 2], list[i - 1], list[i]});
        else triangles.insert(triangles.end(), {list[i - 1], list[i - 2], list[i]});
    }
}

void ModelFileReader::ReadTags() {
    reader.Seek(layout.tags);
    for (int32_t i = 0; i < layout.tagCount; ++i) {
        // A reader of its own for each record: only the first 40 of the 68 bytes are used, and the
        // main reader still ends up at the next tag.
        ByteReader record(reader.Take(ModelFormat::TagSize));
        ModelTag& tag = model.tags.emplace_back();
        tag.kind = record.Read<int32_t>();
        tag.rise = record.Read<int32_t>();
        tag.rarity = record.Read<int32_t>();
        record.Skip(4);
        tag.opacity = record.Read<float>();
        record.Skip(4);
        tag.lifetime = record.Read<float>();
        tag.firstWidth = record.Read<float>();
        tag.secondWidth = record.Read<float>();
        tag.widthJitter = record.Read<float>();
    }
    // Also keeps the division below from dividing by zero.
    if (layout.trackCount <= 0) return;
    // The size of a track isn't stored; it follows from the gap between the tracks and the boxes.
    // Four tracks from 1000 to 1160 have 40 bytes each, enough for 198 frames: 12 for the header
    // and 25 for the bits.
    const int64_t trackSize = (int64_t{layout.boxes} - layout.tracks) / layout.trackCount;
    if (trackSize < static_cast<int64_t>(ModelFormat::TrackHeaderSize) + (layout.frameCount + 7) / 8)
        throw DamagedFile("its tags don't cover all frames");
    reader.Seek(layout.tracks);
    for (int32_t i = 0; i < layout.trackCount; ++i) {
        ByteReader record(reader.Take(trackSize));
        record.Skip(4);
        TagTrack& track = model.tagTracks.emplace_back();
        track.tagIndex = record.Read<int32_t>();
        // Runs parallel to `model.tagTracks`; PlaceTags uses the same index for both.
        trackVertices.push_back(record.Read<int32_t>());
        const auto bits = record.Take(record.Left());
        // One bit for each frame, the highest first: frame 10 is in byte 1 under the mask 0x80 >>
        // 2 = 0x20.
        for (int32_t frame = 0; frame < layout.frameCount; ++frame)
            track.isPresent.push_back((static_cast<int>(bits[frame / 8]) & (0x80 >> frame % 8)) != 0);
        track.positions.resize(layout.frameCount);
    }
}

void ModelFileReader::PlaceTags() {
    for (size_t i = 0; i < model.tagTracks.size(); ++i) {
        TagTrack& track = model.tagTracks[i];
        for (int32_t frame = 0; frame < layout.frameCount; ++frame) {
            if (!track.isPresent[frame]) continue;
            // Checked only for frames that show the tag, so a track that is never shown may name
            // any vertex. Positions of the other frames keep what the resize gave them.
            if (trackVertices[i] < 0 || trackVertices[i] >= layout.vertexCount) throw DamagedFile("a tag has no place");
            track.positions[frame] = frames->Place(frame, trackVertices[i]);
        }
    }
}

// Plain files hold one mesh and no boxes.
void ModelFileReader::FindBoxes() {
    for (int32_t frame = 0; frame < layout.frameCount; ++frame) {
        ModelFrame box{{Everywhere, Everywhere, Everywhere}, {-Everywhere, -Everywhere, -Everywhere}};
        // Goes over the corners, not over all packed vertices, so a vertex that no triangle uses
        // doesn't widen the box.
        for (int32_t vertex : corners.vertices)
            GameMath::AddPointToBounds(frames->Place(frame, vertex), box.mins, box.maxs);
        model.meshes.front().frames.push_back(box);
    }
}

void ModelFileReader::ReadBoxes() {
    reader.Seek(layout.boxes);
    // The file holds all frames of the first mesh, then all of the second, and so on.
    for (ModelMesh& mesh : model.meshes)
        for (int32_t i = 0; i < layout.frameCount; ++i) {
            const Vector3 mins = ReadVector(reader), maxs = ReadVector(reader);
            mesh.frames.push_back({mins, maxs, true});
        }
}

void ModelFileReader::BuildMeshes() {
    // Without frames there is nothing to draw: index counts stay 0 and no buffer is made.
    if (layout.frameCount == 0) return;
    for (size_t i = 0; i < triangles.size(); ++i) {
        ModelMesh& mesh = model.meshes[i];
        mesh.indexCount = static_cast<int32_t>(triangles[i].size());
        if (mesh.indexCount > 0) mesh.indexBuffer = std::make_shared<engine::GraphicsBuffer>(triangles[i]);
        // Only smoothing needs the triangles later. Those of all meshes can be joined as they are,
        // since their indices count the same shared corners.
        if (corners.hasSmoothNormals)
            corners.triangles.insert(corners.triangles.end(), triangles[i].begin(), triangles[i].end());
    }
    model.frameBoxes = frames->Boxes();
    model.cornerCount = static_cast<int32_t>(corners.vertices.size());
    // With 500 corners, frames that show pictures 0, 1, 0 begin at corners 0, 500, 0.
    for (const int32_t picture : frames->Pictures())
        model.firstCorners.push_back(picture * model.cornerCount);
    model.texCoordBuffer = std::make_shared<engine::GraphicsBuffer>(corners.texCoords);
    // The parameter is a plain ModelCorners, so only that part of `corners` moves on; texture
    // places and chains stay behind. The picture count goes along so that a file read again can be
    // compared with this one.
    model.cornerBuffer = MakeCornerBuffer(SourceOfFrames(), frames->PictureCount(), std::move(corners));
}

// Comes last, so a file found damaged in an earlier step has registered no skins. The order of the
// file is kept, which lets GetSkinIndex use the model's own skin numbers.
void ModelFileReader::RegisterSkins() {
    reader.Seek(layout.skins);
    for (int32_t i = 0; i < layout.skinCount; ++i)
        model.skinIndices.push_back(Textures().skins.Register(reader.ReadText(ModelFormat::SkinNameSize)));
}

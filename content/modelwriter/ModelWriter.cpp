/*
 * Turns a ModelSource into the bytes of one of two kinds of model file. A header of zeros comes
 * first, then skin, frames and drawing commands are appended, and just before each section the
 * header word for its place is set to the size so far. So the order of writing decides the layout,
 * and a word must be set before its section is added. Frames hold posed vertices squeezed into
 * bytes within the frame's own bounds, while the commands refer to vertices by index and serve for
 * all frames.
 */
#include "modelwriter/ModelWriter.h"

#include "assets/ModelFormat.h"
#include "assets/VertexNormalTable.h"
#include "foundation/GameMath.h"
#include "toolkit/InputBytes.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>

namespace {

class Bytes {
public:
    // Copies the value's memory as it is, in the machine's byte order, so T must be plain data
    // without pointers.
    template <class T> void Add(T value) { AddRaw(&value, sizeof value); }
    void AddVector(Vector3 v) {
        for (float component : {v.x, v.y, v.z})
            Add(component);
    }
    // Cut so that a zero always remains at the end: with a width of 4, "steel" becomes "ste" and a
    // zero. The width must be at least 1.
    void AddText(const std::string& text, size_t width) {
        std::string field = text.substr(0, width - 1);
        field.resize(width);
        AddRaw(field.data(), width);
    }
    int32_t Size() const { return static_cast<int32_t>(bytes.size()); }
    std::vector<std::byte> Take() { return std::move(bytes); }
    // Overwrites bytes that are already there, so it works only once BeginFile has laid out the
    // header words.
    void SetHeaderWord(size_t word, int32_t value) {
        std::memcpy(&bytes[ModelFormat::HeaderStart + word * sizeof value], &value, sizeof value);
    }

private:
    void AddRaw(const void* data, size_t size) {
        const auto* start = static_cast<const std::byte*>(data);
        bytes.insert(bytes.end(), start, start + size);
    }
    std::vector<std::byte> bytes;
};

// With what the headers of both kinds say alike. The rest is filled in as the places of the tables become known.
Bytes BeginFile(const ModelFormat::Kind& kind, int32_t vertexCount) {
    Bytes out;
    out.Add(kind.magic);
    out.Add(kind.version);
    for (size_t i = 0; i < kind.headerWords; ++i)
        out.Add(int32_t{0});
    // Four bytes for each vertex: three for the position and one for the normal, as AddFrame
    // writes them.
    out.SetHeaderWord(ModelFormat::FrameSize, static_cast<int32_t>(ModelFormat::FrameHeaderSize) + 4 * vertexCount);
    out.SetHeaderWord(ModelFormat::SkinCount, 1);
    out.SetHeaderWord(ModelFormat::VertexCount, vertexCount);
    return out;
}

struct Box {
    // Inside out, so that the first point sets both corners; a box without points stays so.
    Vector3 mins{1e9f, 1e9f, 1e9f}, maxs{-1e9f, -1e9f, -1e9f};

    void Add(Vector3 point) { GameMath::AddPointToBounds(point, mins, maxs); }
};

// The length of the normal doesn't matter, since it scales every closeness alike; so NearestNormal
// can pass in whole grid steps.
uint8_t SearchNormal(Vector3 normal) {
    const auto& table = VertexNormals();
    const auto closeness = [&](Vector3 entry) { return Dot(entry, normal); };
    return static_cast<uint8_t>(std::ranges::max_element(table, {}, closeness) - table.begin());
}

// Looked up by rounded directions, since people have tens of millions of normals in all their frames.
uint8_t NearestNormal(Vector3 normal) {
    constexpr int half = 16, steps = 2 * half + 1;
    // Filled on the first call: 33 * 33 * 33 = 35937 entries, with z running fastest, as the index
    // below expects.
    static const std::vector<uint8_t> nearest = [] {
        std::vector<uint8_t> found;
        for (int x = -half; x <= half; ++x)
            for (int y = -half; y <= half; ++y)
                for (int z = -half; z <= half; ++z)
                    found.push_back(
                        SearchNormal({static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)}));
        return found;
    }();
    // Components must lie within -1 to 1, or the index leaves its row. The normal (0, 0, 1)
    // becomes the steps 16, 16 and 32.
    const auto step = [](float value) { return static_cast<size_t>(std::lround(value * half) + half); };
    return nearest[(step(normal.x) * steps + step(normal.y)) * steps + step(normal.z)];
}

void AddFrame(Bytes& out, const std::vector<ModelShape::Vertex>& vertices) {
    Box box;
    for (const auto& vertex : vertices)
        box.Add(vertex.position);
    Vector3 scale = (box.maxs - box.mins) / 255;
    // A flat shape has an extent of 0 along one axis; the lower limit prevents a division by 0
    // further down.
    for (int axis = 0; axis < 3; ++axis)
        scale[axis] = std::max(scale[axis], 1e-6f);
    out.AddVector(scale);
    out.AddVector(box.mins);
    out.AddText("frame", ModelFormat::FrameNameSize);
    for (const auto& vertex : vertices) {
        for (int axis = 0; axis < 3; ++axis) {
            // An extent of 51 gives a scale of 0.2, so a place 10 above mins becomes 50, which
            // stands for mins + 50 * 0.2.
            const float steps = (vertex.position[axis] - box.mins[axis]) / scale[axis];
            out.Add(static_cast<uint8_t>(std::clamp(std::round(steps), 0.0f, 255.0f)));
        }
        out.Add(NearestNormal(vertex.normal));
    }
}

void AddCommands(Bytes& out, const ModelShape& shape, bool hasMeshes) {
    for (const ModelShape::Face& face : shape.faces) {
        const auto count = static_cast<int32_t>(face.corners.size());
        // The sign tells fans from strips: a fan of 8 corners starts with -8. That leaves 0 free
        // to end the list.
        out.Add(face.isFan ? -count : count);
        if (hasMeshes) out.Add(face.mesh);
        for (const ModelShape::Corner& corner : face.corners) {
            out.Add(corner.place.x);
            out.Add(corner.place.y);
            out.Add(corner.vertex);
        }
    }
    out.Add(int32_t{0});
}

void AddTag(Bytes& out, const ModelTagSource& tag) {
    const std::array<int32_t, 3> numbers{tag.kind, tag.rise, tag.rarity};
    const std::array<float, 14> values{0, tag.opacity, 0, tag.lifetime, tag.width, tag.width, tag.jitter};
    static_assert(sizeof numbers + sizeof values == ModelFormat::TagSize);
    for (const int32_t number : numbers)
        out.Add(number);
    for (const float value : values)
        out.Add(value);
}

void AddTrack(Bytes& out, const ModelTagSource& tag, int32_t index, int32_t vertex, int frameCount) {
    out.Add(int32_t{0});
    out.Add(index);
    out.Add(vertex);
    for (int first = 0; first < frameCount; first += 8) {
        // One bit for each frame, the highest bit first, with both ends of the range included:
        // frames 2 to 4 of 10 give the bytes 0x38 and 0x00.
        uint8_t bits = 0;
        for (int i = 0; i < 8; ++i)
            if (first + i >= tag.firstFrame && first + i <= tag.lastFrame) bits |= 0x80 >> i;
        out.Add(bits);
    }
}

// Only one mesh, no tags, and no boxes to strike.
std::vector<std::byte> WritePlainModel(const ModelSource& model) {
    namespace PlainHeader = ModelFormat::PlainHeader;
    const auto vertexCount = static_cast<int32_t>(model.shape.vertices.size());
    Bytes out = BeginFile(ModelFormat::Plain, vertexCount);
    const auto setWord = [&](size_t word, int32_t value) { out.SetHeaderWord(word, value); };
    setWord(PlainHeader::FrameCount, model.frameCount);
    setWord(PlainHeader::Skins, out.Size());
    out.AddText(model.skin, ModelFormat::SkinNameSize);
    setWord(PlainHeader::Frames, out.Size());
    for (int frame = 0; frame < model.frameCount; ++frame)
        AddFrame(out, model.Pose(frame));
    setWord(PlainHeader::Commands, out.Size());
    AddCommands(out, model.shape, false);
    setWord(PlainHeader::End, out.Size());
    return out.Take();
}

} // namespace

std::vector<ModelShape::Vertex> ModelSource::Pose(int frame) const {
    std::vector<ModelShape::Vertex> posed = shape.vertices;
    if (!pose) return posed;
    std::vector<Matrix4x4> parts;
    for (ModelShape::Vertex& vertex : posed) {
        // Each part is posed once, when a vertex first needs it, and without gaps up to the
        // highest, so that the part's number is its index.
        while (static_cast<size_t>(std::max(vertex.part, vertex.otherPart)) >= parts.size())
            parts.push_back(pose(static_cast<int>(parts.size()), frame));
        const Matrix4x4 &part = parts[vertex.part], &other = parts[vertex.otherPart];
        // The mean of where both parts would carry the vertex; if they are the same part, simply
        // its place there.
        vertex.position = (part.TransformPoint(vertex.position) + other.TransformPoint(vertex.position)) * 0.5f;
        vertex.normal = Normalized(part.TransformDirection(vertex.normal) + other.TransformDirection(vertex.normal));
    }
    return posed;
}

std::string ModelSource::Inputs() const {
    InputBytes all;
    all.Add(skin);
    all.Add(shape.vertices);
    for (const ModelShape::Face& face : shape.faces) {
        all.Add(face.mesh);
        all.Add(face.isFan);
        all.Add(face.corners);
    }
    all.Add(tags);
    all.Add(frameCount);
    all.Add(isPlain);
    // A pose is a function and can't be compared, so what it returns for each part and frame goes
    // in instead. The count includes parts that only a tag uses.
    int parts = 0;
    for (const ModelShape::Vertex& vertex : shape.vertices)
        parts = std::max({parts, vertex.part + 1, vertex.otherPart + 1});
    for (const ModelTagSource& tag : tags)
        parts = std::max(parts, tag.part + 1);
    for (int frame = 0; pose && frame < frameCount; ++frame)
        for (int part = 0; part < parts; ++part)
            all.Add(pose(part, frame));
    return std::move(all.bytes);
}

std::vector<std::byte> WriteModel(const ModelSource& source) {
    if (source.isPlain) return WritePlainModel(source);
    namespace ExtendedHeader = ModelFormat::ExtendedHeader;
    // A copy, because the tags become extra vertices behind the shape's own. Faces keep their
    // indexes, and the tags are posed and squeezed like the rest.
    ModelSource model = source;
    const auto firstTagVertex = static_cast<int32_t>(model.shape.vertices.size());
    for (const ModelTagSource& tag : model.tags)
        model.shape.vertices.push_back({tag.place, {0, 0, 1}, tag.part, tag.part});
    const auto vertexCount = static_cast<int32_t>(model.shape.vertices.size());
    const auto tagCount = static_cast<int32_t>(model.tags.size());
    int meshCount = 1;
    for (const ModelShape::Face& face : model.shape.faces)
        meshCount = std::max(meshCount, face.mesh + 1);

    Bytes out = BeginFile(ModelFormat::Extended, vertexCount);
    const auto setWord = [&](size_t word, int32_t value) { out.SetHeaderWord(word, value); };
    setWord(ExtendedHeader::FrameCount, model.frameCount);
    setWord(ExtendedHeader::TagCount, tagCount);
    setWord(ExtendedHeader::TrackCount, tagCount);
    setWord(ExtendedHeader::MeshCount, meshCount);

    setWord(ExtendedHeader::Skins, out.Size());
    out.AddText(model.skin, ModelFormat::SkinNameSize);

    // Each frame appends one box to every mesh, so boxes[mesh][frame] exists when the corners are
    // added. Tag vertices belong to no face and don't widen the boxes.
    std::vector<std::vector<Box>> boxes(meshCount); // by mesh and frame
    setWord(ExtendedHeader::Frames, out.Size());
    for (int frame = 0; frame < model.frameCount; ++frame) {
        const auto posed = model.Pose(frame);
        AddFrame(out, posed);
        for (auto& meshBoxes : boxes)
            meshBoxes.emplace_back();
        for (const ModelShape::Face& face : model.shape.faces)
            for (const auto& corner : face.corners)
                boxes[face.mesh][frame].Add(posed[corner.vertex].position);
    }

    setWord(ExtendedHeader::Commands, out.Size());
    AddCommands(out, model.shape, true);

    setWord(ExtendedHeader::Tags, out.Size());
    for (const ModelTagSource& tag : model.tags)
        AddTag(out, tag);
    setWord(ExtendedHeader::Tracks, out.Size());
    // One track for each tag, tied to the vertex appended for it: with 100 vertices in the shape,
    // tag 2 follows vertex 102.
    for (int32_t i = 0; i < tagCount; ++i)
        AddTrack(out, model.tags[i], i, firstTagVertex + i, model.frameCount);
    setWord(ExtendedHeader::Boxes, out.Size());
    // All frames of mesh 0 come first, then those of mesh 1.
    for (const auto& meshBoxes : boxes)
        for (const Box& box : meshBoxes) {
            out.AddVector(box.mins);
            out.AddVector(box.maxs);
        }
    return out.Take();
}

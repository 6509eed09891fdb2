/*
 * Hands itself to a reader that fills it in, then answers lookups by frame, mesh, skin and tag.
 * Mesh frames and skins out of range are clamped, while a tag frame out of range finds nothing.
 */
#include "assets/ModelFile.h"

#include "assets/ModelFileReader.h"

#include <algorithm>
#include <utility>

ModelFile::ModelFile(std::span<const std::byte> file, Normals normals, Source source) {
    ModelFileReader(file, *this, std::move(source)).Read(normals);
}

const ModelFrame* ModelFile::GetFrame(int32_t frame, int32_t mesh) const {
    const bool exists = mesh >= 0 && static_cast<size_t>(mesh) < meshes.size() && frameCount > 0;
    return exists ? &meshes[mesh].frames[std::clamp(frame, 0, frameCount - 1)] : nullptr;
}

int32_t ModelFile::GetSkinIndex(int32_t skin) const {
    if (skinIndices.empty()) return -1;
    // Of three skins, 7 gives the last and -4 the first.
    return skinIndices[std::clamp(skin, 0, static_cast<int32_t>(skinIndices.size()) - 1)];
}

const ModelTag* ModelFile::GetTag(int32_t frame, Vector3& position) const {
    if (frame < 0 || frame >= frameCount) return nullptr;
    for (const TagTrack& track : tagTracks) {
        const bool hasTag = track.tagIndex >= 0 && static_cast<size_t>(track.tagIndex) < tags.size();
        if (!hasTag || !track.isPresent[frame]) continue;
        // Written only on success; otherwise the caller's value stays.
        position = track.positions[frame];
        return &tags[track.tagIndex];
    }
    return nullptr;
}

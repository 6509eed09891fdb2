/*
 * Turns a compressed recording from the content folder into 16-bit samples and a coarse curve of
 * its loudness. The whole file is loaded into memory first, and libsndfile decodes it from there
 * through a set of callbacks. OpenAlOutput asks IsLong first, to choose whether Read may run on
 * another thread.
 */
#include "engine/audio/RecordingFile.h"

#include "engine/Resources.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <memory>
#include <sndfile.h>
#include <stdexcept>

namespace engine {

namespace {

// The callbacks get this as their untyped data pointer, so it must outlive the open sound.
struct Bytes {
    std::vector<std::byte> all;
    sf_count_t place = 0;
};

Bytes& From(void* data) {
    return *static_cast<Bytes*>(data);
}

SF_VIRTUAL_IO Access() {
    SF_VIRTUAL_IO access{};
    access.get_filelen = [](void* data) { return static_cast<sf_count_t>(From(data).all.size()); };
    access.tell = [](void* data) { return From(data).place; };
    access.seek = [](sf_count_t offset, int whence, void* data) {
        Bytes& bytes = From(data);
        const auto size = static_cast<sf_count_t>(bytes.all.size());
        const sf_count_t start = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? bytes.place : size;
        // Keeping the place between 0 and the size means that read never sees a negative rest.
        return bytes.place = std::clamp<sf_count_t>(start + offset, 0, size);
    };
    access.read = [](void* target, sf_count_t count, void* data) {
        Bytes& bytes = From(data);
        // With 100 bytes and the place at 90, a request for 20 gives 10, and the next gives 0, the
        // end.
        count = std::min(count, static_cast<sf_count_t>(bytes.all.size()) - bytes.place);
        std::memcpy(target, bytes.all.data() + bytes.place, static_cast<size_t>(count));
        bytes.place += count;
        return count;
    };
    return access;
}

std::string FileOf(const std::string& recording) {
    return "sounds/" + recording + ".flac";
}

std::vector<float> PeaksOf(const RecordingFile& file) {
    // Samples of all channels in one peak: 44100 Hz in stereo gives 882. At least 1, as it divides
    // below.
    const auto length = static_cast<size_t>(std::max(file.rate * file.channels / RecordingFile::PeaksInSecond, 1));
    // One more for the remainder; it stays 0 when nothing remains.
    std::vector<float> peaks(file.samples.size() / length + 1);
    for (size_t i = 0; i < file.samples.size(); ++i)
        peaks[i / length] = std::max(peaks[i / length], std::fabs(static_cast<float>(file.samples[i])) / 32768);
    return peaks;
}

} // namespace

bool RecordingFile::IsLong(const std::string& recording) {
    constexpr uintmax_t manyBytes = 400'000;
    std::error_code missing;
    const uintmax_t size = std::filesystem::file_size(Resources::ContentFolder() + "/" + FileOf(recording), missing);
    // The size means nothing after an error, so a missing file counts as short and Read reports
    // it.
    return !missing && size > manyBytes;
}

RecordingFile RecordingFile::Read(const std::string& recording) {
    auto file = Resources::ReadFile(FileOf(recording));
    if (!file) throw std::runtime_error("there is no such file");
    Bytes bytes{std::move(*file)};
    SF_VIRTUAL_IO access = Access();
    SF_INFO info{};
    // Declared after bytes and access so that it closes before they go.
    std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> sound(sf_open_virtual(&access, SFM_READ, &info, &bytes), &sf_close);
    if (!sound) throw std::runtime_error(sf_strerror(nullptr));
    // The output tells only stereo from mono.
    if (info.channels > 2) throw std::runtime_error("it has more than two channels");
    constexpr sf_count_t longest = 100'000'000; // half an hour
    // Checked before the count sizes the buffer.
    if (info.frames > longest) throw std::runtime_error("it doesn't say how long it is");

    RecordingFile result{info.channels, info.samplerate, {}, {}};
    result.samples.resize(static_cast<size_t>(info.frames * info.channels));
    const sf_count_t frames = sf_readf_short(sound.get(), result.samples.data(), info.frames);
    // Decoding can end early; without this cut the rest would stay as silence and count in the
    // peaks.
    result.samples.resize(static_cast<size_t>(frames * info.channels));
    result.peaks = PeaksOf(result);
    return result;
}

} // namespace engine

/*
 * Turns a JSON list of sound events into a bank that finds them by identifier, and writes events
 * as JSON text. Read converts each entry and hands the list to the constructor, which moves every
 * event into a shared constant object. Find gives out these shared objects, so an event lives on
 * while a sound holds it, even without the bank. IdFromText and ToText have to stay each other's
 * inverse, and EventFromJson needs the keys that Write uses.
 */
#include "engine/audio/SoundBank.h"

#include <array>
#include <fmt/format.h>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace engine {

namespace {

// In the order of SoundGroup, because GroupOf and Write cast between index and group.
constexpr std::array<const char*, SoundGroupCount> GroupNames{"effects", "ambience", "voices", "music", "interface"};

SoundGroup GroupOf(const std::string& name) {
    for (size_t i = 0; i < GroupNames.size(); ++i)
        if (name == GroupNames[i]) return static_cast<SoundGroup>(i);
    throw std::runtime_error("there is no sound group " + name);
}

// The middle parts of the text are two halves of one number, the last ones single bytes.
SoundEventId IdFromText(const std::string& text) {
    unsigned first, second, third;
    std::array<unsigned, 8> bytes;
    int end = 0;
    int read = std::sscanf(text.c_str(), "%8x-%4x-%4x-%2x%2x-%2x%2x%2x%2x%2x%2x%n", &first, &second, &third, &bytes[0],
                           &bytes[1], &bytes[2], &bytes[3], &bytes[4], &bytes[5], &bytes[6], &bytes[7], &end);
    // %n isn't counted among the 11 values read. Comparing `end` with the size refuses text that
    // goes on after the identifier.
    if (read != 11 || static_cast<size_t>(end) != text.size()) throw std::runtime_error(text + " is no identifier");
    auto join = [&](size_t from) {
        return bytes[from] | bytes[from + 1] << 8 | bytes[from + 2] << 16 | bytes[from + 3] << 24;
    };
    // The lowest byte comes first in the last two parts: 46f8b7c5-8ad5-404c-a183-d7b1838faecd
    // becomes 46f8b7c5, 404c8ad5, b1d783a1 and cdae8f83.
    return {{first, second | third << 16, join(0), join(4)}};
}

SoundEvent EventFromJson(const nlohmann::json& entry) {
    // Every key is required, since `at` throws for a missing one.
    SoundEvent event{.id = IdFromText(entry.at("id")), .group = GroupOf(entry.at("group"))};
    event.is3D = entry.at("is3D");
    event.isOneShot = entry.at("isOneShot");
    event.lengthMs = entry.at("lengthMs");
    event.volume = entry.at("volume");
    event.distances = {entry.at("fullDistance"), entry.at("endDistance")};
    event.recordings = entry.at("recordings");
    return event;
}

} // namespace

std::string ToText(const SoundEventId& id) {
    std::string text = fmt::format("{:08x}-{:04x}-{:04x}-", id.parts[0], id.parts[1] & 0xffff, id.parts[1] >> 16);
    for (int i = 0; i < 8; ++i) {
        if (i == 2) text += '-';
        // Undoes `join`: byte 5 is found in part 3, shifted down by 8 bits.
        text += fmt::format("{:02x}", id.parts[2 + i / 4] >> i % 4 * 8 & 0xff);
    }
    return text;
}

SoundBank::SoundBank(std::vector<SoundEvent> list) {
    for (SoundEvent& event : list) {
        SoundEventId id = event.id;
        // Of two events with the same identifier the later one stays.
        events[id] = std::make_shared<const SoundEvent>(std::move(event));
    }
}

SoundBank SoundBank::Read(std::span<const std::byte> file) {
    std::vector<SoundEvent> events;
    try {
        for (const auto& entry : nlohmann::json::parse(file))
            events.push_back(EventFromJson(entry));
    } catch (const nlohmann::json::exception& error) {
        // JSON errors aren't std::runtime_error by themselves, so they are turned into what the
        // header promises. Those from IdFromText and GroupOf pass through as they are.
        throw std::runtime_error(error.what());
    }
    return SoundBank(std::move(events));
}

// An event a line.
std::string SoundBank::Write(std::span<const SoundEvent> events) {
    std::string text;
    for (const SoundEvent& event : events) {
        nlohmann::ordered_json entry{{"id", ToText(event.id)},
                                     {"group", GroupNames[static_cast<size_t>(event.group)]},
                                     {"is3D", event.is3D},
                                     {"isOneShot", event.isOneShot},
                                     {"lengthMs", event.lengthMs},
                                     {"volume", event.volume},
                                     {"fullDistance", event.distances.full},
                                     {"endDistance", event.distances.end},
                                     {"recordings", event.recordings}};
        text += (text.empty() ? "[\n" : ",\n") + entry.dump();
    }
    return text + "\n]\n";
}

std::shared_ptr<const SoundEvent> SoundBank::Find(const SoundEventId& id) const {
    auto found = events.find(id);
    return found == events.end() ? nullptr : found->second;
}

} // namespace engine

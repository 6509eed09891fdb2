/*
 * Leads from a sound's name to its catalogue entry, and from the entry to a four-part identifier.
 * FindEvent searches a table that BuildNames fills on first use, then has Entry return a listed
 * identifier or compute one from the number. Several names may lead to the same entry, and an
 * unknown name is logged and gives a default identifier.
 */
#include "assets/sounds/SoundEventCatalogue.h"

#include "assets/sounds/SoundEventNames.h"
#include "foundation/Log.h"

#include <fmt/format.h>

namespace {

struct KnownEvent {
    int32_t entry;
    SoundEventId id;
};

constexpr KnownEvent KnownEvents[] = {
    {0, {{0x46F8B7C5, 0x404C8AD5, 0xB1D783A1, 0xCDAE8F83}}},
    {824, {{0xDE8A0EF4, 0x43F07E9D, 0xB3D642BA, 0xB75BB7CC}}},
    {825, {{0x6C2D3E2C, 0x49AABE5D, 0x0E84E398, 0x1E2761E9}}},
    {1580, {{0xFEDD672C, 0x4D861F84, 0x908ED2AB, 0x231DCDA9}}},
    {SoundEventCatalogue::Silence, {}},
};

struct Range {
    int32_t first, last;
    constexpr bool Has(int32_t entry) const { return first <= entry && entry <= last; }
};

constexpr Range Unnamed[] = {{27, 34},   {170, 171}, {178, 180},   {188, 191},   {937, 937},
                             {943, 943}, {949, 949}, {1139, 1145}, {1176, 1183}, {1413, 1413}};

constexpr struct {
    Range entries;
    int names;
} SeveralNames[] = {{{7, 7}, 2},     {{9, 9}, 2},     {{551, 554}, 2},   {{757, 757}, 2},   {{787, 790}, 2},
                    {{958, 965}, 2}, {{764, 764}, 3}, {{1255, 1255}, 3}, {{1259, 1259}, 3}, {{1267, 1267}, 3},
                    {{236, 236}, 4}, {{743, 743}, 4}, {{831, 831}, 4},   {{833, 833}, 4},   {{835, 835}, 4},
                    {{837, 837}, 4}, {{839, 839}, 4}, {{841, 841}, 4},   {{843, 843}, 4},   {{845, 845}, 4},
                    {{847, 847}, 4}, {{849, 849}, 4}, {{853, 853}, 4},   {{1287, 1288}, 4}, {{1273, 1273}, 5}};

// Unnamed is asked first, so its entries get no name from the main loop of BuildNames. An entry in
// neither table has one.
int NameCount(int32_t entry) {
    for (const Range& range : Unnamed)
        if (range.Has(entry)) return 0;
    for (const auto& row : SeveralNames)
        if (row.entries.Has(entry)) return row.names;
    return 1;
}

// Spreads the bits of a number over all others; each number gives another one.
uint32_t Scatter(uint32_t x) {
    // Shifted xors and products with odd numbers can both be undone in 32 bits, so two inputs
    // never meet in one result.
    x = (x ^ x >> 16) * 0x7FEB352Du;
    x = (x ^ x >> 15) * 0x846CA68Bu;
    return x ^ x >> 16;
}

// As characters in shops say them, table by table.
void AddTraderLines(std::vector<std::string>& names) {
    constexpr int linesOfTable[] = {6, 22, 22, 2, 18, 9, 5, 12};
    int32_t entry = 1421;
    for (int table = 0; table < 8; ++table) {
        for (int line = 0; line < linesOfTable[table]; ++line, ++entry) {
            if (entry == 1465 || entry == 1483) ++entry; // sounds of other things
            names[entry] = fmt::format("trader_{}_{}", table, line);
        }
    }
}

std::unordered_map<std::string, int32_t> BuildNames() {
    std::vector<std::string> first(SoundEventCatalogue::EntryCount);
    for (int32_t entry = 0; entry < SoundEventCatalogue::EntryCount; ++entry)
        first[entry] = fmt::format("e{:04}.snd", entry);
    std::unordered_map<std::string, int32_t> names;
    for (const SoundEventName& row : SoundEventNames) {
        const std::string name = fmt::format("{}.snd", row.name);
        // Replaces the numbered default name. Entries past the end have no place in the list and
        // go straight into the map.
        if (row.entry < SoundEventCatalogue::EntryCount) first[row.entry] = name;
        else names[name] = row.entry;
    }
    AddTraderLines(first);

    for (int32_t entry = 0; entry < SoundEventCatalogue::EntryCount; ++entry) {
        const int count = NameCount(entry);
        if (count > 0) names[first[entry]] = entry;
        // Letters start at b, as the first name stands for a: entry 764 with three names adds
        // e0764b.snd and e0764c.snd.
        for (int further = 1; further < count; ++further)
            names[fmt::format("e{:04}{}.snd", entry, static_cast<char>('a' + further))] = entry;
    }
    // Recordings are numbered by their place in the list, so reordering it changes their entries.
    for (int32_t entry = SoundEventCatalogue::FirstRecording; std::string_view recording : NamesOfRecordings())
        names[fmt::format("talk/{}.snd", recording)] = entry++;
    return names;
}

} // namespace

SoundEventId SoundEventCatalogue::Entry(int32_t number) {
    for (const KnownEvent& known : KnownEvents)
        if (known.entry == number) return known.id;
    // A random identifier of the fourth version, the same in each run.
    SoundEventId id;
    // Each entry has four inputs to itself: 5 uses 21 to 24, and 6 begins at 25.
    for (uint32_t part = 0; part < 4; ++part)
        id.parts[part] = Scatter(static_cast<uint32_t>(number) * 4 + part + 1);
    // The top digit becomes 4, the version. The next line sets the two variant bits to binary 10.
    id.parts[1] = (id.parts[1] & 0x0FFFFFFF) | 0x40000000;
    id.parts[2] = (id.parts[2] & 0xFFFFFF3F) | 0x80;
    return id;
}

SoundEventId SoundEventCatalogue::FindEvent(std::string_view name) {
    const auto& names = EventsByName();
    auto found = names.find(std::string(name));
    if (found != names.end()) return Entry(found->second);
    LogError("there is no sound event with the name {}", name);
    return {};
}

const std::unordered_map<std::string, int32_t>& SoundEventCatalogue::EventsByName() {
    // Built once, on the first call, so the returned reference stays good for later callers.
    static const auto names = BuildNames();
    return names;
}

#include "objects/triggers/MapMarkers.h"

#include "entities/EntityWorld.h"
#include "game/MapDescriptor.h"
#include "objects/story/StoryScripts.h"

#include <algorithm>
#include <array>

MapMarker::MapMarker(int32_t kind, const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = kind;
    absBoundsMin = absBoundsMax = position;
}

MarkerEntity41::MarkerEntity41(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    constexpr std::array<std::string_view, 6> chapterStarts{"amber_0", "birch_0", "copper_0",
                                                            "dune_0",  "ember_0", "fjord_0"};
    kindId = 41;
    if (std::ranges::find(chapterStarts, Level().mapName) != chapterStarts.end()) Story().CompleteChapterStep();
}

MarkerEntity43::MarkerEntity43(const PairListMap& keys, SpawnKeyScratch& scratch) : Entity(keys, scratch) {
    kindId = 43;
    if (label.empty()) World().Free(*this);
}

/*
 * Looks for models that the shipped levels or the weapons ask for but that don't exist. It gathers
 * one block for each pairing of kind and options from the built maps, spawns them in a small test
 * level, loads the weapons' view models, and then searches the log for complaints. The capture has
 * to start before the spawning, as the log is the sole evidence.
 */
#include "assets/map/EntityTextTokenizer.h"
#include "assets/map/MapData.h"
#include "assets/map/MapReader.h"
#include "assets/ModelCache.h"
#include "combat/items/ItemTable.h"
#include "engine/Resources.h"
#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "entities/KindTable.h"
#include "foundation/Log.h"
#include "support/BuiltLevel.h"
#include "support/KindLevel.h"
#include "support/ShippedGame.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <map>
#include <set>

namespace {

const std::string ContentFolder = BuiltLevel::Folder;

// The blocks of all levels that the game ships, one for each kind with its options.
std::map<std::pair<std::string, std::string>, PlacedKind> BlocksOfAllLevels() {
    std::map<std::pair<std::string, std::string>, PlacedKind> blocks;
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder + "/maps")) {
        if (file.path().extension() != ".bytes") continue;
        MapData map;
        MapReader::Read(*engine::Resources::ReadFile("maps/" + file.path().filename().string()), map);
        EntityTextTokenizer tokenizer(map.entityText);
        for (KeyValuePairs pairs; tokenizer.ReadBlock(pairs); pairs.clear()) {
            PlacedKind block;
            // A block without options counts as having "0", so it shares its entry with those that
            // say so.
            std::string name, options = "0";
            for (const auto& [key, value] : pairs) {
                // These four keys are left out of the copy, since it is spawned outside its own
                // level.
                if (key == "classname") name = value;
                else if (key == "options") options = value;
                else if (key != "origin" && key != "model" && key != "target" && key != "label")
                    block.keys.emplace_back(key, value);
            }
            const KindRow* row = FindKindByName(name);
            if (!row || !row->makers.fromBlock) continue;
            block.kind = row->kind;
            block.keys.emplace_back("options", options);
            // emplace keeps the block that came first; later ones with the same name and options
            // are dropped.
            blocks.emplace(std::pair(name, options), block);
        }
    }
    return blocks;
}

} // namespace

TEST(ModelNames, AllThatLevelsPlaceAndPlayersHoldHasItsModels) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the models";
    engine::Resources::SetContentFolder(ContentFolder);
    LogCapture log;
    KindLevel level({{.kind = Kinds::Motor, .size = {64, 64, 96}}});
    for (auto& [name, block] : BlocksOfAllLevels()) {
        // The block's own model was left out while gathering, so each one gets the same here.
        block.keys.emplace_back("model", "*1");
        level.Spawn(block);
    }
    for (const ItemDef& item : ItemTable::items)
        if (item.IsWeapon()) Models().Load(item.WeaponModel("view"));

    // A set names each missing model once, however many blocks ask for it, and a failure prints
    // them together.
    std::set<std::string> missing;
    for (const LogLine& line : log.Lines())
        if (line.text.starts_with("there is no model")) missing.insert(line.text);
    EXPECT_EQ(missing, std::set<std::string>{});
    engine::Resources::SetContentFolder("");
}

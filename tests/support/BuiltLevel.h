#pragma once

#include "assets/map/MapData.h"
#include "mapcompiler/MapSource.h"
#include "support/TestGame.h"

#include <string>
#include <vector>

// A level as the game ships it, with its entities, but without the others of its chapter. `ninja playable` builds them.
class BuiltLevel : public TestGame {
public:
    static constexpr const char* Folder = "build/release/content";
    static std::vector<std::string> Names();
    // Before it is built.
    static MapSource ReadSource(const std::string& name);

    explicit BuiltLevel(const std::string& name);
    ~BuiltLevel();

    MapData map;
};

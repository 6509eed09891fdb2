#include "app/RunFigures.h"
#include "engine/input/WrittenInput.h"
#include "engine/Time.h"
#include "support/ShippedGame.h"

#include <algorithm>
#include <cstdio>
#include <fmt/format.h>
#include <fstream>
#include <gtest/gtest.h>

// Walks through the game that is built, written down as device events. A line such as
//
//     #= 376 workshop_0 (601, 0, 24) health 68: pistol, 30 bullets
//
// ends a leg: at this frame the closing line of a headless run has to say that.

namespace {

struct Leg {
    int frame = 0;
    std::string map;
    Vector3 place;
    int health = 0;
    std::string carried;
    std::string text;
};

Leg ParseLeg(const std::string& line) {
    Leg leg;
    leg.text = line;
    char map[32], carried[512];
    int read = std::sscanf(line.c_str(), "#= %d %31s (%f, %f, %f) health %d: %511[^\n]", &leg.frame, map, &leg.place.x,
                           &leg.place.y, &leg.place.z, &leg.health, carried);
    if (read != 7) throw std::invalid_argument("no end of a leg: " + line);
    leg.map = map;
    leg.carried = carried;
    return leg;
}

std::vector<Leg> ReadLegs(const std::string& path) {
    std::vector<Leg> legs;
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("#=")) legs.push_back(ParseLeg(line));
    return legs;
}

void Walk(const std::string& path) {
    const std::vector<Leg> legs = ReadLegs(path);
    ASSERT_FALSE(legs.empty());
    ShippedGame game(legs.front().map);
    game.host.SetInput(engine::WrittenInput::ReadFile(path));
    for (const Leg& leg : legs) {
        game.Frames(leg.frame - engine::Time::FrameCount());
        const RunFigures now = GetRunFigures();
        auto [x, y, z] = now.playerPosition;
        const bool isThere = Distance(now.playerPosition, leg.place) < 2;
        // How far below 0 the last blow takes a dead player is chance.
        const bool isAsWell = std::max(now.playerHealth, 0) == std::max(leg.health, 0);
        ASSERT_TRUE(now.map == leg.map && isThere && isAsWell && now.carried == leg.carried)
            << "wanted: " << leg.text << "\n"
            << fmt::format("found:  #= {} {} ({:.0f}, {:.0f}, {:.0f}) health {}: {}", leg.frame, now.map, x, y, z,
                           now.playerHealth, now.carried);
    }
}

} // namespace

class Walks : public testing::TestWithParam<const char*> {};

INSTANTIATE_TEST_SUITE_P(All, Walks, testing::Values("fired_dry", "fumbled", "barrels"),
                         [](const auto& walk) { return std::string(walk.param); });

TEST_P(Walks, GoAsWritten) {
    if (!ShippedGame::IsBuilt()) GTEST_SKIP() << "`ninja playable` builds the levels";
    Walk(fmt::format("tests/walks/{}.txt", GetParam()));
}

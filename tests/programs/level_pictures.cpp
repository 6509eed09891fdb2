#include "assets/map/MapFormat.h"
#include "engine/drawing/Picture.h"
#include "entities/Entity.h"
#include "entities/Kinds.h"
#include "foundation/GameMath.h"
#include "support/BuiltLevel.h"
#include "support/DrawnLevel.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntitySearch.h"
#include "world/navigation/NavigationGraph.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <set>
#include <sys/wait.h>
#include <unistd.h>

// Photographs all levels for whoever changes what they share, from the project's folder (or from that of an older
// build):
//
//     level_pictures FOLDER          FOLDER/LEVEL_N.png: 0 is what the player sees first, then come places on the ways
//     level_pictures FOLDER BEFORE   the same places as in BEFORE, and FOLDER/sheet_N.png: what looks different now,
//                                    each picture below the one before; and the levels that take longer to draw, which
//                                    is true only if the machine was as busy both times
//
// A third word is the beginning of the names of those levels that are meant.
namespace {

namespace fs = std::filesystem;

constexpr int Width = 480, Height = 270;
constexpr size_t EntrancesOfLevel = 3, PlacesOfLevel = 3;
constexpr double Tolerated = 1.05; // of the time that a level took before
constexpr Vector3 Eye{0, 0, 35};   // above the middle of somebody who stands

struct View {
    Vector3 eye;
    float yaw = 0;
};

float FreeWay(const View& view) {
    constexpr float far = 3000;
    const Vector3 end = view.eye + GameMath::AnglesToAxes({0, view.yaw, 0}).forward * far;
    return Collision().Trace(view.eye, end, nullptr, ContentFlag::Solid).fraction;
}

View LookFrom(Vector3 eye) {
    View best{eye};
    for (float yaw = 45; yaw < 360; yaw += 45)
        if (const View view{eye, yaw}; FreeWay(view) > FreeWay(best)) best = view;
    return best;
}

// The first is where one arrives without having come from another level.
std::vector<View> Entrances() {
    std::vector<const Entity*> starts;
    for (const Entity* start : EntitiesOfKind(Kinds::PlayerStart))
        starts.push_back(start);
    std::ranges::stable_partition(starts, [](const Entity* start) { return start->label.empty(); });
    std::vector<View> views;
    for (const Entity* start : starts)
        if (views.size() < EntrancesOfLevel) views.push_back({start->position + Eye, start->eulerAngles.y});
    return views;
}

// Each as far from the others as can be, looking to where there is most to see.
std::vector<View> PlacesOnTheWays(const std::string& level, const std::vector<View>& entrances) {
    std::vector<View> views;
    std::vector<Vector3> seen;
    for (const View& entrance : entrances)
        seen.push_back(entrance.eye);
    const auto graph = Navigation().Load(level);
    while (views.size() < PlacesOfLevel && views.size() < graph->nodes.size()) {
        const auto distance = [&](const NavNode& node) {
            float nearest = INFINITY;
            for (Vector3 place : seen)
                nearest = std::min(nearest, Length(node.position - place));
            return nearest;
        };
        const NavNode& farthest = *std::ranges::max_element(graph->nodes, {}, distance);
        seen.push_back(farthest.position);
        views.push_back(LookFrom(farthest.position + Eye));
    }
    return views;
}

std::vector<View> ReadPlaces(const std::string& path) {
    std::vector<View> views;
    std::ifstream file(path);
    for (View view; file >> view.eye.x >> view.eye.y >> view.eye.z >> view.yaw;)
        views.push_back(view);
    return views;
}

// Of all threads; the least of some tries, since the first reads pictures and others are disturbed.
double SecondsToDraw(DrawnLevel& level, const View& view) {
    constexpr int tries = 4;
    double least = INFINITY;
    for (int i = 0; i < tries; ++i) {
        const std::clock_t start = std::clock();
        level.Draw(view.eye, {0, view.yaw, 0});
        least = std::min(least, static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC);
    }
    return least;
}

void Photograph(const std::string& name, const std::string& folder, const std::string& before) {
    DrawnLevel level(Width, Height, name, BuiltLevel::Folder);
    if (!level.CanDraw()) throw std::runtime_error("no OpenGL 4.5 here");
    level.LoadBuilt();
    std::vector<View> views = Entrances();
    const std::string places = "/" + name + ".places";
    const std::vector<View> others = before.empty() ? PlacesOnTheWays(name, views) : ReadPlaces(before + places);
    views.insert(views.end(), others.begin(), others.end());
    std::ofstream kept(folder + places);
    for (const View& view : others)
        kept << fmt::format("{} {} {} {}\n", view.eye.x, view.eye.y, view.eye.z, view.yaw);
    double seconds = 0, secondsBefore = 0;
    for (size_t i = 0; i < views.size(); ++i) {
        seconds += SecondsToDraw(level, views[i]);
        level.TakePicture().Save(fmt::format("{}/{}_{}.png", folder, name, i));
    }
    const std::string cost = "/" + name + ".seconds";
    std::ofstream(folder + cost) << seconds;
    if (!before.empty() && std::ifstream(before + cost) >> secondsBefore && seconds > Tolerated * secondsBefore)
        fmt::print("{} takes {:.0f} % longer to draw\n", name, 100 * (seconds / secondsBefore - 1));
}

std::set<std::string> LevelNames(const std::string& beginning) {
    std::set<std::string> names;
    for (const auto& file : fs::directory_iterator(std::string(BuiltLevel::Folder) + "/maps"))
        if (file.path().extension() == ".bytes" && file.path().stem().string().starts_with(beginning))
            names.insert(file.path().stem());
    return names;
}

// Each level in a process of its own, some at a time.
bool PhotographAll(const std::set<std::string>& levels, const std::string& folder, const std::string& before) {
    constexpr int atOnce = 6;
    int running = 0, status = 0;
    bool isWell = true;
    const auto wait = [&] {
        ::wait(&status);
        isWell = isWell && status == 0;
        --running;
    };
    for (const std::string& level : levels) {
        if (running == atOnce) wait();
        ++running;
        if (fork() != 0) continue;
        try {
            Photograph(level, folder, before);
            std::exit(0);
        } catch (const std::exception& error) {
            fmt::print(stderr, "{}: {}\n", level, error.what());
            std::exit(1);
        }
    }
    while (running > 0)
        wait();
    return isWell;
}

void Paste(const engine::Picture& picture, engine::Picture& sheet, int x, int y) {
    for (int row = 0; row < picture.height; ++row)
        std::copy_n(picture.At(0, row), picture.width * 4, sheet.At(x, y + row));
}

// Three pairs side by side, three rows of them; what they show is printed.
void WriteSheets(const std::set<std::string>& levels, const std::string& folder, const std::string& before) {
    constexpr int columns = 3, rows = 3, gap = 6;
    constexpr double noise = 0.002;
    engine::Picture sheet;
    int pairs = 0;
    const auto path = [&] { return fmt::format("{}/sheet_{:02}.png", folder, (pairs - 1) / (columns * rows)); };
    for (const std::string& level : levels)
        for (size_t i = 0; i < EntrancesOfLevel + PlacesOfLevel; ++i) {
            const std::string name = fmt::format("/{}_{}.png", level, i);
            if (!fs::exists(folder + name) || !fs::exists(before + name)) continue;
            const engine::Picture now = ReadPicture(folder + name), then = ReadPicture(before + name);
            if (Difference(then, now) < noise) continue;
            const int place = pairs++ % (columns * rows), x = place % columns * (Width + gap),
                      y = place / columns * (2 * Height + gap);
            if (place == 0) {
                sheet = engine::Picture::Empty(columns * (Width + gap), rows * (2 * Height + gap));
                fmt::print("\n{}:", path());
            }
            fmt::print("{}{}_{}", place % columns ? " " : "\n    ", level, i);
            Paste(then, sheet, x, y);
            Paste(now, sheet, x, y + Height);
            if (place == columns * rows - 1) sheet.Save(path());
        }
    if (pairs % (columns * rows)) sheet.Save(path());
    fmt::print("\n{} pictures differ\n", pairs);
}

} // namespace

int main(int count, char** arguments) {
    if (count < 2) return std::fputs("level_pictures FOLDER [BEFORE [LEVELS]]\n", stderr), 2;
    const std::string folder = arguments[1], before = count > 2 ? arguments[2] : "";
    const std::set<std::string> levels = LevelNames(count > 3 ? arguments[3] : "");
    fs::create_directories(folder);
    if (!PhotographAll(levels, folder, before)) return 1;
    if (!before.empty()) WriteSheets(levels, folder, before);
    return 0;
}

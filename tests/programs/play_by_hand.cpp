#include "app/MainController.h"
#include "engine/Application.h"
#include "engine/Display.h"
#include "engine/drawing/GlDisplay.h"
#include "engine/Host.h"
#include "engine/input/WrittenInput.h"
#include "engine/Screen.h"
#include "engine/ScreenCapture.h"
#include "engine/Time.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "entities/LevelRecord.h"
#include "entities/PlayerRecord.h"
#include "foundation/Numbers.h"
#include "player/PlayerEntity.h"
#include "support/BuiltLevel.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fmt/format.h>
#include <iostream>
#include <sstream>
#include <stdexcept>

// Plays the game as somebody at the keyboard does, except that it waits for him: play_by_hand FOLDER [MAP], from the
// project's folder. Each line from the terminal is what he does next, and is followed by a picture of what he sees
// then, FOLDER/NUMBER.png. His saves stay in FOLDER too. A MAP such as 'workshop_0$lift' begins at the start of that
// label.
//
//     w leftShift 1.5       holds these keys for so many seconds; a tenth without a number
//     w mouse 200 -40 0.5   moves the mouse meanwhile, by so many pixels to the right and down
//     key 2                 is how to press a key that is a number
//     left                  is the left button of the mouse
//     mouse -100 0          also chooses in the ring of answers, which follows its way, not the pointer
//     point 640 300 left    puts the pointer there, counted from the upper left corner of the picture, and clicks
//     pad south             presses a button of a gamepad
//     stick left 0 1 2      pushes its left stick forward, for two seconds
//     1.5                   waits
namespace {

constexpr int FramesPerSecond = 60;

struct Order {
    std::vector<std::string> held{}; // controls
    std::vector<std::pair<std::string, Vector2>> sticks{};
    std::optional<Vector2> pointer{};
    Vector2 way{}; // of the mouse
    float seconds = 0.1f;

    int Frames() const { return std::max(2, static_cast<int>(std::lround(seconds * FramesPerSecond))); }
};

float ReadNumber(std::istream& words) {
    std::string word;
    words >> word;
    if (auto number = ParseFloat(word)) return *number;
    throw std::invalid_argument("a number belongs here, not " + word);
}

Vector2 ReadPair(std::istream& words) {
    float x = ReadNumber(words);
    return {x, ReadNumber(words)};
}

Order ReadOrder(const std::string& line) {
    Order order;
    std::istringstream words(line);
    for (std::string word; words >> word;) {
        if (word == "mouse") order.way = ReadPair(words);
        else if (word == "point") order.pointer = ReadPair(words);
        else if (word == "key" && words >> word) order.held.push_back("keyboard/" + word);
        else if (word == "pad" && words >> word) order.held.push_back("gamepad/" + word);
        else if (word == "stick" && words >> word) order.sticks.emplace_back(word + "Stick", ReadPair(words));
        else if (auto number = ParseFloat(word)) order.seconds = *number;
        else if (word == "left" || word == "right" || word.starts_with("wheel")) order.held.push_back("mouse/" + word);
        else order.held.push_back("keyboard/" + word);
    }
    return order;
}

// Its events from the frame `start` on.
engine::WrittenInput Write(const Order& order, int start) {
    std::string events;
    const int frames = order.Frames();
    if (order.pointer)
        events += fmt::format("{0} mouse/pointerX {1}\n{0} mouse/pointerY {2}\n", start, order.pointer->x,
                              engine::Screen::Height() - order.pointer->y);
    for (const std::string& control : order.held)
        events += fmt::format("{} {} down\n{} {} up\n", start, control, start + frames - 1, control);
    for (const auto& [stick, push] : order.sticks)
        for (const auto& [frame, value] : {std::pair{start, push}, {start + frames - 1, Vector2{}}})
            events += fmt::format("{0} gamepad/{1}/x {2}\n{0} gamepad/{1}/y {3}\n", frame, stick, value.x, value.y);
    for (int frame = 0; frame < frames; ++frame)
        events += fmt::format("{0} mouse/x {1}\n{0} mouse/y {2}\n", start + frame, order.way.x / frames,
                              -order.way.y / frames);
    return engine::WrittenInput::Parse(events);
}

std::string WhereHeIs() {
    if (!service<GameState> || !IsPlaying()) return "";
    const Vector3 place = Player()->position;
    return fmt::format(" in {} at {:.0f} {:.0f} {:.0f}, facing {:.0f}", Level().mapName, place.x, place.y, place.z,
                       LocalPlayer()->Record().lookAngles.y);
}

void Play(engine::Host& host, const std::string& folder) {
    std::string line;
    for (int number = 1; !engine::Application::IsQuitting() && std::getline(std::cin, line); ++number) {
        try {
            const Order order = ReadOrder(line);
            host.SetInput(Write(order, engine::Time::FrameCount() + 1));
            for (int frame = 0; frame < order.Frames(); ++frame)
                host.Frame(1.0 / FramesPerSecond);
        } catch (const std::invalid_argument& mistake) {
            std::printf("%s\n", mistake.what());
        }
        const std::string picture = fmt::format("{}/{}.png", folder, number);
        engine::ScreenCapture::CaptureScreenshot(picture);
        host.Frame(1.0 / FramesPerSecond);
        std::printf("%s after %d s%s\n", picture.c_str(), engine::Time::FrameCount() / FramesPerSecond,
                    WhereHeIs().c_str());
    }
}

} // namespace

int main(int count, char** arguments) {
    if (count < 2)
        return std::fputs("play_by_hand FOLDER [MAP]\n"
                          "orders: `w 1.5`, `w leftShift mouse 200 -40 0.5`, `key 2`, `left`, `point 640 300 left`, "
                          "`pad south`, `1`\n",
                          stderr),
               2;
    std::setvbuf(stdout, nullptr, _IOLBF, 0); // or nobody can look on
    const std::string folder = arguments[1];
    std::filesystem::create_directories(folder);
    engine::Host host({.headless = true, .draw = true, .content = BuiltLevel::Folder, .data = folder + "/data"});
    auto display = engine::OpenDisplay(nullptr);
    if (!display) return std::fputs("there is no OpenGL 4.5 to draw pictures with\n", stderr), 1;
    host.SetDisplay(std::move(display));
    MainController game(MapGroupTable::Shipped(), count > 2 ? arguments[2] : "");
    host.SetProgram(game);
    Play(host, folder);
}

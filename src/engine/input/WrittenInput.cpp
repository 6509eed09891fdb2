/*
 * Plays device events from a text through the same InputSystem calls that real input takes. Parse
 * checks every line before anything is played and sorts them by frame. Play then walks forward
 * through the sorted lines with one index, so each line is played once and frames have to be
 * passed in rising order.
 */
#include "engine/input/WrittenInput.h"

#include "engine/input/ControlTable.h"
#include "engine/input/InputSystem.h"
#include "engine/ScreenCapture.h"
#include "foundation/Numbers.h"

#include <algorithm>
#include <fmt/format.h>
#include <fstream>
#include <sstream>

namespace engine {

namespace {

constexpr std::string_view GamepadPlug = "gamepad", PictureWord = "picture";
constexpr std::string_view MouseMoves[] = {"mouse/x", "mouse/y", "mouse/pointerX", "mouse/pointerY"};

// A gamepad event needs no plug before it: without a connected gamepad one is connected here,
// which brings back a lost `xbox` if there is one.
InputDevice& Gamepad() {
    InputDevice* gamepad = InputSystem::CurrentGamepad();
    return gamepad ? *gamepad : InputSystem::ConnectGamepad("xbox");
}

InputDevice& DeviceOf(DeviceKind kind) {
    return kind == DeviceKind::Keyboard ? InputSystem::Keyboard()
           : kind == DeviceKind::Mouse  ? InputSystem::Mouse()
                                        : Gamepad();
}

bool IsKnown(std::string_view control) {
    return control == GamepadPlug || std::ranges::find(MouseMoves, control) != std::end(MouseMoves) ||
           FindControl(control);
}

std::optional<float> ParseValue(std::string_view text) {
    if (text == "down" || text == "connected") return 1;
    if (text == "up" || text == "removed") return 0;
    return ParseFloat(text);
}

} // namespace

WrittenInput::Line WrittenInput::ParseLine(std::string_view text) {
    std::istringstream words{std::string(text)};
    std::string frame, control, value, more;
    // Reading a fourth word must fail, so the name of a picture can't contain spaces.
    if (!(words >> frame >> control >> value) || words >> more)
        throw std::invalid_argument("a line needs a frame, a control and a value");
    // Text that is no number becomes 0 and is refused together with 0 and negative frames.
    int number = ParseInt32(frame).value_or(0);
    if (number < 1) throw std::invalid_argument("there is no frame " + frame);
    // Comes before the checks of control and value, because `picture` is no control and its third
    // word is a file name.
    if (control == PictureWord) return {number, control, 0, value};
    if (!IsKnown(control)) throw std::invalid_argument("there is no control " + control);
    auto amount = ParseValue(value);
    if (!amount) throw std::invalid_argument("a value is down, up or a number, not " + value);
    return {number, control, *amount};
}

WrittenInput WrittenInput::Parse(std::string_view text) {
    WrittenInput input;
    std::istringstream stream{std::string(text)};
    std::string line;
    // Empty lines and comments are counted too, so the number in a message is that of the line in
    // the text.
    for (int number = 1; std::getline(stream, line); ++number) {
        line = line.substr(0, line.find('#'));
        // The \r lets blank lines with Windows line ends pass as empty.
        if (line.find_first_not_of(" \t\r") == line.npos) continue;
        try {
            input.lines.push_back(ParseLine(line));
        } catch (const std::invalid_argument& error) {
            throw std::invalid_argument(fmt::format("line {}: {}", number, error.what()));
        }
    }
    // Stable, so that lines of the same frame keep their order in the text: a `down` written
    // before an `up` stays before it.
    std::ranges::stable_sort(input.lines, {}, &Line::frame);
    return input;
}

WrittenInput WrittenInput::ReadFile(const std::string& path) {
    std::ifstream file(path);
    std::ostringstream text;
    if (!file || !(text << file.rdbuf())) throw std::invalid_argument(path + ": the input file can't be read");
    try {
        return Parse(text.str());
    } catch (const std::invalid_argument& error) {
        throw std::invalid_argument(path + ", " + error.what());
    }
}

void WrittenInput::Play(int frame) {
    // Lines of frames that were skipped are caught up: after Play(5), Play(8) also plays those of
    // 6 and 7.
    for (; next < lines.size() && lines[next].frame <= frame; ++next)
        Play(lines[next]);
}

void WrittenInput::Play(const Line& line) {
    if (line.control == PictureWord) return ScreenCapture::CaptureScreenshot(line.file);
    // Read first because a line sets one coordinate and has to keep the other: from (-1, -1),
    // `mouse/pointerX 300` leads to (300, -1).
    Vector2 pointer = InputSystem::PointerPosition();
    if (line.control == "mouse/x") InputSystem::MoveMouse({line.value, 0});
    else if (line.control == "mouse/y") InputSystem::MoveMouse({0, line.value});
    else if (line.control == "mouse/pointerX") InputSystem::PlacePointer({line.value, pointer.y});
    else if (line.control == "mouse/pointerY") InputSystem::PlacePointer({pointer.x, line.value});
    else if (const auto control = FindControl(line.control))
        InputSystem::Feed(*DeviceOf(control->device).Find(control->row->name), line.value);
    else if (line.value > 0) Gamepad();
    else if (InputDevice* gamepad = InputSystem::CurrentGamepad()) InputSystem::Disconnect(*gamepad);
}

} // namespace engine

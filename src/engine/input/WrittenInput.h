#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Device events from a text, one a line: a frame, a control and a value.
//
//     # walk for a second, then look to the right
//     120 keyboard/w down
//     180 keyboard/w up
//     181 mouse/x 300
//     200 gamepad/leftStick/y 0.8
//     300 gamepad removed
//
// `mouse/x` and `mouse/y` move the mouse by pixels, `mouse/pointerX` and `mouse/pointerY` place the pointer, counted
// from the lower left corner. `gamepad connected` and `gamepad removed` stand for the plug; the first event of a
// gamepad connects one by itself. `400 picture menu.png` writes the picture of that frame.
class WrittenInput {
public:
    // Throws std::invalid_argument with the number of the line when the text has a mistake.
    static WrittenInput Parse(std::string_view text);
    static WrittenInput ReadFile(const std::string& path);

    // Feeds what stands for this frame; frames count from 1.
    void Play(int frame);

private:
    struct Line {
        int frame = 0;
        std::string control{};
        float value = 0;
        std::string file{}; // of a picture
    };
    static Line ParseLine(std::string_view text);
    static void Play(const Line& line);

    std::vector<Line> lines; // by frame
    size_t next = 0;
};

} // namespace engine

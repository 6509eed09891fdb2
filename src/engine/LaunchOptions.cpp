/*
 * Turns the command line into LaunchOptions in one pass from left to right. Flags set a bool,
 * while the other options take the argument after them through the `value` lambda. A repeated
 * option overwrites its earlier value. The program's own name must not be among the arguments, as
 * it would count as an unknown option.
 */
#include "engine/LaunchOptions.h"

#include "foundation/Numbers.h"

#include <stdexcept>
#include <string_view>

namespace engine {

LaunchOptions LaunchOptions::Parse(std::span<char* const> arguments) {
    LaunchOptions options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        std::string_view option = arguments[i];
        auto value = [&]() -> std::string {
            if (i + 1 == arguments.size()) throw std::invalid_argument(std::string(option) + " needs a value");
            // Moves `i` on to the value, so the loop's own step then passes it. The value is taken
            // as it stands, even when it begins with dashes.
            return arguments[++i];
        };
        if (option == "--headless") {
            options.headless = true;
        } else if (option == "--draw") {
            options.draw = true;
        } else if (option == "--frames") {
            std::string count = value();
            // Text that isn't a number becomes 0 and so meets the same error as 0 itself, which is
            // kept for the unlimited default.
            options.frames = ParseInt32(count).value_or(0);
            if (options.frames <= 0) throw std::invalid_argument("--frames needs a number above 0, not " + count);
        } else if (option == "--input") {
            options.input = value();
        } else if (option == "--map") {
            options.map = value();
        } else if (option == "--content") {
            options.content = value();
        } else if (option == "--data") {
            options.data = value();
        } else if (option == "--help" || option == "-h") {
            options.help = true;
        } else {
            throw std::invalid_argument("there is no option " + std::string(option));
        }
    }
    return options;
}

const char* LaunchOptions::Usage() {
    return "Options:\n"
           "  --headless     run the same frames without a window and sound device\n"
           "  --draw         draw the frames of screenshots in a headless run\n"
           "  --frames N     end after N frames\n"
           "  --input FILE   play written device events: `120 keyboard/w down` is a frame, a control and a value\n"
           "  --map NAME     start in this map\n"
           "  --content DIR  read the game's files from there\n"
           "  --data DIR     keep saves and settings there\n"
           "  --help         print this text\n";
}

} // namespace engine

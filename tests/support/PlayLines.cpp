/*
 * Reads written plays into one flat list of orders. `ReadPlay` hands each `play` line to
 * `ReadPart`, which reads that file by `ReadPlay` again and cuts it to the wanted stretch, so
 * plays may be nested. Lines keep their own file and number.
 */
#include "support/PlayLines.h"

#include <algorithm>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <string_view>

// What somebody has who begins in the middle of the game, and what holds only as long as his fights go as planned.
static bool IsForOneLevel(std::string_view order) {
    constexpr std::string_view orders[] = {"map ", "skill ", "give ", "do grant ", "invulnerable", "tasks"};
    return std::ranges::any_of(orders, [&](std::string_view each) { return order.starts_with(each); });
}

std::vector<PlayLine> ReadPart(const std::filesystem::path& folder, const std::string& text) {
    std::istringstream words(text);
    std::string file, how, order;
    // Takes two words and then the rest of the line, blanks included. With a file name alone,
    // `how` and `order` stay empty.
    std::getline(words >> file >> how >> std::ws, order);
    std::vector<PlayLine> lines = ReadPlay((folder / file).lexically_normal(), true);
    if (how.empty()) return lines;
    const auto found = std::ranges::find(lines, order, &PlayLine::text);
    if (found == lines.end()) throw std::runtime_error(file + " has no line " + order);
    // The named line itself stays with `until` and goes with `after`.
    if (how == "until") lines.erase(found + 1, lines.end());
    else lines.erase(lines.begin(), found + 1);
    return lines;
}

std::vector<PlayLine> ReadPlay(const std::string& path, bool isPart) {
    std::vector<PlayLine> lines;
    std::ifstream file(path);
    if (!file) throw std::runtime_error("there is no such file");
    int number = 0;
    for (std::string text; std::getline(file, text);) {
        // Counts skipped lines, too, so that the number fits the file.
        ++number;
        if (text.find_first_not_of(' ') == std::string::npos || text.starts_with('#')) continue;
        if (isPart && IsForOneLevel(text)) continue;
        if (!text.starts_with("play ")) {
            lines.push_back({path, number, text});
            continue;
        }
        // File names are relative to the folder of the play that names them.
        const std::vector<PlayLine> ofPart = ReadPart(std::filesystem::path(path).parent_path(), text.substr(5));
        lines.insert(lines.end(), ofPart.begin(), ofPart.end());
    }
    return lines;
}

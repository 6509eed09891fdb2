/*
 * Breaks a level's source into words and nests its lines by their braces. ReadLevelText keeps a
 * stack of open statements, and a line goes into the body of the innermost one. ReadWithIncluded
 * doesn't build that tree but joins a file's text with what it includes.
 */
#include "levelreader/LevelText.h"

#include "sourcetext/SourceError.h"
#include "toolkit/Files.h"

#include <sstream>

namespace {

std::vector<std::string> SplitWords(const std::string& line, const SourcePlace& place) {
    std::vector<std::string> words;
    size_t at = 0;
    while (true) {
        at = line.find_first_not_of(" \t\r", at);
        if (at == std::string::npos || line[at] == '#') return words;
        if (line[at] == '"') {
            size_t end = line.find('"', at + 1);
            if (end == std::string::npos) throw SourceError(place, "a quote isn't closed");
            words.push_back(line.substr(at + 1, end - at - 1));
            at = end + 1;
        } else {
            // Without a blank or remark after the word, end is npos: substr takes what is left,
            // and min brings at back to the line's end.
            size_t end = line.find_first_of(" \t\r#", at);
            words.push_back(line.substr(at, end - at));
            at = std::min(end, line.size());
        }
    }
}

} // namespace

std::vector<LevelStatement> ReadLevelText(const std::string& file, const std::string& text) {
    std::istringstream in(text);
    LevelStatement root;
    // These pointers stay good because only the innermost body grows; the vectors that hold the
    // open statements rest until those are closed.
    std::vector<LevelStatement*> open{&root};
    std::string line;
    for (int number = 1; std::getline(in, line); ++number) {
        SourcePlace place{file, number};
        std::vector<std::string> words = SplitWords(line, place);
        if (words.empty()) continue;
        if (words.size() == 1 && words[0] == "}") {
            if (open.size() == 1) throw SourceError(place, "nothing is open that this brace could close");
            open.pop_back();
            continue;
        }
        bool hasBody = words.back() == "{";
        if (hasBody) words.pop_back();
        LevelStatement& statement =
            open.back()->body.emplace_back(LevelStatement{place, std::move(words), hasBody, {}});
        if (hasBody) open.push_back(&statement);
    }
    if (open.size() > 1) throw SourceError(open.back()->place, "this brace isn't closed");
    return std::move(root.body);
}

std::string ReadWithIncluded(const std::filesystem::path& file) {
    std::string all = ReadWholeFile(file).value_or("") + '\n';
    std::istringstream in(all);
    for (std::string line; std::getline(in, line);) {
        if (line.find("include") == line.npos) continue;
        // The stream reads its own copy of the text, so what is appended to all below isn't
        // searched again here.
        const std::vector<std::string> words = SplitWords(line, {file.string(), 0});
        if (words.size() > 1 && words[0] == "include")
            all += ReadWithIncluded(file.parent_path() / (words[1] + ".level"));
    }
    return all;
}

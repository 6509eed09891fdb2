/*
 * Digests source code, so that a change in it shows. ToolCode starts from one file and follows its
 * quoted includes from file to file, gathering a set of paths; DigestOfCode joins the lines of
 * such files into one text and digests that. The set is sorted, so the same files give the same
 * digest whatever way led to them.
 */
#include "builder/ToolCode.h"

#include "toolkit/Digest.h"

#include <fstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {

class ToolCode {
public:
    explicit ToolCode(const fs::path& file) : tools(file.parent_path().parent_path()) { AddFile(file); }

    std::set<fs::path> files;

private:
    void AddFile(const fs::path& file) {
        // A file that is already in the set isn't read again, which ends circles of includes. One
        // that doesn't exist is passed over, since a header may have no .cpp beside it.
        if (!fs::exists(file) || !files.insert(file).second) return;
        std::ifstream text(file);
        for (std::string line; std::getline(text, line);)
            if (line.starts_with("#include \"")) AddIncluded(line.substr(10, line.rfind('"') - 10));
    }

    void AddIncluded(const fs::path& header) {
        if (header == "toolkit/ContentPart.h") return; // brings pieces, whatever is in them
        const std::string room = *header.begin();
        if (room == "foundation" || room == "engine" || room == "assets") {
            AddWithCode(tools.parent_path() / "src" / header);
        } else if (room == "builder" || room == "toolkit" || room == "mapcompiler") {
            AddWithCode(tools / header);
        } else if (fs::exists(tools / header)) { // a tool, whose files know each other
            for (const auto& entry : fs::directory_iterator(tools / room))
                AddFile(entry.path());
        }
    }

    void AddWithCode(fs::path header) {
        AddFile(header);
        AddFile(header.replace_extension(".cpp"));
    }

    fs::path tools;
};

} // namespace

std::string DigestOfCode(const std::set<fs::path>& files) {
    std::string code;
    for (const fs::path& file : files) {
        std::ifstream text(file);
        if (!text) throw std::runtime_error(file.string() + " is missing");
        // Leading blanks and empty lines are skipped, so a new indent changes nothing, but a
        // remark behind code on the same line still counts.
        for (std::string line; std::getline(text >> std::ws, line);)
            if (!line.starts_with("//")) code += line + '\n';
    }
    return DigestOf(code);
}

std::string DigestOfTool(const fs::path& file, std::set<fs::path> gameCode) {
    // The files in gameCode are digested too, but their own includes aren't followed.
    gameCode.merge(ToolCode(file).files);
    return DigestOfCode(gameCode);
}

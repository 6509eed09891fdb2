#pragma once

#include "foundation/Vector.h"
#include "sourcetext/SourceError.h"

#include <filesystem>
#include <map>
#include <string>
#include <vector>

// A line of a source of pictures, models or sounds: words and numbers, and values with keys, all parted by blanks. #
// begins a remark.
class SourceLine {
public:
    // All that say something. What is wrong in one is a SourceError.
    static std::vector<SourceLine> ReadAll(const std::filesystem::path& file);

    size_t WordCount() const { return words.size(); }
    const std::string& Word(size_t i) const;
    float Number(size_t i) const;
    Vector3 Point(size_t i) const { return {Number(i), Number(i + 1), Number(i + 2)}; }
    float Value(const std::string& key, float standard) const;
    // Empty when the key is absent.
    std::string Text(const std::string& key) const;
    // The values of another line, for keys that this one lacks.
    void TakeMissing(const SourceLine& other) { values.insert(other.values.begin(), other.values.end()); }
    // All that it says, without what doesn't matter.
    std::string Written() const;
    // A SourceError with the place of the line.
    [[noreturn]] void Fail(const std::string& what) const;

private:
    SourceLine(SourcePlace place, const std::string& text);

    SourcePlace place;
    std::vector<std::string> words;
    std::map<std::string, std::string> values;
};

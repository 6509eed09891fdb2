/*
 * Splits a source into lines of words and key=value pairs and gives them out checked: a missing
 * word or a bad number ends in Fail, which throws with file and line. An absent key is no error;
 * Value and Text then give a default.
 */
#include "sourcetext/SourceLine.h"

#include "foundation/Numbers.h"

#include <fstream>
#include <sstream>

SourceLine::SourceLine(SourcePlace place, const std::string& text) : place(std::move(place)) {
    std::istringstream in(text);
    for (std::string word; in >> word && word[0] != '#';) {
        // Only the first = parts key and value: a=b=c gives a the value b=c. A key given twice
        // keeps its last value.
        const size_t equals = word.find('=');
        if (equals != std::string::npos) values[word.substr(0, equals)] = word.substr(equals + 1);
        else words.push_back(word);
    }
}

std::vector<SourceLine> SourceLine::ReadAll(const std::filesystem::path& file) {
    std::ifstream in(file);
    if (!in) throw std::runtime_error(file.string() + " can't be read");
    std::vector<SourceLine> lines;
    std::string text;
    // Blank lines and remarks are counted too, or the places in errors would not match the file.
    for (int number = 1; std::getline(in, text); ++number) {
        SourceLine line({file.filename().string(), number}, text);
        // Each line handed out has a word, so callers can rely on Word(0).
        if (!line.words.empty()) lines.push_back(std::move(line));
    }
    return lines;
}

const std::string& SourceLine::Word(size_t i) const {
    if (i >= words.size()) Fail("something is missing at the end");
    return words[i];
}

std::string SourceLine::Text(const std::string& key) const {
    const auto found = values.find(key);
    return found == values.end() ? "" : found->second;
}

float SourceLine::Value(const std::string& key, float standard) const {
    const auto found = values.find(key);
    if (found == values.end()) return standard;
    const auto value = ParseFloat(found->second);
    if (!value) Fail(key + "=" + found->second + " isn't a number");
    return *value;
}

// Words come first, then values sorted by key, so lines that differ only in blanks, remarks or the
// order of their keys give the same text.
std::string SourceLine::Written() const {
    std::string text;
    for (const std::string& word : words)
        text += word + ' ';
    for (const auto& [key, value] : values)
        text += key + '=' + value + ' ';
    return text;
}

void SourceLine::Fail(const std::string& what) const {
    throw SourceError(place, what);
}

float SourceLine::Number(size_t i) const {
    const auto value = ParseFloat(Word(i));
    if (!value) Fail(Word(i) + " isn't a number");
    return *value;
}

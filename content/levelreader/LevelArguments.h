#pragma once

#include "levelreader/Expression.h"
#include "levelreader/LevelText.h"

#include <string_view>

struct LevelPoint {
    Vector3 position;
    bool isOnGround = false; // its height counts from the floor there
};

// The words of a level's statement, as a rule those behind the first one, taken one after the other. What can't be read
// is a std::invalid_argument with the reason.
class LevelArguments {
public:
    LevelArguments(const LevelStatement& statement, const LevelValues& values, size_t first = 1)
        : statement(statement), values(values), next(first) {}

    bool IsEmpty() const { return next == statement.words.size(); }
    std::string Word();
    // With the values of all `<name>` in it.
    std::string Text() { return Resolved(Word()); }
    // The first word, likewise.
    std::string Form() const { return Resolved(statement.words.front()); }
    float Number() { return Evaluate(Word(), values); }
    Vector3 Point();
    // Its height may be `ground`, or `ground+25`.
    LevelPoint PointOrGround();
    Bounds Box();
    Vector3 Direction();
    // Only if it comes next.
    bool Take(std::string_view word);
    std::string Resolved(std::string text) const;

private:
    const LevelStatement& statement;
    const LevelValues& values;
    size_t next;
};

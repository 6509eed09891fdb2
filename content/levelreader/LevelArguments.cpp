/*
 * Reads the words of a statement one after another, as points, boxes, directions and the like.
 * `next` is the place reached, and each call goes on where the last one ended, so the order of
 * calls is the order of words in the line. A line that ends too early throws
 * std::invalid_argument.
 */
#include "levelreader/LevelArguments.h"

#include "mapcompiler/BrushShapes.h"

#include <stdexcept>

std::string LevelArguments::Word() {
    if (IsEmpty()) throw std::invalid_argument("something is missing at the end of the line");
    return statement.words[next++];
}

Vector3 LevelArguments::Point() {
    // Each number is taken in a step of its own, so that x gets the earlier word.
    float x = Number(), y = Number();
    return {x, y, Number()};
}

LevelPoint LevelArguments::PointOrGround() {
    constexpr std::string_view ground = "ground";
    const float x = Number(), y = Number();
    std::string height = Word();
    const bool isOnGround = height.starts_with(ground);
    // `ground+24` becomes `0+24`, so the height is 24 and counts from the floor; `ground` alone
    // gives 0.
    if (isOnGround) height.replace(0, ground.size(), "0");
    return {{x, y, Evaluate(height, values)}, isOnGround};
}

Bounds LevelArguments::Box() {
    Vector3 a = Point(), b = Point();
    Bounds box;
    box.Add(a);
    box.Add(b);
    return box;
}

Vector3 LevelArguments::Direction() {
    std::string name = Text();
    auto direction = DirectionNamed(name);
    if (!direction) throw std::invalid_argument(name + " is no direction");
    return *direction;
}

bool LevelArguments::Take(std::string_view word) {
    if (IsEmpty() || statement.words[next] != word) return false;
    ++next;
    return true;
}

std::string LevelArguments::Resolved(std::string text) const {
    for (size_t at = text.find('<'); at != std::string::npos; at = text.find('<', at)) {
        size_t end = text.find('>', at);
        auto value = end == std::string::npos ? values.end() : values.find(text.substr(at + 1, end - at - 1));
        if (value == values.end()) throw std::invalid_argument("nothing is named " + text.substr(at));
        // The search goes on at the same place, so a value may itself hold names in angle
        // brackets.
        text.replace(at, end + 1 - at, value->second);
    }
    return text;
}

/*
 * Works out a sum while reading it: Sum calls Product, which calls Factor, and Factor goes back to
 * Sum for brackets, so `*` and `/` bind closer than `+` and `-`. They share `at`, the place
 * reached in the text. A name is looked up in the values, and its text is worked out by another
 * Evaluator.
 */
#include "levelreader/Expression.h"

#include "foundation/Numbers.h"

#include <stdexcept>
#include <string_view>

namespace {

class Evaluator {
public:
    Evaluator(std::string_view text, const LevelValues& values, int depth) : text(text), values(values), depth(depth) {}

    float All() {
        float value = Sum();
        // Whatever is left over is a mistake, such as the bracket in `2)`.
        if (at != text.size()) Fail();
        return value;
    }

private:
    [[noreturn]] void Fail() const { throw std::invalid_argument("`" + std::string(text) + "` is no number"); }

    bool Take(char letter) {
        if (at == text.size() || text[at] != letter) return false;
        ++at;
        return true;
    }

    float Sum() {
        float value = Product();
        while (true) {
            if (Take('+')) value += Product();
            else if (Take('-')) value -= Product();
            else return value;
        }
    }

    float Product() {
        float value = Factor();
        while (true) {
            if (Take('*')) value *= Factor();
            else if (Take('/')) value /= Factor();
            else return value;
        }
    }

    float Factor() {
        if (Take('-')) return -Factor();
        if (Take('(')) {
            float value = Sum();
            if (!Take(')')) Fail();
            return value;
        }
        size_t end = text.find_first_of("+-*/()", at);
        std::string word(text.substr(at, end - at));
        at = std::min(end, text.size());
        if (auto number = ParseFloat(word)) return *number;
        auto value = values.find(word);
        // Names whose texts lead back to themselves would go on without end, so the depth stops
        // them.
        if (value == values.end() || depth > 16) Fail();
        // The text of a name counts as if in brackets: with `width` as `2+3`, `width*2` is 10 and
        // not 8.
        return Evaluator(value->second, values, depth + 1).All();
    }

    std::string_view text;
    const LevelValues& values;
    int depth;
    size_t at = 0;
};

} // namespace

float Evaluate(const std::string& text, const LevelValues& values) {
    return Evaluator(text, values, 0).All();
}

/*
 * Finds passes by number, and gives property names small numbers that index a table of global
 * values. Names and values live in one table for the whole program, which nothing here locks.
 */
#include "engine/drawing/Shader.h"

#include <algorithm>
#include <map>
#include <string>
#include <vector>

namespace engine {

namespace {

struct PropertyNames {
    std::map<std::string, int, std::less<>> ids;
    std::vector<float> globals;
};

// Properties are named while static objects are made, so the table can't be one of them.
PropertyNames& Properties() {
    static PropertyNames properties;
    return properties;
}

} // namespace

const ShaderPass* Shader::FindPass(int number) const {
    // The number is a label, not a place in the list, so passes may have gaps.
    auto found = std::ranges::find(passes, number, &ShaderPass::number);
    return found == passes.end() ? nullptr : &*found;
}

int Shader::PropertyToID(std::string_view name) {
    auto& [ids, globals] = Properties();
    if (auto found = ids.find(name); found != ids.end()) return found->second;
    // The count before insertion is the new number: the first name gets 0, the second 1. One value
    // is added with each name, so a number is also a valid index into the globals.
    int id = static_cast<int>(ids.size());
    globals.push_back(0);
    ids.emplace(name, id);
    return id;
}

void Shader::SetGlobalFloat(int property, float value) {
    // A number that was never given out throws here.
    Properties().globals.at(property) = value;
}

float Shader::GetGlobalFloat(int property) {
    return Properties().globals.at(property);
}

} // namespace engine

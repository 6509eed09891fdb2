#include "engine/drawing/Shader.h"

#include <algorithm>
#include <deque>
#include <map>
#include <string>
#include <vector>

namespace engine {

namespace {

struct PropertyNames {
    std::map<std::string, int, std::less<>> ids;
    std::deque<std::string> names; // a deque: views into its texts stay good
    std::vector<float> globals;
};

// Properties are named while static objects are made, so the table can't be one of them.
PropertyNames& Properties() {
    static PropertyNames properties;
    return properties;
}

std::map<std::string_view, const Shader*>& Shaders() {
    static std::map<std::string_view, const Shader*> shaders;
    return shaders;
}

} // namespace

const ShaderPass* Shader::FindPass(int number) const {
    auto found = std::ranges::find(passes, number, &ShaderPass::number);
    return found == passes.end() ? nullptr : &*found;
}

void Shader::Register(std::span<const Shader> shaders) {
    for (const Shader& shader : shaders) Shaders()[shader.name] = &shader;
}

const Shader* Shader::Find(std::string_view name) {
    auto found = Shaders().find(name);
    return found == Shaders().end() ? nullptr : found->second;
}

int Shader::PropertyToID(std::string_view name) {
    auto& [ids, names, globals] = Properties();
    if (auto found = ids.find(name); found != ids.end()) return found->second;
    int id = static_cast<int>(names.size());
    names.emplace_back(name);
    globals.push_back(0);
    ids.emplace(name, id);
    return id;
}

std::string_view Shader::PropertyName(int id) {
    return Properties().names.at(id);
}

void Shader::SetGlobalFloat(int property, float value) {
    Properties().globals.at(property) = value;
}

float Shader::GetGlobalFloat(int property) {
    return Properties().globals.at(property);
}

} // namespace engine

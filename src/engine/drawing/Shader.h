#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

namespace engine {

// The target keeps its alpha. What is laid on it takes that for its brightness.
enum class Blend { Off, Add, Multiply, Over, Premultiplied, LaidOn };
// `Nearer` passes what is as near, too. Depth is 1 at the eye and 0 far away.
enum class DepthTest { Off, Nearer, StrictlyNearer, Always };
enum class Stencil { Off, InvertBehind, UseAndClear }; // marks what a volume holds; draws where there is a mark

// How a pass draws, beside what its program computes.
struct PassState {
    DepthTest depthTest = DepthTest::Off;
    bool depthWrite = false;
    bool depthClamp = false;
    bool cullBack = false; // visible sides run clockwise on the screen
    int colourTargets = 4; // how many of the bound ones are written
    Blend blend = Blend::Off;
    Stencil stencil = Stencil::Off;
};

// The programs of a pass: pieces of GLSL put one after another, with the names it defines. A pass without a vertex
// program clears all that is bound.
struct ShaderPass {
    int number = 0;
    std::array<std::string_view, 5> vertex{}, fragment{};
    std::string_view defines{}; // separated by blanks
    PassState state{};
    int plainer = -1; // the pass that draws in its place where the driver can't build this one
};

// A family of passes, chosen by number. Shaders are constants of the program.
struct Shader {
    std::string_view name;
    std::span<const ShaderPass> passes;

    const ShaderPass* FindPass(int number) const;

    // A small number, the same for the same name during a run.
    static int PropertyToID(std::string_view name);
    // Seen by every program that has the property.
    static void SetGlobalFloat(int property, float value);
    static float GetGlobalFloat(int property);
    // What all programs define from now on, beside their own names. These have to be constants.
    static void SetGlobalDefines(std::string_view names) { globalDefines = names; }
    static std::string_view GetGlobalDefines() { return globalDefines; }

private:
    static inline std::string_view globalDefines;
};

} // namespace engine

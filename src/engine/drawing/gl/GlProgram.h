#pragma once

#include "engine/drawing/Shader.h"

#include <cstdint>
#include <epoxy/gl.h>
#include <string>
#include <vector>

namespace engine {

class GlObjects;
class Material;

// One shader pass as OpenGL runs it.
class GlProgram {
public:
    // A program that doesn't compile is told in the log once and then draws nothing.
    GlProgram(const Shader& shader, const ShaderPass& pass);
    ~GlProgram();
    GlProgram(const GlProgram&) = delete;
    GlProgram& operator=(const GlProgram&) = delete;

    bool Draws() const { return program != 0; }
    bool Clears() const { return clears; }
    const PassState& State() const { return state; }

    // Makes it current with the material's values.
    void Use(const Material& material, GlObjects& objects, GLuint blackPicture, GLuint blackCube);

private:
    struct Uniform {
        int property;
        GLint location;
        GLenum type;
        int length; // of an array
        uint64_t stamp = 0;
        float global = 0;
    };
    struct Sampler {
        int property;
        GLuint unit;
        bool isCube;
    };
    struct Block {
        int property;
        GLuint binding;
    };

    void FindUniforms();
    void FindBlocks();
    void Upload(Uniform& uniform, const Material& material);
    void Send(const Uniform& uniform, const float* values, int count);

    PassState state;
    bool clears;
    GLuint program = 0;
    std::vector<Uniform> uniforms;
    std::vector<Sampler> samplers;
    std::vector<Block> blocks;
};

} // namespace engine

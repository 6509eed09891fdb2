/*
 * Builds an OpenGL program from one shader pass and feeds it a material's values. The constructor
 * composes and compiles the stages, links them, then asks the program for its uniforms, samplers
 * and storage blocks and files each under the property ID of its name. Use goes through these
 * lists before a draw. Uniform values stay in the program between draws, so each uniform remembers
 * the stamp of what it was last sent and is skipped while that is the same. After a failed build
 * the program stays 0 and Draws is false.
 */
#include "engine/drawing/gl/GlProgram.h"

#include "engine/drawing/gl/GlObjects.h"
#include "engine/drawing/Material.h"
#include "foundation/Log.h"

#include <algorithm>
#include <fmt/format.h>

namespace engine {

namespace {

constexpr const char* AttributeNames[] = {"Position", "Normal", "TexCoord0", "TexCoord1", "TexCoord2", "TexCoord3"};

// Writes one #define line for each name; names are parted by a single space.
void AddDefines(std::string& text, std::string_view names) {
    for (size_t start = 0; start < names.size();) {
        // Without another space find gives npos, which min turns into the end of the text, so the
        // last name is taken whole and the loop ends.
        size_t end = std::min(names.find(' ', start), names.size());
        text.append("#define ").append(names.substr(start, end - start)).append("\n");
        start = end + 1;
    }
}

std::string Compose(std::span<const std::string_view> pieces, std::string_view defines) {
    // GLSL wants the version before anything else, and the defines have to stand before the pieces
    // that test them. Global defines are read now, so a change to them doesn't reach a program
    // that is already built.
    std::string text = "#version 430 core\n";
    AddDefines(text, defines);
    AddDefines(text, Shader::GetGlobalDefines());
    for (std::string_view piece : pieces)
        text.append(piece).append("\n");
    return text;
}

// A negative `plainer` means that there is no pass to fall back on. This only words the message;
// the other pass isn't chosen here.
void LogFailure(const Shader& shader, const ShaderPass& pass, const char* what, const char* words) {
    const std::string instead =
        pass.plainer < 0 ? "it draws nothing" : fmt::format("pass {} draws instead", pass.plainer);
    LogError("shader {} pass {} doesn't {}, so {}: {}", shader.name, pass.number, what, instead, words);
}

// 0, with the compiler's words in the log, when the text is wrong.
GLuint Compile(GLenum stage, const std::string& text, const Shader& shader, const ShaderPass& pass) {
    GLuint name = glCreateShader(stage);
    const char* start = text.c_str();
    glShaderSource(name, 1, &start, nullptr);
    glCompileShader(name);
    GLint isGood = 0;
    glGetShaderiv(name, GL_COMPILE_STATUS, &isGood);
    if (isGood) return name;
    char words[1000] = "";
    glGetShaderInfoLog(name, sizeof words, nullptr, words);
    LogFailure(shader, pass, "compile", words);
    glDeleteShader(name);
    return 0;
}

GLuint Link(std::span<const GLuint> stages, const Shader& shader, const ShaderPass& pass) {
    GLuint name = glCreateProgram();
    for (GLuint stage : stages)
        glAttachShader(name, stage);
    // Locations take effect when the program is linked, so they are bound before that. A name that
    // the shader doesn't have does no harm.
    for (GLuint i = 0; i < std::size(AttributeNames); ++i)
        glBindAttribLocation(name, i, AttributeNames[i]);
    glLinkProgram(name);
    GLint isGood = 0;
    glGetProgramiv(name, GL_LINK_STATUS, &isGood);
    if (isGood) return name;
    char words[1000] = "";
    glGetProgramInfoLog(name, sizeof words, nullptr, words);
    LogFailure(shader, pass, "link", words);
    glDeleteProgram(name);
    return 0;
}

// How many floats one array element takes.
int ValuesOf(GLenum type) {
    return type == GL_FLOAT_MAT4 ? 16 : type == GL_FLOAT_VEC4 ? 4 : 1;
}

} // namespace

GlProgram::GlProgram(const Shader& shader, const ShaderPass& pass) : state(pass.state), clears(pass.vertex[0].empty()) {
    // A pass without vertex text has no program: Clears is true and Draws is false.
    if (clears) return;
    std::vector<GLuint> stages;
    stages.push_back(Compile(GL_VERTEX_SHADER, Compose(pass.vertex, pass.defines), shader, pass));
    if (!pass.fragment[0].empty())
        stages.push_back(Compile(GL_FRAGMENT_SHADER, Compose(pass.fragment, pass.defines), shader, pass));
    // A 0 is a stage that didn't compile and is in the log already, so linking is left out.
    if (std::ranges::find(stages, 0u) == stages.end()) program = Link(stages, shader, pass);
    // A shader that is still attached lives on until its program is deleted, and deleting 0 does
    // nothing.
    for (GLuint stage : stages)
        glDeleteShader(stage);
    if (program == 0) return;
    FindUniforms();
    FindBlocks();
}

GlProgram::~GlProgram() {
    if (program != 0) glDeleteProgram(program);
}

void GlProgram::FindUniforms() {
    GLint count = 0;
    glGetProgramiv(program, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char name[100] = "";
        GLint length = 0;
        GLenum type = 0;
        glGetActiveUniform(program, i, sizeof name, nullptr, &length, &type, name);
        GLint location = glGetUniformLocation(program, name);
        if (location < 0) continue; // a variable of a storage block
        // OpenGL reports an array as `name[0]`, while materials know it as `name`. Without a
        // bracket the whole name is taken.
        int property = Shader::PropertyToID(std::string_view(name).substr(0, std::string_view(name).find('[')));
        if (type == GL_SAMPLER_2D || type == GL_SAMPLER_CUBE) {
            auto unit = static_cast<GLuint>(samplers.size());
            // Units are handed out in the order of discovery, 0, 1, 2, and stay fixed, so telling
            // the program once is enough.
            glProgramUniform1i(program, location, static_cast<GLint>(unit));
            samplers.push_back({property, unit, type == GL_SAMPLER_CUBE});
        } else uniforms.push_back({property, location, type, length});
    }
}

void GlProgram::FindBlocks() {
    GLint count = 0;
    glGetProgramInterfaceiv(program, GL_SHADER_STORAGE_BLOCK, GL_ACTIVE_RESOURCES, &count);
    for (GLint i = 0; i < count; ++i) {
        char name[100] = "";
        glGetProgramResourceName(program, GL_SHADER_STORAGE_BLOCK, i, sizeof name, nullptr, name);
        glShaderStorageBlockBinding(program, i, i);
        blocks.push_back({Shader::PropertyToID(name), static_cast<GLuint>(i)});
    }
}

void GlProgram::Use(const Material& material, GlObjects& objects, GLuint blackPicture, GLuint blackCube) {
    glUseProgram(program);
    for (Uniform& uniform : uniforms)
        Upload(uniform, material);
    for (const Sampler& sampler : samplers) {
        // Asking for the texture may make or upload it right here. An unset one is replaced by
        // black of the same kind, as a cube sampler can't read a flat picture.
        const auto& texture = material.Property(sampler.property).texture;
        glBindTextureUnit(sampler.unit, texture          ? objects.Texture(*texture)
                                        : sampler.isCube ? blackCube
                                                         : blackPicture);
    }
    for (const Block& block : blocks)
        if (const auto& buffer = material.Property(block.property).buffer)
            glBindBufferBase(GL_SHADER_STORAGE_BUFFER, block.binding, objects.Buffer(*buffer));
}

void GlProgram::Upload(Uniform& uniform, const Material& material) {
    // Stamps are compared across materials, since they share the program, so equal stamps have to
    // mean equal values.
    const MaterialProperty& property = material.Property(uniform.property);
    if (property.stamp == 0 && uniform.type == GL_FLOAT) {
        float global = Shader::GetGlobalFloat(uniform.property);
        // A uniform stamp of 0 means that the program holds a global value or was never sent one,
        // and then it holds 0, just as `global` does. After a material with a stamp of its own the
        // global is sent even if it hasn't changed.
        if (uniform.stamp == 0 && uniform.global == global) return;
        uniform.global = global;
        Send(uniform, &global, 1);
    } else if (property.stamp != uniform.stamp) {
        // what this material never got is zero, whatever another one left in the program
        static const std::vector<float> zeros(1024);
        const std::vector<float>& values = property.stamp == 0 ? zeros : property.numbers;
        // Sends no more whole elements than there are numbers for: 12 floats for an array of 8
        // vec4 make 3.
        int count = std::min<int>(uniform.length, static_cast<int>(values.size()) / ValuesOf(uniform.type));
        Send(uniform, values.data(), count);
    }
    uniform.stamp = property.stamp;
}

void GlProgram::Send(const Uniform& uniform, const float* values, int count) {
    switch (uniform.type) {
    case GL_FLOAT: glProgramUniform1fv(program, uniform.location, count, values); break;
    case GL_FLOAT_VEC4: glProgramUniform4fv(program, uniform.location, count, values); break;
    case GL_FLOAT_MAT4: glProgramUniformMatrix4fv(program, uniform.location, count, GL_FALSE, values); break;
    // Materials keep integers as floats too; only the first is sent.
    case GL_INT: glProgramUniform1i(program, uniform.location, static_cast<GLint>(values[0])); break;
    default: LogOnce(LogLevel::Error, "a shader has a property of a type that materials don't know");
    }
}

} // namespace engine

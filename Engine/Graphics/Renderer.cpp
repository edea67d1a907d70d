#include "Engine/Graphics/Renderer.h"

#include "Engine/Graphics/Batches.h"
#include "Engine/Graphics/TextureSource.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cstddef>
#include <cstring>
#include <stdexcept>

namespace {
const char* const vertexShader = R"(#version 300 es
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 texel;
layout(location = 2) in vec4 colour;
layout(location = 3) in float layer;  // below 0: plain colour
uniform vec4 view;
uniform vec2 texelSize;
out highp vec3 place;
out mediump vec4 tint;
out mediump float plain;
void main() {
    gl_Position = vec4(position * view.xy + view.zw, 0.0, 1.0);
    place = vec3(texel * texelSize, max(layer, 0.0));
    tint = colour;
    plain = layer < 0.0 ? 1.0 : 0.0;
}
)";

const char* const fragmentShader = R"(#version 300 es
precision mediump float;
uniform mediump sampler2DArray pages;
in highp vec3 place;
in vec4 tint;
in float plain;
out vec4 colour;
void main() { colour = max(texture(pages, place), plain) * tint; }
)";

struct Vertex {
    Vector2 position, texel;
    uint32_t colour;
    float layer;
};

GLuint Compile(GLenum kind, const char* text) {
    GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    GLint isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (!isGood) {
        char message[1024] = "";
        glGetShaderInfoLog(shader, sizeof message, nullptr, message);
        throw std::runtime_error(Compose("a shader can't be compiled: ", message));
    }
    return shader;
}

// Most pages have this size and so share one array; smaller pictures are put into a corner of it.
constexpr int PageSize = 2048;

struct TextureArray {
    int width, height;
    GLuint name = 0;
    int capacity = 0;
    struct Layer {
        TextureId texture = TextureId::None;
        uint32_t life = 0;

        bool IsFree() const { return texture == TextureId::None || TextureSource::Of(texture).life != life || TextureSource::Of(texture).kind == TextureSource::Kind::Removed; }
    };
    std::vector<Layer> layers;

    void Allocate(int newCapacity) {
        glGenTextures(1, &name);
        glBindTexture(GL_TEXTURE_2D_ARRAY, name);
        glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_RGBA8, width, height, newCapacity);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
        if (glGetError() == GL_OUT_OF_MEMORY)
            throw std::runtime_error("the graphics card has no room for more textures");
        capacity = newCapacity;
    }

    void Grow() {
        GLuint old = name;
        int count = capacity;
        Allocate(std::max(1, capacity * 2));
        GLuint frames[2];
        glGenFramebuffers(2, frames);
        glBindFramebuffer(GL_READ_FRAMEBUFFER, frames[0]);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frames[1]);
        for (int layer = 0; layer < count; ++layer) {
            glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, old, 0, layer);
            glFramebufferTextureLayer(GL_DRAW_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, name, 0, layer);
            glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        }
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glDeleteFramebuffers(2, frames);
        glDeleteTextures(1, &old);
    }
};

// A texture's place on the graphics card.
struct TexturePlace {
    uint32_t life = 0;
    uint16_t array = 0, layer = 0;
    bool isMissing = false;  // its file could not be read
};
}  // namespace

struct Renderer::State {
    GLuint program = 0, buffers[2] = {}, attributes = 0;
    GLint view = 0, texelSize = 0;
    std::vector<TextureArray> arrays;
    std::vector<TexturePlace> places;
    Batches batches;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    int drawCalls = 0;

    void MakeProgram();
    const TexturePlace& Find(TextureId texture);
    void Bring(TextureId texture, TextureSource& source, TexturePlace& place);
    void Upload(const TexturePlace& place, const Picture& picture);
    void UploadMask(const TexturePlace& place, TextureSource& source);
    void Fill(const DrawList& list);
};

Renderer::Renderer() : _state(new State) { _state->MakeProgram(); }

Renderer::~Renderer() {
    for (auto& array : _state->arrays)
        glDeleteTextures(1, &array.name);
    glDeleteBuffers(2, _state->buffers);
    glDeleteVertexArrays(1, &_state->attributes);
    glDeleteProgram(_state->program);
    delete _state;
}

int Renderer::DrawCalls() const { return _state->drawCalls; }

void Renderer::State::MakeProgram() {
    GLuint shaders[] = {Compile(GL_VERTEX_SHADER, vertexShader), Compile(GL_FRAGMENT_SHADER, fragmentShader)};
    program = glCreateProgram();
    for (GLuint shader : shaders) {
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    GLint isGood = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isGood);
    if (!isGood)
        throw std::runtime_error("the shaders don't fit together");
    view = glGetUniformLocation(program, "view");
    texelSize = glGetUniformLocation(program, "texelSize");

    glGenVertexArrays(1, &attributes);
    glGenBuffers(2, buffers);
    glBindVertexArray(attributes);
    glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
    auto attribute = [](GLuint index, GLint size, GLenum type, GLboolean isNormalised, size_t offset) {
        glEnableVertexAttribArray(index);
        glVertexAttribPointer(index, size, type, isNormalised, sizeof(Vertex), reinterpret_cast<void*>(offset));
    };
    attribute(0, 2, GL_FLOAT, false, offsetof(Vertex, position));
    attribute(1, 2, GL_FLOAT, false, offsetof(Vertex, texel));
    attribute(2, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, colour));
    attribute(3, 1, GL_FLOAT, false, offsetof(Vertex, layer));
}

const TexturePlace& Renderer::State::Find(TextureId texture) {
    size_t number = static_cast<size_t>(texture);
    if (number >= places.size())
        places.resize(number + 1);
    auto& place = places[number];
    auto& source = TextureSource::Of(texture);
    if (place.life != source.life) {
        place = {.life = source.life, .isMissing = true};
        Guard("loading a texture", [&] { Bring(texture, source, place); });
    } else if (source.changedFrom != source.changedTo) {
        UploadMask(place, source);
    }
    return place;
}

void Renderer::State::Bring(TextureId texture, TextureSource& source, TexturePlace& place) {
    Picture file;
    if (source.kind == TextureSource::Kind::Removed)
        return;
    if (source.kind == TextureSource::Kind::File)
        file = Picture::Load(source.path);
    const Picture& picture = source.kind == TextureSource::Kind::File ? file : source.picture;

    bool fits = picture.width <= PageSize && picture.height <= PageSize && source.kind != TextureSource::Kind::Target;
    int width = fits ? PageSize : picture.width, height = fits ? PageSize : picture.height;
    size_t array = 0;
    while (array < arrays.size() && (arrays[array].width != width || arrays[array].height != height))
        ++array;
    if (array == arrays.size())
        arrays.push_back({width, height});

    auto& layers = arrays[array].layers;
    size_t layer = std::find_if(layers.begin(), layers.end(), [](auto& layer) { return layer.IsFree(); }) - layers.begin();
    if (layer == layers.size())
        layers.emplace_back();
    if (static_cast<int>(layers.size()) > arrays[array].capacity)
        arrays[array].Grow();
    layers[layer] = {texture, source.life};
    place = {.life = source.life, .array = static_cast<uint16_t>(array), .layer = static_cast<uint16_t>(layer)};

    if (source.kind == TextureSource::Kind::Mask) {
        source.changedFrom = 0;
        source.changedTo = picture.height;
        UploadMask(place, source);
    } else if (source.kind != TextureSource::Kind::Target) {
        Upload(place, picture);
    }
}

void Renderer::State::Upload(const TexturePlace& place, const Picture& picture) {
    glBindTexture(GL_TEXTURE_2D_ARRAY, arrays[place.array].name);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, place.layer, picture.width, picture.height, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                    picture.pixels.data());
}

void Renderer::State::UploadMask(const TexturePlace& place, TextureSource& source) {
    auto& mask = source.picture;
    int rows = source.changedTo - source.changedFrom;
    std::vector<uint32_t> white(static_cast<size_t>(mask.width) * rows);
    const uint8_t* from = &mask.pixels[static_cast<size_t>(source.changedFrom) * mask.width];
    for (size_t i = 0; i < white.size(); ++i)
        white[i] = from[i] * 0x01010101u;
    glBindTexture(GL_TEXTURE_2D_ARRAY, arrays[place.array].name);
    glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, source.changedFrom, place.layer, mask.width, rows, 1, GL_RGBA, GL_UNSIGNED_BYTE,
                    white.data());
    source.changedFrom = source.changedTo = 0;
}

void Renderer::State::Fill(const DrawList& list) {
    auto& from = list.Vertices();
    vertices.resize(from.size());
    auto& pieces = list.Pieces();
    uint16_t lastArray = 0;
    for (size_t i = 0; i < pieces.size(); ++i) {
        auto& piece = pieces[i];
        float layer = -1;
        if (piece.texture != TextureId::None) {
            auto& place = Find(piece.texture);
            if (place.isMissing)
                continue;
            layer = place.layer;
            lastArray = place.array;
        }
        for (size_t v = piece.firstVertex; v < piece.firstVertex + piece.vertexCount; ++v)
            vertices[v] = {from[v].position, from[v].texel, from[v].colour, layer};
        // Plain colour goes with any array, so it stays with its neighbours.
        batches.Add(static_cast<uint32_t>(i), lastArray, list.BoundsOf(piece));
    }

    indices.clear();
    for (size_t b = 0; b < batches.Count(); ++b)
        for (uint32_t piece : batches[b].pieces) {
            auto first = list.Indices().begin() + pieces[piece].firstIndex;
            indices.insert(indices.end(), first, first + pieces[piece].indexCount);
        }
}

void Renderer::Draw(const DrawList& list, Vector2 screenSize, const Area& area) {
    auto& state = *_state;
    state.batches.Start(screenSize);
    state.Fill(list);

    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(area.x, area.y, area.width, area.height);
    glScissor(area.x, area.y, area.width, area.height);
    glEnable(GL_SCISSOR_TEST);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

    glUseProgram(state.program);
    glUniform4f(state.view, 2 / screenSize.x, 2 / screenSize.y, -1, -1);
    glBindVertexArray(state.attributes);
    glBindBuffer(GL_ARRAY_BUFFER, state.buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, state.vertices.size() * sizeof(Vertex), state.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, state.indices.size() * sizeof(uint32_t), state.indices.data(), GL_STREAM_DRAW);

    size_t first = 0;
    for (size_t b = 0; b < state.batches.Count(); ++b) {
        size_t count = 0;
        for (uint32_t piece : state.batches[b].pieces)
            count += list.Pieces()[piece].indexCount;
        if (state.batches[b].kind < state.arrays.size()) {
            auto& array = state.arrays[state.batches[b].kind];
            glBindTexture(GL_TEXTURE_2D_ARRAY, array.name);
            glUniform2f(state.texelSize, 1.0f / array.width, 1.0f / array.height);
        }
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT, reinterpret_cast<void*>(first * sizeof(uint32_t)));
        first += count;
    }
    state.drawCalls = static_cast<int>(state.batches.Count());
}

Picture Renderer::Read(const Area& area) {
    Picture picture{area.width, area.height, std::vector<uint8_t>(static_cast<size_t>(area.width) * area.height * 4)};
    glReadPixels(area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    size_t row = static_cast<size_t>(area.width) * 4;
    for (int y = 0; y < area.height / 2; ++y)
        std::swap_ranges(&picture.pixels[y * row], &picture.pixels[y * row] + row, &picture.pixels[(area.height - 1 - y) * row]);
    for (size_t i = 3; i < picture.pixels.size(); i += 4)
        picture.pixels[i] = 255;
    return picture;
}

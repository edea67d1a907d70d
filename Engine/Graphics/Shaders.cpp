/*
 * Builds the OpenGL ES 3 programs for the quads and the blur, and computes the grain that the
 * dissolve program samples. Shader::Make() puts defines before shared source texts, compiles both
 * stages, links them, and then stores uniform locations and assigns texture units. A failed
 * compilation or link ends in an exception that carries the driver's message. MakeGrain() runs
 * apart from this, on the processor: it adds a weave to tileable noise and then turns the heights
 * into evenly spread brightnesses. Make() needs a current OpenGL context, and leaves its program
 * in use.
 */
#include "Engine/Graphics/Shaders.h"

#include "Utility/Log.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace {
// All kinds share this stage, including Blur. `view` holds a scale (xy) and an offset (zw).
// Texture positions arrive in pixels, and `texelSize` brings them to the range from 0 to 1. A
// negative layer is raised to 0 so that the lookup still names a real layer; `plain` then hides
// what it returns.
const char* const vertexText = R"(
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 texel;
layout(location = 2) in vec4 colour;
layout(location = 3) in vec2 layerAndEffect;
uniform highp vec4 view;
uniform highp vec2 texelSize;
out highp vec3 place;
out mediump vec4 tint;
out mediump float plain;
#ifdef EFFECTS
uniform highp sampler2D effects;
flat out mediump vec4 red, green, blue, shine, dissolve, edge;
out highp vec2 spot;
#endif
#ifdef CUTOUT
flat out highp vec4 cutBounds;
out highp vec3 cutPlace;
#endif
// Computes where a vertex is on the screen and in its texture. With an effect, also reads the numbers of the effect for the next shader.
void main() {
    gl_Position = vec4(position * view.xy + view.zw, 0.0, 1.0);
    place = vec3(texel * texelSize, max(layerAndEffect.x, 0.0));
    tint = colour;
    plain = layerAndEffect.x < 0.0 ? 1.0 : 0.0;  // the layer is below 0 for a piece without a texture
#ifdef EFFECTS
    // Each effect is a row of this texture. Each column is a member of QuadEffect, which explains its four numbers.
    int row = int(layerAndEffect.y);
    // A matrix that changes the colours.
    red = texelFetch(effects, ivec2(0, row), 0);
    green = texelFetch(effects, ivec2(1, row), 0);
    blue = texelFetch(effects, ivec2(2, row), 0);
    highp vec3 here = vec3(position, 1.0);
    // The position in the picture, from 0 to 1.
    spot = vec2(dot(texelFetch(effects, ivec2(3, row), 0).xyz, here), dot(texelFetch(effects, ivec2(4, row), 0).xyz, here));
    shine = texelFetch(effects, ivec2(5, row), 0);  // a bright band that moves over the picture
    dissolve = texelFetch(effects, ivec2(6, row), 0);  // how far the picture has dissolved
    edge = texelFetch(effects, ivec2(7, row), 0);  // the colour at the edges of the holes
#endif
#ifdef CUTOUT
    // The cutout is a sprite whose shape the picture gets. `cut` is the area of its texture page that lies under the picture: the start
    // (xy) and the size (zw). The page itself is the fourth number of column 3, which nothing else uses.
    highp vec4 cut = texelFetch(effects, ivec2(8, row), 0);
    cutPlace = vec3(cut.xy + spot * cut.zw, texelFetch(effects, ivec2(3, row), 0).w);
    cutBounds = texelFetch(effects, ivec2(9, row), 0);  // the part of the picture that the cutout covers
#endif
}
)";

// The order matters: the colour matrix and the band come before the cutout and the dissolving,
// which scale colour and alpha together. Example for dissolving with an edge width of 0.1: at
// progress 0, `remaining` is the grain + 0.1, and times 30 that is at least 3, so each pixel is
// fully visible. At progress 1 it is the grain - 1, never above 0, so nothing is left. The width
// is a divisor and must be above 0.
const char* const fragmentText = R"(
precision mediump float;
uniform mediump sampler2DArray pages;
in highp vec3 place;
in vec4 tint;
in float plain;
out vec4 colour;
#ifdef EFFECTS
flat in vec4 red, green, blue, shine, dissolve, edge;
in highp vec2 spot;
#endif
#ifdef CUTOUT
uniform mediump sampler2DArray shapes;
flat in highp vec4 cutBounds;
in highp vec3 cutPlace;
#endif
#ifdef DISSOLVE
uniform mediump sampler2D grain;
#endif
// Computes the colour of a pixel. `spot` is its position in the picture, from 0 to 1.
void main() {
    // -0.4 delays the smaller mipmap levels, so that cards at two thirds of their size stay crisp. A piece without a
    // texture has plain = 1, so that only its tint is visible.
    colour = max(texture(pages, place, -0.4), plain) * tint;
#ifdef MASK
    if (colour.a < 0.5)
        discard;
#endif
#ifdef EFFECTS
    colour.rgb = vec3(dot(red, colour), dot(green, colour), dot(blue, colour));
    // A bright band that moves over the picture. shine: position from 0 to 1, width, brightness, slope.
    float band = 1.0 - abs(spot.x + (spot.y - 0.5) * shine.w - shine.x) / max(shine.y, 0.001);
    colour.rgb += max(band, 0.0) * shine.z * colour.a;
#endif
#ifdef CUTOUT
    highp vec4 inside = step(vec4(cutBounds.xy, spot), vec4(spot, cutBounds.zw));
    colour *= texture(shapes, cutPlace).a * inside.x * inside.y * inside.z * inside.w;
#endif
#ifdef DISSOLVE
    // dissolve: progress from 0 to 1, width of the edge, scale of the grain. A pixel disappears when `remaining` falls below 0, first where
    // the grain is dark. The width is part of the sum so that all pixels are visible at progress 0, and none at 1.
    float remaining = texture(grain, spot * dissolve.z).r - dissolve.x * (1.0 + dissolve.y) + dissolve.y;
    // Before a pixel disappears, it takes the colour of the edge: a little from 1.5 widths on, completely from 0.5 on. Then it fades.
    colour.rgb = mix(colour.rgb, edge.rgb * colour.a, clamp(1.5 - remaining / dissolve.y, 0.0, 1.0));
    colour *= clamp(remaining * 30.0, 0.0, 1.0);
#endif
}
)";

// Averages four samples at the corners of a square. The caller enlarges the square from pass to pass.
const char* const blurText = R"(
precision mediump float;
uniform mediump sampler2DArray pages;
uniform highp vec2 spread;
uniform vec4 tint;
in highp vec3 place;
out vec4 colour;
void main() {
    colour = (texture(pages, place + vec3(spread, 0.0)) + texture(pages, place + vec3(-spread, 0.0)) +
              texture(pages, place + vec3(spread.x, -spread.y, 0.0)) + texture(pages, place + vec3(-spread.x, spread.y, 0.0))) * 0.25 * tint;
}
)";

// Throws with OpenGL's own message if this status of a shader or program isn't true.
template <class GetStatus, class GetLog>
void ThrowIfFailed(GLenum status, GLuint object, GetStatus getStatus, GetLog getLog, const char* failure) {
    GLint isSuccessful = 0;
    // Shaders and programs have separate query functions with the same signatures, so the caller
    // passes the matching pair.
    getStatus(object, status, &isSuccessful);
    if (isSuccessful)
        return;

    // Starts empty so that the exception has valid text even if the driver has no log. A longer
    // log is cut off at 1023 characters.
    char message[1024] = "";
    getLog(object, sizeof message, nullptr, message);
    throw std::runtime_error(Compose(failure, message));
}

GLuint CompileShader(GLenum stage, const char* defines, const char* source) {
    GLuint shader = glCreateShader(stage);
    // The version line must come first, and the defines must precede the source that tests them.
    // OpenGL joins the three strings; without an array of lengths, it reads each up to its
    // terminating null.
    const char* parts[] = {"#version 300 es\n", defines, source};
    glShaderSource(shader, 3, parts, nullptr);
    glCompileShader(shader);
    ThrowIfFailed(GL_COMPILE_STATUS, shader, glGetShaderiv, glGetShaderInfoLog, "a shader can't be compiled: ");
    return shader;
}

// Returns soft noise that continues seamlessly when it is tiled.
std::vector<float> MakeNoise() {
    // A fixed seed gives the same noise in every run.
    uint32_t seed = 7;
    auto drawRandomNumber = [&] {  // from 0 to 65535
        // Unsigned overflow wraps around, which this generator relies on.
        seed = seed * 1664525 + 1013904223;
        // Takes bits 8 to 23, because the lowest bits of such a generator repeat after a few
        // steps.
        return seed >> 8 & 0xFFFF;
    };
    // The slope is 0 at both ends, so no creases show along the grid lines. For example, 0.25
    // becomes 0.156, while 0.5 stays 0.5.
    auto smooth = [](float part) { return part * part * (3 - 2 * part); };

    // Add up three layers. Each one interpolates between random heights at the corners of a grid.
    std::vector<float> heights(GrainSize * GrainSize);
    for (int cells : {4, 8, 16}) {
        std::vector<float> corners(cells * cells);
        for (auto& corner : corners)
            corner = drawRandomNumber() / 65535.0f;
        // The remainder makes the corner after the last one the first again: with 4 cells, column
        // 4 reads column 0. This is what makes the noise tile without a seam.
        auto cornerAt = [&](int column, int row) { return corners[row % cells * cells + column % cells]; };

        for (int y = 0; y < GrainSize; ++y)
            for (int x = 0; x < GrainSize; ++x) {
                // The cast comes first so that the division keeps its fraction. With 4 cells, x =
                // 100 gives 1.5625: column 1, and 0.5625 of the way to column 2.
                float gridX = static_cast<float>(x) * cells / GrainSize, gridY = static_cast<float>(y) * cells / GrainSize;
                int column = static_cast<int>(gridX), row = static_cast<int>(gridY);
                float partX = smooth(gridX - column), partY = smooth(gridY - row);
                float top = std::lerp(cornerAt(column, row), cornerAt(column + 1, row), partX);
                float bottom = std::lerp(cornerAt(column, row + 1), cornerAt(column + 1, row + 1), partX);
                // Finer grids count less: the layers add at most 1/4, 1/8 and 1/16, so a height
                // stays below 0.44.
                heights[y * GrainSize + x] += std::lerp(top, bottom, partY) / cells;
            }
    }
    return heights;
}

// Adds threads that run across and down by turns, as in a woven fabric.
void AddThreads(std::vector<float>& heights) {
    // One wave takes 16 pixels, the side of a square in the loop below. GrainSize holds an even
    // number of squares, so the pattern also tiles.
    constexpr float Wave = 2 * std::numbers::pi_v<float> * 16 / GrainSize;
    for (int y = 0; y < GrainSize; ++y)
        for (int x = 0; x < GrainSize; ++x) {
            bool isOddSquare = (x / 16 + y / 16) % 2;
            // Along x the sine makes threads that run down, along y threads that run across. At
            // 0.02 they only ripple the much larger noise.
            heights[y * GrainSize + x] += 0.02f * (isOddSquare ? std::sin(x * Wave) : std::sin(y * Wave));
        }
}
}  // namespace

// Compiles one of the shaders. They share their source text; the defines say which parts of it are needed.
void Shader::Make(Kind kind) {
    // The entries follow the order of Kind, so a new kind needs its entry at the same place.
    constexpr const char* defines[Count] = {
        "", "#define MASK\n", "#define EFFECTS\n", "#define EFFECTS\n#define DISSOLVE\n", "#define EFFECTS\n#define CUTOUT\n", ""};
    // Both stages get the same defines, because the inputs of the second must match the outputs of
    // the first.
    GLuint shaders[] = {CompileShader(GL_VERTEX_SHADER, defines[kind], vertexText),
                        CompileShader(GL_FRAGMENT_SHADER, defines[kind], kind == Blur ? blurText : fragmentText)};

    program = glCreateProgram();
    for (GLuint shader : shaders) {
        glAttachShader(program, shader);
        // This only marks the shader for deletion. It lives on while it is attached, and goes away
        // with the program.
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    ThrowIfFailed(GL_LINK_STATUS, program, glGetProgramiv, glGetProgramInfoLog, "the shaders don't fit together: ");

    // A location is -1 if this program doesn't use the uniform, and OpenGL ignores values set at
    // -1.
    view = glGetUniformLocation(program, "view");
    texelSize = glGetUniformLocation(program, "texelSize");
    spread = glGetUniformLocation(program, "spread");
    tint = glGetUniformLocation(program, "tint");

    // glUniform1i() acts on the program in use, so this must come first. `pages` isn't set,
    // because samplers start at unit 0, which is PageUnit.
    glUseProgram(program);
    glUniform1i(glGetUniformLocation(program, "effects"), EffectUnit);
    glUniform1i(glGetUniformLocation(program, "grain"), GrainUnit);
    glUniform1i(glGetUniformLocation(program, "shapes"), CutoutUnit);
}

// Returns a picture of woven fabric. Its brightness says when each pixel disappears in the dissolve effect.
std::vector<uint8_t> MakeGrain() {
    auto heights = MakeNoise();
    AddThreads(heights);

    // Make all brightnesses equally frequent, so that a picture dissolves at a constant speed.
    std::vector<int> pixelsByHeight(heights.size());
    for (size_t i = 0; i < pixelsByHeight.size(); ++i)
        pixelsByHeight[i] = static_cast<int>(i);
    // Sorts the indices of the pixels instead of the heights, so that each rank can be written
    // back to its place. Only the order of the heights matters from here on.
    std::sort(pixelsByHeight.begin(), pixelsByHeight.end(), [&](int a, int b) { return heights[a] < heights[b]; });

    std::vector<uint8_t> pixels(pixelsByHeight.size());
    // The rank decides the brightness: with 65536 pixels, ranks 0 to 255 become 0 and the last 256
    // become 255, so each value occurs exactly 256 times.
    for (size_t i = 0; i < pixelsByHeight.size(); ++i)
        pixels[pixelsByHeight[i]] = static_cast<uint8_t>(i * 256 / pixelsByHeight.size());
    return pixels;
}

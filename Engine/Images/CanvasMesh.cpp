#include "Engine/Images/CanvasMesh.h"

#include "Engine/Graphics/DrawList.h"
#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"

#include <algorithm>
#include <stdexcept>

COMPONENT(CanvasMesh, Graphic, spriteName, mesh)

namespace {
// Returns the position of a value in a range as 0 to 1, or 0 if the range is empty.
float RelativePosition(float value, float from, float size) { return size > 0 ? (value - from) / size : 0; }

// Moves a vertex from its place in `from` to the same relative place in `to`.
Vector2 Stretch(Vector3 vertex, const Rect& from, const Rect& to) {
    Vector2 size = from.Size();
    Vector2 position{RelativePosition(vertex.x, from.min.x, size.x), RelativePosition(vertex.y, from.min.y, size.y)};
    return to.min + position * to.Size();
}

// Converts texture coordinates of the whole picture to pixels of the texture. The transparent edges of the picture were cut off. Returns
// the nearest pixel that is left for them, which is transparent, too.
Vector2 FindTexel(const Sprite& sprite, Vector2 uv) {
    auto& drawn = sprite.drawn;
    Vector2 pixel = uv * sprite.size;
    pixel = {std::clamp(pixel.x, drawn.min.x, drawn.max.x), std::clamp(pixel.y, drawn.min.y, drawn.max.y)};
    return {sprite.texels.min.x + pixel.x - drawn.min.x, sprite.texels.max.y - (pixel.y - drawn.min.y)};
}
}  // namespace

Rect Mesh::Bounds() const {
    if (vertices.empty())
        return {};

    Rect bounds{vertices[0].Flat(), vertices[0].Flat()};
    for (auto& vertex : vertices) {
        bounds.min = {std::min(bounds.min.x, vertex.x), std::min(bounds.min.y, vertex.y)};
        bounds.max = {std::max(bounds.max.x, vertex.x), std::max(bounds.max.y, vertex.y)};
    }
    return bounds;
}

void CanvasMesh::OnCreated() { SetMesh(std::move(mesh)); }

void CanvasMesh::SetMesh(Mesh newMesh) {
    for (auto index : newMesh.triangles)
        if (index >= newMesh.vertices.size())
            throw std::runtime_error("a triangle of a mesh names a corner that the mesh doesn't have");

    mesh = std::move(newMesh);
    _bounds = mesh.Bounds();
}

Vector3 CanvasMesh::TransformVertex(Vector3 vertex) const { return Object().ToWorld(Stretch(vertex, _bounds, Object().Rect())); }

Vector3 CanvasMesh::InverseTransformVertex(Vector3 point) const { return Stretch(Object().ToLocal(point), Object().Rect(), _bounds); }

// Draws the triangles, stretched so that the whole mesh fills the object's rectangle.
void CanvasMesh::OnDraw(DrawList& list, float alpha) {
    auto* sprite = SpriteAtlas::Find(spriteName);
    bool isSpriteMissing = !sprite && !spriteName.empty();
    if (mesh.vertices.empty() || colour.a * alpha <= 0 || isSpriteMissing)
        return;

    auto place = Place();
    Rect area = Object().Rect();
    uint32_t packedColour = PackColour(colour, alpha);
    bool hasUvs = mesh.uvs.size() >= mesh.vertices.size();
    std::vector<DrawVertex> vertices;
    vertices.reserve(mesh.vertices.size());
    for (size_t i = 0; i < mesh.vertices.size(); ++i) {
        Vector2 uv = hasUvs ? mesh.uvs[i] : Vector2();
        Vector2 texel = sprite ? FindTexel(*sprite, uv) : Vector2();
        vertices.push_back({place(Stretch(mesh.vertices[i], _bounds, area)), texel, packedColour});
    }

    auto texture = sprite ? sprite->texture : TextureId::None;
    size_t indexCount = mesh.triangles.size() / 3 * 3;  // without an incomplete triangle at the end
    list.AddTriangles(texture, vertices.data(), vertices.size(), mesh.triangles.data(), indexCount);
}

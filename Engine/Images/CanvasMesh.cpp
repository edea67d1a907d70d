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
float Part(float value, float from, float size) { return size > 0 ? (value - from) / size : 0; }

Vector2 Stretch(Vector3 vertex, const Rect& bounds, const Rect& area) {
    Vector2 size = bounds.Size();
    return area.min + Vector2{Part(vertex.x, bounds.min.x, size.x), Part(vertex.y, bounds.min.y, size.y)} * area.Size();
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

void CanvasMesh::OnDraw(DrawList& list, float alpha) {
    auto* sprite = SpriteAtlas::Find(spriteName);
    if (mesh.vertices.empty() || colour.a * alpha <= 0 || (!sprite && !spriteName.empty()))
        return;
    auto place = Place();
    Rect area = Object().Rect();
    uint32_t packed = PackColour(colour, alpha);
    std::vector<DrawVertex> vertices;
    vertices.reserve(mesh.vertices.size());
    for (size_t i = 0; i < mesh.vertices.size(); ++i) {
        Vector2 uv = mesh.uvs.size() >= mesh.vertices.size() ? mesh.uvs[i] : Vector2();
        Vector2 texel;
        if (sprite) {
            // The transparent edges of the picture were cut off. Use the
            // nearest pixel that is left, which is transparent, too.
            Vector2 at = uv * sprite->size;
            at = {std::clamp(at.x, sprite->drawn.min.x, sprite->drawn.max.x), std::clamp(at.y, sprite->drawn.min.y, sprite->drawn.max.y)};
            texel = {sprite->texels.min.x + at.x - sprite->drawn.min.x, sprite->texels.max.y - (at.y - sprite->drawn.min.y)};
        }
        vertices.push_back({place(Stretch(mesh.vertices[i], _bounds, area)), texel, packed});
    }
    list.AddTriangles(sprite ? sprite->texture : TextureId::None, vertices.data(), vertices.size(), mesh.triangles.data(),
                      mesh.triangles.size() / 3 * 3);
}

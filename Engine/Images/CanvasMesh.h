#pragma once

#include "Engine/Scene/Graphic.h"

#include <string>
#include <vector>

// Triangles with texture coordinates: 0, 0 is the lower left corner of the picture, 1, 1 the upper right one.
struct Mesh {
    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;  // ignored if there are fewer than vertices
    std::vector<uint16_t> triangles;
    RECORD(Mesh, vertices, uvs, triangles)

    Rect Bounds() const;
};

// Draws a mesh, stretched to its object's rectangle. Ignores the z of the vertices.
class CanvasMesh : public Graphic {
public:
    std::string spriteName;  // empty: plain colour

    void SetMesh(Mesh newMesh);

    Vector3 TransformVertex(Vector3 vertex) const;        // from the mesh to the world
    Vector3 InverseTransformVertex(Vector3 point) const;  // from the world to the mesh, with z = 0

    void OnDraw(DrawList& list, float alpha) override;

private:
    void OnCreated() override;

    Mesh mesh;
    Rect _bounds;
};

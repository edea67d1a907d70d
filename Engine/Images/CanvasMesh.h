#pragma once

#include "Engine/Scene/Graphic.h"

#include <string>
#include <vector>

// Triangles with a place on a picture each corner: 0, 0 is its lower left corner, 1, 1 the upper right one.
struct Mesh {
    std::vector<Vector3> vertices;
    std::vector<Vector2> uvs;  // fewer than vertices: none counts
    std::vector<uint16_t> triangles;
    RECORD(Mesh, vertices, uvs, triangles)

    Rect Bounds() const;
};

// Draws a mesh stretched to its object's rectangle, in the order of all other pictures. Depth is dropped.
class CanvasMesh : public Graphic {
public:
    std::string spriteName;  // empty: plain colour

    void SetMesh(Mesh newMesh);

    Vector3 TransformVertex(Vector3 vertex) const;        // from the mesh to the world
    Vector3 InverseTransformVertex(Vector3 point) const;  // and back, with depth 0

    void OnDraw(DrawList& list, float alpha) override;

private:
    void OnCreated() override;

    Mesh mesh;
    Rect _bounds;
};

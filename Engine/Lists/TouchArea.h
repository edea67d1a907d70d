#pragma once

class SceneObject;

// What shall be dragged needs something to touch, also between the rows and beside the pictures.
struct TouchArea {
    static void Cover(SceneObject& content);
};

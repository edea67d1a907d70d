#pragma once

class SceneObject;

// What shall be dragged needs something to touch, also between the rows and beside the pictures.
void MakeTouchable(SceneObject& content);

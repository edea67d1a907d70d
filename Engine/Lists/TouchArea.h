#pragma once

class SceneObject;

// Adds an invisible picture to the content if it has none, so that it can be dragged by its empty areas, too.
void MakeTouchable(SceneObject& content);

#pragma once

class SceneObject;

// Adds an invisible picture to the content if it has none, so that the player can also drag the content at its empty areas.
void MakeTouchable(SceneObject& content);

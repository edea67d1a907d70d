#pragma once

#include "Engine/Scene/World.h"
#include "Utility/Log.h"
#include "Utility/TypeName.h"

// Base class of components that exist once and live until the program ends. Instance() finds the component or creates it. If a scene
// contains a second component of the same class, the object of the second component is destroyed immediately. Main thread only.
template <class T>
class ActorSingletonPersistent : public Component {
public:
    static T& Instance() {
        if (!_instance)
            AssignInstance();
        return *_instance;
    }
    static bool Exists() { return static_cast<bool>(_instance); }

protected:
    void OnCreated() override { AssignInstance(); }

private:
    // Finds the component in the scene, or creates it. Destroys all others of its class, and moves it to the part of the scene tree that
    // stays when another scene is loaded.
    static void AssignInstance() {
        constexpr bool WithInactive = true;
        auto found = World::Get().PersistentRoot().Parent()->template FindAllInSubtree<T>(WithInactive);
        if (!_instance && !found.empty())
            _instance = found.front();

        for (auto& other : found)
            if (other && other != _instance) {
                LogWarning(
                    Compose("[Singleton] Instance '", TypeName<T>(), "' already exists in the scene, removing ", other->Object().Name()));
                other->Object().Destroy();
            }

        if (!_instance) {
            auto object = SceneObject::Create(Compose(TypeName<T>(), " (Singleton)"), World::Get().PersistentRoot());
            auto newInstance = object->template Add<T>();
            _instance = newInstance;
        }

        // Root() returns the part of the scene tree that the object is in: SceneRoot() or PersistentRoot().
        auto root = _instance->Object().Root();
        if (root.Find() != &World::Get().PersistentRoot())
            _instance->Object().SetParent(World::Get().PersistentRoot());
    }

    static inline Ref<T> _instance;
};

#pragma once

#include "Engine/Scene/World.h"
#include "Utility/Log.h"
#include "Utility/TypeName.h"

// A service that exists once, found or made at its first use; main thread only. Lives for the whole run. A scene that brings a copy of its
// own loses it as soon as it is created.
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
    static void AssignInstance() {
        auto found = World::Get().PersistentRoot().Parent()->template FindAllBelow<T>(true);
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
            auto made = object->template Add<T>();
            _instance = made;
        }
        auto root = _instance->Object().Root();
        if (root.Find() != &World::Get().PersistentRoot())
            _instance->Object().SetParent(World::Get().PersistentRoot());
    }

    static inline Ref<T> _instance;
};

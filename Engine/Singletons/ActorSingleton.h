#pragma once

#include "Engine/Scene/World.h"
#include "Utility/Log.h"
#include "Utility/TypeName.h"

// Base class of components that exist once in a scene. Instance() finds the component in
// the scene or creates it. It is destroyed with the scene. Main thread only.
template <class T>
class ActorSingleton : public Component {
public:
    static T& Instance() {
        if (!_instance) {
            auto found = World::Get().PersistentRoot().Parent()->template FindAllInSubtree<T>();
            if (found.size() > 1)
                LogError(Compose("There is more than one ", TypeName<T>(), " in the scene."));
            _instance = found.empty() ? SceneObject::Create("")->template Add<T>() : found.front();
        }
        return *_instance;
    }

private:
    static inline Ref<T> _instance;
};

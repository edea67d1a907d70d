#pragma once

#include "Engine/Scene/World.h"
#include "Utility/Log.h"
#include "Utility/TypeName.h"

// A service of the scene that exists once, found there or made at its first use; main thread only. It lives with its scene.
template <class T>
class ActorSingleton : public Component {
public:
    static T& Instance() {
        if (!_instance) {
            auto found = World::Get().PersistentRoot().Parent()->template FindAllBelow<T>();
            if (found.size() > 1)
                LogError(Compose("There is more than one ", TypeName<T>(), " in the scene."));
            _instance = found.empty() ? SceneObject::Create("")->template Add<T>() : found.front();
        }
        return *_instance;
    }

private:
    static inline Ref<T> _instance;
};

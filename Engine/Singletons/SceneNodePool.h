#pragma once

#include "Engine/Scene/SceneObject.h"

#include <stdexcept>
#include <string>
#include <vector>

// Reuses scene objects that appear and disappear often. Get() activates an object or creates one, Release() deactivates it and keeps it.
// Clear() doesn't destroy objects that are in use.
class SceneNodePool {
public:
    static constexpr size_t MaxIdle = 10000;

    SceneNodePool(std::string templatePath, Ref<SceneObject> holder) : _template(std::move(templatePath)), _holder(holder) {}

    Ref<SceneObject> Get() {
        Ref<SceneObject> object;
        while (!object && !_idle.empty()) {
            object = _idle.back();  // empty if it was destroyed elsewhere
            _idle.pop_back();
        }
        if (!object)
            object = SceneObject::FromTemplate(_template, _holder);
        object->SetActive(true);
        return object;
    }

    void Release(Ref<SceneObject> object) {
        if (!object)
            return;
        for (auto& idle : _idle)
            if (idle == object)
                throw std::logic_error("an object was given back to its pool twice");

        object->SetActive(false);
        if (_idle.size() >= MaxIdle)
            object->Destroy();
        else
            _idle.push_back(object);
    }

    // Creates objects in advance, so that the first calls of Get() don't take long.
    void InitDefault(int count) {
        std::vector<Ref<SceneObject>> objects;
        for (int i = 0; i < count; ++i)
            objects.push_back(Get());
        for (auto& object : objects)
            Release(object);
    }

    void Clear() {
        for (auto& object : _idle)
            if (object)
                object->Destroy();
        _idle.clear();
    }

private:
    std::string _template;
    Ref<SceneObject> _holder;
    std::vector<Ref<SceneObject>> _idle;
};

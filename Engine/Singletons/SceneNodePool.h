#pragma once

#include "Engine/Scene/SceneObject.h"

#include <stdexcept>
#include <string>
#include <vector>

// Scene objects that appear and disappear often: switched on when taken, off when given back. Those on loan outlive the
// pool's clearing.
class SceneNodePool {
public:
    static constexpr size_t MaxIdle = 10000;

    SceneNodePool(std::string templatePath, Ref<SceneObject> holder) : _template(std::move(templatePath)), _holder(holder) {}

    Ref<SceneObject> Get() {
        Ref<SceneObject> object;
        while (!object && !_idle.empty()) {
            object = _idle.back();  // empty when it was destroyed elsewhere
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

    // So that the first ones are there before anybody waits for them.
    void InitDefault(int count) {
        std::vector<Ref<SceneObject>> taken;
        for (int i = 0; i < count; ++i)
            taken.push_back(Get());
        for (auto& object : taken)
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

#pragma once

#include "Engine/Scene/Component.h"

#include <typeinfo>

template <class T>
Ref<T> SceneObject::Add() {
    auto* component = new T();
    AddComponent(component);
    return Ref<T>(component, static_cast<Trackable*>(component)->GetLife());
}

template <class T>
Ref<T> SceneObject::Find() const {
    for (auto* component : _components)
        if (auto* found = dynamic_cast<T*>(component))
            return Ref<T>(found, static_cast<Trackable*>(component)->GetLife());
    return {};
}

template <class T>
Ref<T> SceneObject::Get() const {
    auto found = Find<T>();
    if (!found)
        ThrowMissing(typeid(T).name());
    return found;
}

template <class T>
Ref<T> SceneObject::GetOrAdd() {
    auto found = Find<T>();
    return found ? found : Add<T>();
}

template <class T>
Ref<T> SceneObject::FindInAncestors() const {
    for (auto* object = this; object; object = object->_parent)
        if (auto found = object->Find<T>())
            return found;
    return {};
}

template <class T>
std::vector<Ref<T>> SceneObject::FindAllInSubtree(bool withInactive) const {
    std::vector<Ref<T>> found;
    auto visit = [&](auto& self, const SceneObject& object) -> void {
        if (!withInactive && !object._isActive)
            return;
        for (auto* component : object._components)
            if (auto* fits = dynamic_cast<T*>(component))
                found.push_back(Ref<T>(fits, static_cast<Trackable*>(component)->GetLife()));
        for (auto* child : object._children)
            self(self, *child);
    };
    visit(visit, *this);
    return found;
}

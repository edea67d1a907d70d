#pragma once

#include "Utility/Json.h"
#include "Utility/Living.h"
#include "Utility/Record.h"

class SceneObject;

// A description of an object with its components and all below it: a file under assets/Resources, found by path.
// Loading names whatever is wrong with it: a component, field, object or operation that does not exist.
class Template {
public:
    // Read and expanded once. Throws when there is none, or when what it builds on is missing.
    static const Template& Load(std::string_view path);
    static bool Exists(std::string_view path);
    static void ForgetAll();  // so that changed files are read again

    // Nothing of it is left behind when something fails.
    Ref<SceneObject> Build(SceneObject& parent) const;

    // It only serves other templates and can't stand alone.
    bool IsPartial() const;

private:
    std::string _path;
    Json _description;
};

// The path of a template in a component's field; refused when there is no such template.
struct TemplateRef {
    std::string path;
    operator std::string_view() const { return path; }
    explicit operator bool() const { return !path.empty(); }
};

template <>
struct ValueTypeOf<TemplateRef> {
    static const ValueType::CustomOperations operations;
    static constexpr ValueType value = {.shape = ValueType::Shape::Custom, .custom = &operations};
};

#pragma once

#include "Utility/Json.h"
#include "Utility/Trackable.h"
#include "Utility/Record.h"

class SceneObject;

// Describes a scene object with its components and everything below it. Each template is a JSON file below assets/Resources and is found
// by its path. If a template names something that doesn't exist, such as a component or a field, the exception says what is missing.
class Template {
public:
    // Reads a template, together with the templates that it uses, and caches it. Throws if one of them is missing or invalid.
    static const Template& Load(std::string_view path);
    static bool Exists(std::string_view path);
    static void ClearCache();  // so that changed files are read again

    // Creates the objects below `parent`. If anything fails, destroys them again and throws.
    Ref<SceneObject> Build(SceneObject& parent) const;

    // Returns whether the template can only be used by other templates and not be built alone.
    bool IsPartial() const;

private:
    std::string _path;
    Json _description;
};

// The path of a template as a field of a component. Reading it throws if there is no such template.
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

#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "Utility/Log.h"

#include <cmath>

// Finds a difference that a player would see between two objects: in pictures, texts, colours or positions.
class SameLook {
public:
    // Returns the first difference as text; empty if the objects look the same.
    static std::string Difference(SceneObject& seen, SceneObject& fresh) {
        if (IsFar(seen.LocalPosition(), fresh.LocalPosition(), 0.5f))
            return Differs(seen, "place", Text(seen.LocalPosition()), Text(fresh.LocalPosition()));
        if (IsFar(Scale(seen), Scale(fresh), 0.01f))
            return Differs(seen, "scale", Text(Scale(seen)), Text(Scale(fresh)));
        if (IsFar(seen.Size(), fresh.Size(), 0.5f))
            return Differs(seen, "size", Text(seen.Size()), Text(fresh.Size()));
        if (TiltBetween(seen.LocalRotation(), fresh.LocalRotation()) > 0.5f)
            return Differs(seen, "turn", seen.LocalRotation().Degrees().z, fresh.LocalRotation().Degrees().z);
        return DifferenceWithin(seen, fresh);
    }

    // Returns the first visible difference as text, or an empty text. Ignores where the two objects lie and how large they are.
    static std::string DifferenceWithin(SceneObject& seen, SceneObject& fresh) {
        if (std::abs(Alpha(seen) - Alpha(fresh)) > 0.02f)
            return Differs(seen, "alpha", Alpha(seen), Alpha(fresh));
        if (Alpha(fresh) > 0.02f && Content(seen) != Content(fresh))
            return Differs(seen, "picture", Content(seen), Content(fresh));

        auto children = Drawn(seen), expectedChildren = Drawn(fresh);
        for (size_t i = 0; i < std::max(children.size(), expectedChildren.size()); ++i) {
            if (i >= children.size())
                return Compose(seen.Name(), ": doesn't show ", expectedChildren[i]->Name());
            bool isExpected = i < expectedChildren.size() && children[i]->Name() == expectedChildren[i]->Name();
            if (!isExpected)
                return Compose(seen.Name(), ": shows ", children[i]->Name());
            auto difference = Difference(*children[i], *expectedChildren[i]);
            if (!difference.empty())
                return seen.Name() + "/" + difference;
        }
        return {};
    }

    static float TiltBetween(Quaternion a, Quaternion b) { return std::abs(std::remainder(a.Degrees().z - b.Degrees().z, 360.0f)); }

private:
    static std::string Differs(SceneObject& seen, const char* what, auto value, auto expected) {
        return Compose(seen.Name(), ": ", what, " is ", value, ", should be ", expected);
    }
    static bool IsFar(Vector3 a, Vector3 b, float limit) { return (a - b).Length() > limit; }
    static Vector3 Scale(SceneObject& object) { return object.LocalScale() * object.FittingScale(); }
    static std::string Text(Vector3 vector) { return Compose(vector.x, ' ', vector.y, ' ', vector.z); }

    static float Alpha(SceneObject& object) {
        float alpha = 1;
        if (auto graphic = object.Find<Graphic>())
            alpha *= graphic->Alpha();
        if (auto group = object.Find<CanvasGroup>())
            alpha *= group->alpha;
        return alpha;
    }
    static std::string Content(SceneObject& object) {
        std::string text;
        if (auto image = object.Find<AtlasImage>())
            text += image->spriteName;
        if (auto label = object.Find<Label>())
            text += label->ShownText();
        return text;
    }
    static bool IsDrawn(SceneObject& object) {
        return object.IsActiveSelf() && ((!Content(object).empty() && Alpha(object) > 0.02f) || !Drawn(object).empty());
    }
    static std::vector<Ref<SceneObject>> Drawn(SceneObject& object) {
        auto children = object.Children();
        std::erase_if(children, [](auto& child) { return !IsDrawn(*child); });
        return children;
    }
};

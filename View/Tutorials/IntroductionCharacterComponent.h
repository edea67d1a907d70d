#pragma once

#include "Engine/Images/RawImage.h"
#include "Engine/Text/Label.h"

class TansyController;

// Tansy, the guide, comes in from one side, says something in a speech bubble, and leaves on the same side. Without imgCharacter there
// is only the bubble, above a character that is already there.
class IntroductionCharacterComponent : public Component {
public:
    Ref<RawImage> bgImage;  // dims the level while Tansy waits for a tap; may be empty
    Ref<TansyController> imgCharacter;  // may be empty
    Ref<SceneObject> textHolder;
    Ref<Label> txtCloud, tapToContinue;
    float side = -1;  // -1: comes from the left, 1: from the right

    static Ref<IntroductionCharacterComponent> Make(std::string_view path, Ref<SceneObject> holder);
    Routine Speak(std::string term);
    Routine WaitForTap();
    void Hide();
};

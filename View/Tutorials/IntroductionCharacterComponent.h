#pragma once

#include "Engine/Images/RawImage.h"
#include "Engine/Text/Label.h"

class TansyController;

// Tansy comes in from a side, says something in a cloud, and leaves on the same side. Without her it is a cloud over somebody
// who is there already.
class IntroductionCharacterComponent : public Component {
public:
    Ref<RawImage> bgImage;  // dims the level while she waits for a tap; may be missing
    Ref<TansyController> imgCharacter;  // may be missing
    Ref<SceneObject> textHolder;
    Ref<Label> txtCloud, tapToContinue;
    float side = -1;  // 1: from the right

    static Ref<IntroductionCharacterComponent> Make(std::string_view path, Ref<SceneObject> holder);
    Routine Speak(std::string term);
    Routine WaitForTap();
    void Hide();
};

/*
 * Pairs a clickable emblem, which raises its own sprite name, with the popup that listens to it.
 */
#pragma once

#include "Engine/Templates/Template.h"
#include "View/Popup/Popup.h"

class ChooseEmblemRenderer : public Component {
public:
    Ref<AtlasImage> emblemSprite;
    Event<const std::string&> OnSelected{"emblem selected"};

private:
    void OnClick() { OnSelected.Raise(emblemSprite->spriteName); }
};

// Lets the player choose an emblem for a team.
class ChooseEmblemPopup : public Popup {
public:
    Ref<SceneObject> listHolder;
    TemplateRef chooseEmblemRenderer;

    static Ref<ChooseEmblemPopup> Show(Callback<const std::string&> callback);

private:
    void OnStart() override;
    void OnSelectedEmblem(const std::string& emblem);

    // Set by Show() and moved out when an emblem is chosen, so it serves a single choice.
    Callback<const std::string&> _callback;
};

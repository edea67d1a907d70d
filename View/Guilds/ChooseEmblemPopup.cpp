/*
 * Creates one entry per emblem from a template. A click on an entry passes its sprite name to the
 * callback given to Show() and closes the popup.
 */
#include "View/Guilds/ChooseEmblemPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/VisualSettings.h"

COMPONENT(ChooseEmblemRenderer, Component, emblemSprite, OnClick)
COMPONENT(ChooseEmblemPopup, Popup, listHolder, chooseEmblemRenderer)

Ref<ChooseEmblemPopup> ChooseEmblemPopup::Show(Callback<const std::string&> callback) {
    auto popup = FromTemplate<ChooseEmblemPopup>("UI/Popup/Guilds/ChooseEmblemPopup");
    popup->_callback = std::move(callback);
    return popup;
}

void ChooseEmblemPopup::OnStart() {
    // Emblem ids start at 1 and include the total: with a count of 3, the entries are 1, 2 and 3.
    for (int32_t id = 1; id <= VisualSettings::Instance().totalEmblemsCount; ++id) {
        auto emblem = SceneObject::FromTemplate(chooseEmblemRenderer, listHolder)->Get<ChooseEmblemRenderer>();
        emblem->emblemSprite->SetSprite(VisualSettings::GetEmblemSpriteName(id));
        emblem->OnSelected.Subscribe(*this, &ChooseEmblemPopup::OnSelectedEmblem);
    }
}

void ChooseEmblemPopup::OnSelectedEmblem(const std::string& emblem) {
    auto callback = std::move(_callback);  // Close() may destroy this popup
    Close();
    callback(emblem);
}

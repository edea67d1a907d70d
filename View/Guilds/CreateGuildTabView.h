/*
 * Keeps the player's input for a new team in its widgets until the click that creates it.
 */
#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/InputField.h"
#include "View/Common/ButtonAl.h"
#include "View/Guilds/GuildAdmission.h"

// The form for creating a team.
class CreateGuildTabView : public Component {
public:
    Ref<InputField> nameInput, descriptionInput;
    Ref<AtlasImage> emblemImage;
    Ref<GuildAdmission> admission;
    Ref<Label> priceLabel;
    Ref<ButtonAl> btnCreate;

private:
    void OnStarted() override;
    void OnUpdate() override;
    void OnChooseEmblemClick();
    // The sprite name is also the stored choice: OnBtnCreateClicked() reads it as the logo.
    void OnSelectedEmblem(const std::string& emblem) { emblemImage->SetSprite(emblem); }
    void OnBtnCreateClicked();
};

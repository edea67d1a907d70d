#pragma once

#include "Engine/Layout/LayoutElement.h"
#include "Engine/Templates/Template.h"
#include "GameMechanics/Data/RewardType.h"
#include "Records/Wallet/FreeLife.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"

class ApplicationHeader;

// A row for a life that another player has sent.
class FreeLifeRenderer : public Component {
public:
    Ref<Label> usernameLabel;
    Ref<SceneObject> heartIcon;
    Ref<LayoutElement> size;
    Event<Ref<FreeLifeRenderer>> OnAddClicked{"gift life"};
    FreeLife freeLife;

    void Initialize(const FreeLife& life);

private:
    void OnClick() { OnAddClicked.Raise(*this); }
};

// Shows the lives that the player's team has sent. The player takes them one by one.
class FreeLivesPopup : public Popup {
public:
    Ref<Label> totalLivesCount;
    Ref<SceneObject> listHolder, explanation, joinGuildHolder, requestHolder;
    TemplateRef freeLifeRenderer, flyingLife;

    static Ref<FreeLivesPopup> Show(Ref<ApplicationHeader> header, bool showStartPopup, const std::vector<RewardType>& selectedPowerUps);

private:
    void Initialize();
    void UpdateCount();
    void OnAddClicked(Ref<FreeLifeRenderer> row);
    Routine FlyToHeader(Vector3 from);
    Routine RemoveRow(Ref<FreeLifeRenderer> row);
    void GoToGuild();
    void GoBack();
    void OnClose() override;

    Ref<ApplicationHeader> _header;
    Ref<Canvas> _livesCanvas;  // draws the counter of lives above the popup
    std::vector<RewardType> _selectedPowerUps;
    bool _showStartPopup = false;
    int _flyingLives = 0;
};

#pragma once

#include "Engine/Text/FancyTitle.h"
#include "Engine/Text/Label.h"
#include "View/Common/ButtonAl.h"
#include "View/Offers/TimedOfferButton.h"
#include "View/Popup/Popup.h"

// Shows on StartLevelPopup how many wins the player has and needs for the Golden Zeppelin, a helper in levels. While the zeppelin is
// active, it hovers there.
class SuperCopterBtnController : public Component {
public:
    Ref<AtlasImage> progressFill;
    Ref<SceneObject> imgZeppelin, imgLock;
    Ref<Label> lblProgress;

private:
    void OnCreated() override;
    Routine Hover();
    void OnClick();
};

// A flower that stands for one of the wins needed for the Golden Zeppelin.
class SuperCopterProgressFill : public Component {
public:
    Ref<AtlasImage> fill;
    void SetFilled(bool isFilled) { fill->SetSprite(isFilled ? "super_copter_point" : "super_copter_point_empty"); }
};

// Shows how many wins it takes until the Golden Zeppelin, a helper in levels, comes.
class SuperCopterInfoPopup : public Popup {
public:
    Ref<SceneObject> copter, copterTargetPosition, imgLock;
    Ref<AtlasImage> blurBg;
    Ref<Label> lblDescription;
    Ref<ButtonAl> btnPlay;
    std::vector<Ref<SuperCopterProgressFill>> wins;

    static Ref<SuperCopterInfoPopup> Show();

private:
    void OnStart() override;
    Routine FlyIn();
    void OnPlayClicked();
    void OnBtnInfoClicked();
};

// The arrival of the Golden Zeppelin, which lands on the Play button.
class SuperCopterUnlockPopup : public Popup {
public:
    Ref<SceneObject> superCopterImg, copterHolder, description, txtClaim;
    Ref<FancyTitle> title;

    static Ref<SuperCopterUnlockPopup> Show();

private:
    void OnStart() override { StartRoutine(PlayArrivalAnimation()); }
    Routine PlayArrivalAnimation();
    void OnClick() { _tapped = _canBeClosed; }

    bool _canBeClosed = false, _tapped = false;
};

class SuperCopterIcon : public TimedOfferButton {
private:
    std::optional<std::string> FindTimeLabel() const override;
    void OnClick() { SuperCopterInfoPopup::Show(); }
};

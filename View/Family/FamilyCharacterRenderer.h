#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Text/Label.h"
#include "Utility/Event.h"
#include "View/Common/ButtonAl.h"
#include "View/Rewards/RewardRenderer.h"

enum class FamilyCharacterId : int32_t;

// Somebody of the family: still a stranger, at the door, with a wish, with a treat, or at rest.
class FamilyCharacterRenderer : public Component {
public:
    Ref<Label> characterName, lockDescription, questTitle, stateLabel, timerLabel, btnBuyPriceLabel;
    Ref<AtlasImage> characterImage, progressFill;
    Ref<SceneObject> lockedHolder, mainLock, unlockHolder, rewardHolder, speedUpHolder, timerHolder, lockReroll;
    Ref<ButtonAl> btnUnlock, btnClaim, btnBuy;
    Ref<Slider> timerProgressBar;
    bool hasButtons = true;  // otherwise it only shows

    Event<FamilyCharacterRenderer&> OnStartClaim{"treat tapped"};

    FamilyCharacterId CharacterId() const { return _characterId; }
    void SetData(FamilyCharacterId characterId);

    // What is shown stays until then.
    void StartAnimating() { _isAnimating = true; }
    void StopAnimating();
    Ref<RewardRenderer> TakeTreat() { return std::exchange(_treat, {}); }  // out of the card, to fly away

private:
    void OnCreated() override;
    void UpdateStateLabel();
    void ShowLocked();
    void ShowTreat();
    void ShowWish();
    void ShowRest();
    Routine SayHello();
    Routine SpeedUp(int64_t restEnd);

    void OnBtnUnlockClicked();
    void OnBtnClaimClicked();
    void OnBtnBuyClicked();
    void OnAvatarClicked();

    FamilyCharacterId _characterId{};
    Ref<RewardRenderer> _treat;
    int64_t _wishEnd = 0;  // tells one wish from another
    bool _isAnimating = false;
};

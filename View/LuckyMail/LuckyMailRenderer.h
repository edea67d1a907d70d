#pragma once

#include "Engine/Clips/ClipPlayer.h"
#include "Engine/Effects/ShineEffect.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Lists/Slider.h"
#include "Engine/Text/Label.h"
#include "View/Rewards/RewardRenderer.h"

// Shows a letter of the Lucky Mail event, either closed or open with its gift.
class LuckyMailRenderer : public Component {
public:
    Ref<AtlasImage> mailBack, mailFront, flap, openPartMail, seal;
    Ref<SceneObject> ticket, rewardHolder;
    std::vector<Ref<ShineEffect>> shinyEffects;
    Ref<ClipPlayer> mailAnimator;
    Event<> clicked{"letter tapped"};

    void Initialize(bool isBonus);
    void PlayShinyEffects();
    Routine OpenMail(Reward reward);
    Routine CloseMail();
    Ref<RewardRenderer> DetachReward() { return std::exchange(_reward, {}); }  // takes the gift out of the letter, so that it can fly away

private:
    void OnClick() { clicked.Raise(); }
    Routine Play(std::string clip);

    Ref<RewardRenderer> _reward;
};

// The letter box of the Lucky Mail event, in its popup and on its icon.
class LuckyMailBoxView : public Component {
public:
    Ref<ClipPlayer> myAnimator;
    bool opensByItself = false;  // if true, the box keeps opening and closing

    Routine Open(bool playAudio);
    Routine Close(bool playAudio);

private:
    void OnEnabled() override;
};

// Shows the number of the current round or of a later one. Drawn as a stamp.
class LuckyMailNextLevelRenderer : public Component {
public:
    Ref<AtlasImage> backgroundImage;
    Ref<Label> levelLabel;

    void UpdateView(int level, bool isBonus);
};

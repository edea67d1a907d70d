#pragma once

#include "Engine/Lists/ScrollRect.h"
#include "Engine/Templates/Template.h"
#include "View/Common/ButtonAl.h"
#include "View/LuckyMail/LuckyMailRenderer.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"

#include <map>

// The popup in which the player plays a run of the Lucky Mail event. In each round, four letters fly out of the letter box. The player
// opens one of them, and its gift flies to the rack, the row of gifts found so far. A letter with a sock ends the run, unless the player
// pays to continue.
class LuckyMailPopup : public Popup, public IHandleCollectionRewards {
public:
    Ref<SceneObject> levelHolder, rewardsHeader, cellsHolder, mailHolder, nextLevelHolder, priceHolder, lblFree, failHolder, giveUpText,
        walletHeader, rewardHolder;
    TemplateRef mailTemplate, nextLevelRenderer, emptyRewardHolder;
    Ref<LuckyMailBoxView> mailBoxView;
    Ref<LuckyMailNextLevelRenderer> currentLevel;
    Ref<ButtonAl> btnClaimRewards;
    std::vector<Ref<SceneObject>> cells;
    Ref<ScrollRect> rewardsScrollRect;
    Ref<Label> chooseMail, priceLabel, walletLabel;
    bool OpeningAnimationDone = false;

    // Begins a run. Returns an empty Ref if the player can't begin one now.
    static Ref<LuckyMailPopup> Show();
    bool CanChoose() const { return _canChoose; }  // true while the letters wait for a tap
    Routine ShowExample();                         // for the tutorial: replaces the letters with red ones, which always contain a gift
    Routine ShowOwnMails();                        // shows the letters of the current round again

private:
    void OnStart() override;
    void OnClose() override;
    Routine PlayOpeningAnimation();
    void PopulateLevel();
    void AddNextLevels();

    Routine ShowMails(bool isBonus);
    Routine RemoveAllMails();
    void OnMailClicked(Ref<LuckyMailRenderer> mail);
    Routine ShowReward(Ref<LuckyMailRenderer> mail);
    Routine FlyToRack(Ref<RewardRenderer> reward);
    void ScrollRackTo(const SceneObject& place, float width);
    Routine RevealOtherLetters();
    Routine ShowContents(Ref<LuckyMailRenderer> mail, Reward reward);
    Routine NextLevel();
    void FlyAway(Ref<LuckyMailRenderer> mail);

    void ShowFailPrompt();
    void OnContinuePlayingClicked();
    void OnGiveUpClicked();
    void OnClaimedRewardsClicked();
    void Claim();

    std::vector<Ref<LuckyMailRenderer>> _mails;
    std::vector<Ref<LuckyMailNextLevelRenderer>> _nextLevels;
    std::map<RewardType, Ref<RewardRenderer>> _rack;  // the gifts found so far, in one cell for each kind
    Ref<LuckyMailRenderer> _currentMail;              // the opened letter, if it contains a sock
    bool _canChoose = false;
};

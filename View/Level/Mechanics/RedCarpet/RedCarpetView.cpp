#include "View/Level/Mechanics/RedCarpet/RedCarpetView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/RedCarpet/RedCarpetAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

COMPONENT(RedCarpetView, TableViewRenderer, mainHolder, mainContentList, conditionalList)
COMPONENT(RedCarpetConditionRenderer, Component, image, currentConditionOutline)

static constexpr float TileDuration = 0.2f;

static const char* GetTileSprite(const CardFilter& condition) {
    if (condition.IsColorFilter())
        return condition.TargetColor == CardColor::Black ? "carpet_black" : "carpet_red";
    switch (condition.TargetSuit) {
    case CardSuit::Diamonds: return "carpet_diamond";
    case CardSuit::Clubs: return "carpet_club";
    case CardSuit::Hearts: return "carpet_heart";
    case CardSuit::Spades: return "carpet_spade";
    }
    return "";
}

void RedCarpetConditionRenderer::Initialize(const CardFilter& condition) { image->SetSprite(GetTileSprite(condition)); }

void RedCarpetView::Initialize() {
    auto& settings = Data->SettingsInfo;
    Object().SetSize({settings.WidthOf(settings.Conditions.size()), RedCarpetSettings::Height});
    Object().SetLocalScale(settings.scale);
    mainContentList->padding.left = static_cast<float>(settings.leftPadding);
    mainContentList->padding.right = static_cast<float>(settings.rightPadding);
    conditionalList->spacing = settings.conditionSpacing;
    for (auto& condition : settings.Conditions)
        conditionalList->Add()->Get<RedCarpetConditionRenderer>()->Initialize(condition.CardFilter);
}

// The carpet has a tile for each colour or suit that the player must still play. A tile that isn't needed any more disappears, and the rest
// of the carpet fades out after its last tile.
void RedCarpetView::UpdateView() {
    auto& conditions = Data->SettingsInfo.Conditions;
    for (size_t i = 0; i < conditions.size(); ++i) {
        conditionalList->Show(i, conditions[i].Active, TileDuration);
        bool isCurrent = &conditions[i] == Data->Current();
        auto tile = conditionalList->Sign(i)->Get<RedCarpetConditionRenderer>();
        tile->currentConditionOutline->SetActive(isCurrent);
    }

    bool isShown = Data->InTable();
    if (isShown == _isShown)
        return;
    bool isFirstCall = !_isShown.has_value();
    _isShown = isShown;

    Tween::KillAll(*mainHolder);
    if (!isFirstCall && !isShown)
        TweenExtensions::DoGroupFade(mainHolder, 0, 0.1f).Delay(TileDuration);
    else
        mainHolder->alpha = isShown ? 1 : 0;
}

// The carpet unrolls tile by tile when the cards have been dealt. Each tile shows a condition: a colour or suit that must be played.
void RedCarpetView::PrepareForOpening() {
    TableViewRenderer::PrepareForOpening();
    mainHolder->alpha = 0;

    auto showCarpet = [this] { mainHolder->alpha = Data->InTable() ? 1 : 0; };
    auto unrolling = Tween::Sequence().On(*this);
    unrolling.AppendInterval(3);
    unrolling.AppendCallback({*this, showCarpet});
    for (size_t i = Data->SettingsInfo.Conditions.size(); i-- > 0;) {
        conditionalList->Show(i, /*isOpen=*/false, 0);
        auto showTile = [this, i] { conditionalList->Show(i, Data->SettingsInfo.Conditions[i].Active, 0.1f); };
        unrolling.AppendCallback({*this, showTile});
        unrolling.AppendInterval(0.1f);
    }
}

// The player has played a card of the colour or suit that the carpet needed. Its tile disappears, and the cards below this tile turn face
// up.
static Routine ShowCarpet(RedCarpetAction& move, LevelViewController& level) {
    if (!move.AppliedCondition)  // another move has removed this tile before
        co_return;
    AudioManager::Instance().PlaySfx("Level/red_carpet_effect");
    co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(RedCarpetAction, ShowCarpet)

// The tile covers its cards again. UpdateView() shows the tile itself.
static Routine ShowCarpetReturn(RedCarpetUndoAction& move, LevelViewController& level) {
    level.levelTableViewController->TurnCardsFaceDown(move.AppliedCondition.BlockedBy);
    co_return;
}
MOVE_VIEW(RedCarpetUndoAction, ShowCarpetReturn)

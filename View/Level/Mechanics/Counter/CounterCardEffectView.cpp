#include "View/Level/Mechanics/Counter/CounterCardEffectView.h"

#include "Engine/Images/RectMask.h"
#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "Utility/Log.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/DoubleCard/DoubleCardViewRenderer.h"

COMPONENT(CounterCardEffectView, BaseCardEffectView, arrow, counterValue)

namespace {
constexpr std::string_view PrintWindowName = "PrintWindow";

// The print is what is printed on a card: its rank and its suit. Copies all images of it as they look now.
Ref<SceneObject> CopyPrint(const SceneObject& print) {
    auto copy = SceneObject::Create("OldPrint", print.Parent());
    copy->SetSize(print.Size());
    copy->SetLocalScale(print.LocalScale());

    for (auto& image : print.FindAllInSubtree<AtlasImage>()) {
        auto part = SceneObject::Create("Part", copy);
        part->SetPivot(image->Object().Pivot());
        part->SetSize(image->Object().Size());
        part->SetLocalScale(image->Object().LocalScale());
        part->SetLocalPosition(image->Object().LocalPosition());

        auto imageCopy = part->Add<AtlasImage>();
        imageCopy->SetSprite(image->spriteName);
        imageCopy->takesTouches = false;
    }
    return copy;
}
}  // namespace

// The effect changes the rank of its card after each move, upwards or downwards. The arrow shows the direction, and a number on it by how
// many ranks, if it isn't one.
void CounterCardEffectView::OnAttached() {
    auto& settings = CardEffect->MySettings;
    bool isUp = settings.Increment;
    arrow->SetSprite(isUp ? "grow_up" : "grow_down");
    counterValue->Object().SetActive(settings.CounterValue > 1);
    counterValue->SetSprite(Compose(isUp ? "inc_counter_" : "dec_counter_", settings.CounterValue));

    // The number is at the foot of the arrow.
    float footY = (arrow->Object().Size().y - counterValue->Object().Size().y) / 2;
    counterValue->Object().SetLocalPosition({0, isUp ? -footY : footY});

    DoubleCardViewRenderer::HideSmallMainRank(*CardViewRenderer);  // a card with two ranks has a small one where the arrow is
    auto* card = CardEffect->MyCard->AsRanked();
    _shownRank = card ? card->RankInfo : CardRankInfo::None();

    // The print is the rank and the suit on the card. It rolls out of the card when the rank changes, so it needs a window that clips it.
    _print = CardViewRenderer->Object().FindDescendant("Print");
    bool isInWindow = _print && _print->Parent()->Name() == PrintWindowName;  // true if the card had such an effect before
    if (_print && !isInWindow)
        PutPrintIntoWindow();
}

// When the rank changes, the old print (rank and suit) rolls out of the card, and the new one rolls in. Puts the print into a window that
// clips it at the edges of the card meanwhile.
void CounterCardEffectView::PutPrintIntoWindow() {
    auto face = _print->Parent();
    auto window = SceneObject::Create(PrintWindowName, face);
    window->SetSize(face->Size());
    window->SetSiblingIndex(_print->SiblingIndex());
    window->Add<RectMask>();
    _print->SetParent(window);
}

// Shows a new rank. The new rank rolls in if the player can see it, and is just drawn if the card lies face down.
void CounterCardEffectView::UpdateView() {
    Object().SetActive(CardEffect->IsActive());
    auto* card = CardEffect->MyCard->AsRanked();
    if (!card || card->RankInfo == _shownRank)
        return;

    bool hasNewRank = _shownRank && card->RankInfo.Rank != _shownRank.Rank;
    bool isVisible = CardEffect->IsActive() && _print && _print->IsActive();  // rank and suit are inactive while the card lies face down
    _shownRank = card->RankInfo;
    if (hasNewRank && isVisible)
        Roll();
    else
        CardViewRenderer->TriggerDataRefresh();
}

// Lets the new rank roll in: upwards if the rank rises, otherwise downwards. Ends a roll that is still running.
void CounterCardEffectView::Roll() {
    EndRoll();
    _oldPrint = CopyPrint(*_print);
    CardViewRenderer->TriggerDataRefresh();

    Tween::KillAll(arrow->Object());
    arrow->Object().SetLocalScale(1);
    Tween::ShakeScale(arrow->Object(), {0, 0.1f, 0}, 0.3f, {.swings = 10, .randomness = 90});

    float cardHeight = CardViewRenderer->Object().Size().y;
    float distance = CardEffect->MySettings.Increment ? cardHeight : -cardHeight;
    _print->SetLocalPosition({0, -distance});
    Tween::LocalMoveY(_oldPrint, distance, 0.4f).Ease(Ease::OutSine);
    Tween::LocalMoveY(_print, 0, 0.4f).Ease(Ease::OutSine).OnComplete({*this, &CounterCardEffectView::EndRoll});
}

void CounterCardEffectView::EndRoll() {
    if (_oldPrint)
        _oldPrint->Destroy();
    if (_print) {
        Tween::KillAll(*_print);
        _print->SetLocalPosition({});
    }
}

void CounterCardEffectView::OnDestroyed() { EndRoll(); }

#include "View/Level/Mechanics/MegaDealer/MegaDealerViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/TableViewFactory.h"

COMPONENT(MegaDealerViewRenderer, TableViewRenderer, cardHolder, bottomCardPosition, topCardPosition, spawnPosition, myPanelRect, btnPush,
          progressHolder)

void MegaDealerViewRenderer::Initialize() {
    TableViewFactory::CreatePreview(ViewController, CardSettingsInfo::CreateDefaultSettings(Data->SettingsInfo.SpawnCardType), cardHolder);
}

void MegaDealerViewRenderer::PrepareForOpening() {
    TableViewRenderer::PrepareForOpening();
    myPanelRect->SetLocalScale(0);
    progressHolder->Show(0, 0);
}

void MegaDealerViewRenderer::FlyIn(float delay) {
    Tween::Scale(myPanelRect, 1, 0.6f).Delay(delay).OnComplete({*this, &MegaDealerViewRenderer::Refill});
}

// Fills the marks one after the other. There is one for each move until the box deals.
void MegaDealerViewRenderer::Refill() {
    float interval = Data->CounterCap < 5 ? 0.2f : 0.1f;
    progressHolder->Show(Data->Counter, 0.3f, interval);
}

// Includes the raised card, and the places where the box will put new cards.
std::optional<Rect> MegaDealerViewRenderer::VisibleRect() const {
    Vector2 centre = Data->GetPosition().Flat();
    Vector2 halfBox = myPanelRect->Size() * 0.5f;
    Vector2 halfCard = CardUtil::RegularCardSize * 0.5f;
    Rect rect{centre - halfBox, centre + halfBox + Vector2{0, halfCard.y}};

    for (auto& area : Data->SettingsInfo.spawnRects) {
        Vector2 areaCentre{area.x, area.y};
        Vector2 halfArea = Vector2{area.width, area.height} * 0.5f + halfCard;
        rect = Around(rect, {areaCentre - halfArea, areaCentre + halfArea});
    }
    return rect;
}

// Shows how many moves are left until the box deals new cards: as marks, and by the height of the card that rises out of the box.
void MegaDealerViewRenderer::UpdateView() {
    State now{Data->Counter, Data->CounterCap, Data->InTable()};
    if (now == _shownState)
        return;
    auto previous = _shownState;
    _shownState = now;
    bool isFirstCall = !previous;
    float duration = isFirstCall ? 0 : 0.4f;

    if (isFirstCall || previous->cap != now.cap)
        progressHolder->SetTotal(now.cap);
    bool hasJustDealt = !isFirstCall && previous->cap < now.cap;  // after each deal, the box waits one move longer
    if (hasJustDealt)
        Refill();
    else
        progressHolder->Show(now.counter, duration);

    float height = static_cast<float>(now.cap - now.counter) / static_cast<float>(now.cap);
    MoveCard(height, duration);

    if (!isFirstCall && previous->isShown == now.isShown)
        return;
    Tween::KillAll(*myPanelRect);
    if (!isFirstCall && !now.isShown)
        Tween::Scale(myPanelRect, 0, 0.3f);
    else
        myPanelRect->SetLocalScale(now.isShown ? 1 : 0);
}

void MegaDealerViewRenderer::MoveCard(float height, float duration) {
    auto bottom = bottomCardPosition->LocalPosition();
    auto top = topCardPosition->LocalPosition();
    auto position = bottom + (top - bottom) * height;
    Tween::KillAll(*cardHolder);
    if (duration > 0)
        Tween::LocalMove(cardHolder, position, duration);
    else
        cardHolder->SetLocalPosition(position);
}

// The box is about to deal: its card rises to the top, all marks go out, and the button on the box moves up and down.
void MegaDealerViewRenderer::UpdateForSpawn() {
    _shownState->counter = 0;
    MoveCard(/*height=*/1, 0.4f);
    progressHolder->Show(0, 0.3f);
    if (Tween::ExistsFor(*btnPush))
        return;  // the button is still moving down from the last time

    constexpr float RaisedBy = 15;
    float restingY = btnPush->LocalPosition().y;
    auto pump = Tween::Sequence().On(*btnPush);
    pump.AppendInterval(0.2f);
    pump.Append(Tween::LocalMoveY(btnPush, restingY + RaisedBy, 0.2f));
    pump.AppendInterval(0.5f);
    pump.Append(Tween::LocalMoveY(btnPush, restingY, 1));
}

Tween MegaDealerViewRenderer::Squash() { return TweenExtensions::DOFullScale(myPanelRect, {1.05f, 0.95f, 1}, 0.1f, 0.1f); }

void MegaDealerViewRenderer::StartFromBeginning() {
    MoveCard(/*height=*/0, 0);
    _shownState->counter = -1;  // never a real count, so the next UpdateView() always shows the current one
}

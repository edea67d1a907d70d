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

// Fills the marks one after the other.
void MegaDealerViewRenderer::Refill() { progressHolder->Show(Data->Counter, 0.3f, Data->CounterCap < 5 ? 0.2f : 0.1f); }

// Includes the raised card, and the places where the box will put new cards.
std::optional<Rect> MegaDealerViewRenderer::SeenRect() const {
    Vector2 half = myPanelRect->Size() * 0.5f, centre = Data->GetPosition().Flat(), card = CardUtil::RegularCardSize * 0.5f;
    Rect seen{centre - half, centre + half + Vector2{0, card.y}};
    for (auto& area : Data->SettingsInfo.spawnRects) {
        Vector2 middle{area.x, area.y}, room = Vector2{area.width, area.height} * 0.5f + card;
        seen = Around(seen, {middle - room, middle + room});
    }
    return seen;
}

void MegaDealerViewRenderer::UpdateView() {
    Look now{Data->Counter, Data->CounterCap, Data->InTable()};
    auto before = std::exchange(_look, now);
    if (now == before)
        return;
    float duration = before ? 0.4f : 0;
    if (!before || before->cap != now.cap)
        progressHolder->SetTotal(now.cap);
    if (before && before->cap < now.cap)
        Refill();
    else
        progressHolder->Show(now.counter, duration);
    MoveCard(static_cast<float>(now.cap - now.counter) / static_cast<float>(now.cap), duration);
    if (before && before->isShown == now.isShown)
        return;
    Tween::KillAll(*myPanelRect);
    if (before && !now.isShown)
        Tween::Scale(myPanelRect, 0, 0.3f);
    else
        myPanelRect->SetLocalScale(now.isShown ? 1 : 0);
}

void MegaDealerViewRenderer::MoveCard(float share, float duration) {
    Tween::KillAll(*cardHolder);
    auto bottom = bottomCardPosition->LocalPosition(), place = bottom + (topCardPosition->LocalPosition() - bottom) * share;
    if (duration > 0)
        Tween::LocalMove(cardHolder, place, duration);
    else
        cardHolder->SetLocalPosition(place);
}

void MegaDealerViewRenderer::UpdateForSpawn() {
    constexpr float Raised = 15;
    _look->counter = 0;
    MoveCard(1, 0.4f);
    progressHolder->Show(0, 0.3f);
    float rest = btnPush->LocalPosition().y;
    if (Tween::IsAnyOn(*btnPush))
        return;  // the button is still moving down from the last time
    auto pump = Tween::Sequence().On(*btnPush);
    pump.AppendInterval(0.2f);
    pump.Append(Tween::LocalMoveY(btnPush, rest + Raised, 0.2f));
    pump.AppendInterval(0.5f);
    pump.Append(Tween::LocalMoveY(btnPush, rest, 1));
}

Tween MegaDealerViewRenderer::Squash() { return TweenExtensions::DOFullScale(myPanelRect, {1.05f, 0.95f, 1}, 0.1f, 0.1f); }

void MegaDealerViewRenderer::StartFromBeginning() {
    MoveCard(0, 0);
    _look->counter = -1;  // never a real count, so the next UpdateView() always shows the current one
}

#include "View/Collection/PuzzlePieceRewardViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/SpeedUp.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/Collection/CollectionModel.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "Settings/CollectionVisualSettings.h"

COMPONENT(PuzzlePieceRewardViewRenderer, Component, vfxHolder, vfxReveal, puzzlePieceView, frontHolder, backHolder, backFrame, backOutline,
          imgNew)

// Shows a piece that was in a pack. The colour of its back and the effect when it turns over tell how rare it is.
void PuzzlePieceRewardViewRenderer::SetPiece(const CollectionPiece& piece) {
    puzzlePieceView->UpdateView(piece.Id, piece.SetId);
    CollectionPuzzlePieceView::ShowShape(piece.Id, *backFrame, *backOutline);
    bool isNewPiece = piece.Found && piece.IsNew && piece.Duplicates == 0;
    imgNew->SetActive(isNewPiece);

    auto* album = CollectionModel::Instance().State();
    auto* set = album ? album->GetSetById(piece.SetId) : nullptr;
    if (!set)
        return;

    auto& settings = CollectionVisualSettings::Instance();
    backFrame->colour = settings.GetPuzzleBoxColor(set->Rarity);
    _revealVfx = settings.GetRarityVfx(set->Rarity);
}

Routine PuzzlePieceRewardViewRenderer::StartFlyingAnimation(float mainScale) {
    WithSpeedUp(Tween::Scale(Object(), mainScale, 0.5f));
    co_await WithSpeedUp(Tween::LocalMove(Object(), {}, 0.3f));
    co_await WaitForSecondsWithSpeed(0.4);
    co_await Reveal();
}

// Turns the piece over. The back turns until only its edge could be seen, then the front turns on from there.
Routine PuzzlePieceRewardViewRenderer::Reveal() {
    constexpr Vector3 OnEdge{0, 90, 0};
    // Show the front even if the animation is interrupted.
    Finally showFront([this] {
        if (!frontHolder || !backHolder)
            return;
        backHolder->SetActive(false);
        frontHolder->SetActive(true);
        frontHolder->SetLocalRotation({});
    });

    co_await WithSpeedUp(Tween::LocalRotate(backHolder, OnEdge, 0.3f));
    backHolder->SetActive(false);
    frontHolder->SetActive(true);
    frontHolder->SetLocalDegrees(OnEdge);

    AudioManager::Instance().PlaySfx("Collection/piece_reveal");
    float scale = frontHolder->LocalScale().x;
    TweenExtensions::DoFullScale(frontHolder, Vector3::All(1.15f * scale), Vector3::All(scale), 0.2f, 0.1f);
    co_await WithSpeedUp(Tween::LocalRotate(frontHolder, {}, 0.3f));
    VibrationManager::Vibrate();

    if (!_revealVfx.empty())
        SceneObject::FromTemplate(_revealVfx, vfxHolder);
    vfxReveal->Object().SetActive(true);
    vfxReveal->Object().SetLocalScale(0.5f);
    Tween::Scale(vfxReveal->Object(), 1, 0.3f).Ease(Ease::OutSine);
    TweenExtensions::DOSafeFade(vfxReveal, 0, 0.4f).Delay(0.3f);
}

#pragma once

#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/FancyTitle.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/CollectingEffectController.h"
#include "View/Rewards/RewardRenderer.h"

class PuzzlePieceRewardViewRenderer;

// Opens album packs: the pieces fly out and turn over one by one. When the player closes the popup, duplicate pieces become shards, which
// players know as scraps.
class CollectionPuzzlePieceRewardsPopup : public Popup {
public:
    // packs: rewards that Reward::Assign() has already given to the player. targetRewardRenderers: the cells that already show these packs,
    // in the same order; the popup takes them over. Use an empty Ref for a pack that isn't on the screen yet.
    static Ref<CollectionPuzzlePieceRewardsPopup> Show(const Rewards& packs,
                                                       const std::vector<Ref<RewardRenderer>>& targetRewardRenderers = {});

    Ref<CustomGridLayoutGroup> gridLayout, rewardCnt;
    TemplateRef pieceTemplate;
    Ref<FancyTitle> lblTitle;
    Ref<SceneObject> tapToContinue;
    Ref<SceneObject> shardsCollector, shardsCollectorStartPos;
    Ref<CollectingEffectController> shardsEffectController;

private:
    struct Pack {
        std::vector<CollectionPiece> pieces;
        Ref<RewardRenderer> cell;
    };
    struct Duplicate {
        Ref<PuzzlePieceRewardViewRenderer> piece;
        int32_t shards;
    };

    void OnStart() override;
    void AddPack(const Reward& reward, Ref<RewardRenderer> cell);
    float FitGridToPieces();
    Routine OpenPacks();
    Routine AnimateOpening();
    float LineUpPacks();
    void AddEmptyGridCells();
    Routine OpenPack(Pack pack, float pieceScale);
    void OnBackgroundClicked();
    Routine CollectShardsAndClose();
    Routine CollectShards();

    std::vector<Pack> _packs;
    std::vector<Ref<PuzzlePieceRewardViewRenderer>> _pieceViews;  // the pieces that have left their packs
    std::vector<Duplicate> _duplicates;
    RunningRoutine _lastFlight;
    Vector2 _shardCollectorEndPos;
    bool _canClose = false;
};

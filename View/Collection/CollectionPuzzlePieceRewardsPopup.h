#pragma once

#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/FancyTitle.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/CollectingEffectController.h"
#include "View/Rewards/RewardRenderer.h"

class PuzzlePieceRewardViewRenderer;

// Album pieces fly out of their packs and turn over one by one. At the end the double ones become scraps.
class CollectionPuzzlePieceRewardsPopup : public Popup {
public:
    // The packs as they came back from being assigned. Cells that show them already, in the same order, come along; an empty one
    // stands for a pack that nobody has seen yet.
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
    struct Double {
        Ref<PuzzlePieceRewardViewRenderer> piece;
        int32_t shards;
    };

    void OnStart() override;
    void AddPack(const Reward& reward, Ref<RewardRenderer> cell);
    float ArrangePieces();  // how large they become
    Routine Open();
    Routine ShowPieces();
    Routine EmptyPack(Pack pack, float scale);
    void OnBackgroundClicked();
    Routine Leave();
    Routine CollectShards();

    std::vector<Pack> _packs;
    std::vector<Ref<PuzzlePieceRewardViewRenderer>> _pieceViews;  // those that have come out
    std::vector<Double> _doubles;
    RunningRoutine _lastFlight;
    Vector2 _shardCollectorEndPos;
    bool _canClose = false;
};

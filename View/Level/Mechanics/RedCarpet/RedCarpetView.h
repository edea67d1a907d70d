#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Layout/RowLayout.h"
#include "Engine/Scene/CanvasGroup.h"
#include "GameMechanics/Mechanics/RedCarpet/RedCarpet.h"
#include "View/Level/ConditionRow.h"
#include "View/Level/TableViewRenderer.h"

// A carpet with a row of tiles, one for each card that it wants. An outline marks the one that it wants now. The carpet rolls up towards
// its right end.
class RedCarpetView final : public ElementViewRenderer<RedCarpet> {
public:
    Ref<CanvasGroup> mainHolder;
    Ref<RowLayout> mainContentList;  // as long as its content
    Ref<ConditionRow> conditionalList;

    void Initialize() override;
    void UpdateView() override;
    void PrepareForOpening() override;

private:
    std::optional<bool> _isShown;  // what it shows, or is changing to
};

// A tile of the carpet. It shows which card the carpet wants.
class RedCarpetConditionRenderer final : public Component {
public:
    Ref<AtlasImage> image;
    Ref<SceneObject> currentConditionOutline;

    void Initialize(const CardFilter& condition);
};

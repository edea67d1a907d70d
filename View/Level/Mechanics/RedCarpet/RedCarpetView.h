#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Layout/RowLayout.h"
#include "Engine/Scene/CanvasGroup.h"
#include "GameMechanics/Mechanics/RedCarpet/RedCarpet.h"
#include "View/Level/ConditionRow.h"
#include "View/Level/TableViewRenderer.h"

// View of a carpet with a row of tiles, one for each colour or suit that must still be played. An outline marks the one that is needed now.
// The carpet rolls up towards its right end.
class RedCarpetView final : public ElementViewRenderer<RedCarpet> {
public:
    Ref<CanvasGroup> mainHolder;
    Ref<RowLayout> mainContentList;  // is as wide as its content
    Ref<ConditionRow> conditionalList;

    void Initialize() override;
    void UpdateView() override;
    void PrepareForOpening() override;

private:
    std::optional<bool> _isShown;  // the state that the view shows, or that a running animation leads to
};

// A tile of the carpet. It shows which colour or suit must be played.
class RedCarpetConditionRenderer final : public Component {
public:
    Ref<AtlasImage> image;
    Ref<SceneObject> currentConditionOutline;

    void Initialize(const CardFilter& condition);
};

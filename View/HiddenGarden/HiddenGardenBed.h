#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/Template.h"
#include "Features/HiddenGarden/HiddenGardenTable.h"
#include "Utility/Event.h"

class RegularCardViewRenderer;

// A tile of grass, which the player opens in order to see what lies below.
class HiddenGardenCellRenderer : public Component {
public:
    Ref<AtlasImage> tileImg;
    Ref<SceneObject> imageHolder;
    Ref<AtlasImage> flower;  // shown when the whole garden is completed
    CellId MyCell;

    bool IsOpen() const;

private:
    void OnClick();
};

// A flower bed with its hidden cards and the tiles above them. Still shows the completed bed when the model has already gone on to the next
// bed.
class HiddenGardenBed : public Component {
public:
    static constexpr float CellSize = 110;

    Ref<SceneObject> cellHolder, cardTableHolder;
    std::vector<Ref<SceneObject>> grounds;  // resized to cover all cells
    TemplateRef cellRendererMould;
    Event<HiddenGardenCellRenderer&> OnOpen{"tile lifted"};

    void Initialize(const HiddenGardenTable& table);
    Ref<HiddenGardenCellRenderer> GetRenderer(CellId id) const;
    Ref<RegularCardViewRenderer> RemoveCard(int32_t goalId);  // removes the card from the bed
    void Open(CellId id);
    void OpenAll();
    void ShowFlowers(bool animate);

private:
    // A card is inactive until one of the tiles above it is open. Otherwise its edge would be visible between the tiles.
    struct HiddenCard {
        int32_t goalId;
        std::vector<CellId> cells;
        Ref<RegularCardViewRenderer> view;
    };

    Vector3 FindMiddle(const std::vector<CellId>& cells) const;
    void AddCard(const HiddenGardenCard& card);

    std::vector<Ref<HiddenGardenCellRenderer>> _cellRenderers;
    std::vector<HiddenCard> _cards;  // cards that aren't found yet
    Vector2 _size;  // in cells
};

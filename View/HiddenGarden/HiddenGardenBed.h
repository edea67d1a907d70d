#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/Template.h"
#include "Features/HiddenGarden/HiddenGardenTable.h"
#include "Utility/Event.h"

class RegularCardViewRenderer;

// A tile of grass. Open, it shows what lies below.
class HiddenGardenCellRenderer : public Component {
public:
    Ref<AtlasImage> tileImg;
    Ref<SceneObject> imageHolder;
    Ref<AtlasImage> flower;  // once nothing is left to find
    CellId MyCell;

    bool IsOpen() const;

private:
    void OnClick();
};

// A bed with its cards and the grass over them. It stays as it was drawn while the model goes on to the next one.
class HiddenGardenBed : public Component {
public:
    static constexpr float CellSize = 110;

    Ref<SceneObject> cellHolder, cardTableHolder;
    std::vector<Ref<SceneObject>> grounds;  // as large as all cells
    TemplateRef cellRendererMould;
    Event<HiddenGardenCellRenderer&> OnOpen{"tile lifted"};

    void Initialize(const HiddenGardenTable& table);
    Ref<HiddenGardenCellRenderer> GetRenderer(CellId id) const;
    Ref<RegularCardViewRenderer> TakeCard(int32_t goalId);  // from then on it isn't the bed's
    void Open(CellId id);
    void OpenAll();
    void Bloom(bool animate);

private:
    // Out of sight until something is lifted from it: its edge would shine through between the tiles.
    struct HiddenCard {
        int32_t goalId;
        std::vector<CellId> cells;
        Ref<RegularCardViewRenderer> view;
    };

    Vector3 PlaceOf(const std::vector<CellId>& cells) const;  // their middle
    void AddCard(const HiddenGardenCard& card);

    std::vector<Ref<HiddenGardenCellRenderer>> _cellRenderers;
    std::vector<HiddenCard> _cards;  // still to find
    Vector2 _size;                   // in cells
};

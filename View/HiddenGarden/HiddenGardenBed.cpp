#include "View/HiddenGarden/HiddenGardenBed.h"

#include "Engine/Layout/ShrinkToFit.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Utility/Contains.h"
#include "Utility/Log.h"
#include "View/Level/Cards/RegularCardViewRenderer.h"

#include <algorithm>

COMPONENT(HiddenGardenCellRenderer, Component, tileImg, imageHolder, flower, OnClick)
COMPONENT(HiddenGardenBed, Component, cellHolder, cardTableHolder, grounds, cellRendererMould)

// ---- A tile

bool HiddenGardenCellRenderer::IsOpen() const { return !imageHolder->IsActiveSelf(); }
void HiddenGardenCellRenderer::OnClick() {
    if (!IsOpen())
        Object().FindInAncestors<HiddenGardenBed>()->OnOpen.Raise(*this);
}

// ---- The bed

// Returns the middle of these cells, relative to the middle of the bed.
Vector3 HiddenGardenBed::FindMiddle(const std::vector<CellId>& cells) const {
    Vector3 middle;
    for (auto [row, column] : cells)
        middle = middle + Vector3{static_cast<float>(column) + 0.5f - _size.x / 2, _size.y / 2 - static_cast<float>(row) - 0.5f, 0};
    return middle * (CellSize / static_cast<float>(cells.size()));
}

// Creates a bed of earth with hidden cards, and the tiles of grass above them. The player opens the tiles to find the cards.
void HiddenGardenBed::Initialize(const HiddenGardenTable& table) {
    constexpr float Frame = 60, HorizontalMargins = 80, VerticalMargins = 20;  // each is the sum of both sides
    _size = {static_cast<float>(table.NumCol), static_cast<float>(table.NumRows)};
    auto size = _size * CellSize;
    Object().SetSize(size + Vector2{Frame, Frame});
    // If the screen has less room than this, the bed becomes smaller.
    Object().Get<ShrinkToFit>()->room = size + Vector2{Frame + HorizontalMargins, Frame + VerticalMargins};
    for (auto& ground : grounds)
        ground->SetSize(size);

    for (auto& card : table.Cards)
        if (!card.Revealed)
            AddCard(card);

    for (auto& cell : table.Cells) {
        auto renderer = SceneObject::FromTemplate(cellRendererMould, cellHolder)->Get<HiddenGardenCellRenderer>();
        renderer->MyCell = cell.Id();
        renderer->tileImg->SetSprite("hg_tile_" + std::to_string(cell.TileId));
        renderer->Object().SetLocalPosition(FindMiddle({cell.Id()}));
        _cellRenderers.push_back(renderer);

        if (cell.Open)
            Open(cell.Id());
    }
}

// Hides a card in the earth. The more cells it covers, the larger it is.
void HiddenGardenBed::AddCard(const HiddenGardenCard& card) {
    float scale = 0.8f;
    if (card.Secret.numCells == 4)
        scale = 1.05f;
    else if (card.Secret.numCells == 6)
        scale = 1.65f;

    auto view = RegularCardViewRenderer::Make(cardTableHolder);
    view->ShowRank(card.RankInfo);
    view->Object().SetLocalScale(scale);
    view->Object().SetLocalPosition(FindMiddle(card.GetCells()));
    view->Object().SetLocalDegrees({0, 0, static_cast<float>(card.Secret.angle)});
    view->Object().SetActive(false);
    _cards.push_back({card.GoalId, card.GetCells(), view});
}

Ref<HiddenGardenCellRenderer> HiddenGardenBed::GetRenderer(CellId id) const {
    auto renderer = std::find_if(_cellRenderers.begin(), _cellRenderers.end(), [&](auto& candidate) { return candidate->MyCell == id; });
    return renderer == _cellRenderers.end() ? Ref<HiddenGardenCellRenderer>() : *renderer;
}

Ref<RegularCardViewRenderer> HiddenGardenBed::RemoveCard(int32_t goalId) {
    auto card = std::find_if(_cards.begin(), _cards.end(), [&](auto& candidate) { return candidate.goalId == goalId; });
    auto view = card->view;
    _cards.erase(card);
    return view;
}

// Removes a tile of grass, so that the earth and parts of a card become visible.
void HiddenGardenBed::Open(CellId id) {
    if (auto cell = GetRenderer(id))
        cell->imageHolder->SetActive(false);

    for (auto& card : _cards) {
        bool isBelowTile = Contains(card.cells, id);
        if (isBelowTile)
            card.view->Object().SetActive(true);
    }
}

void HiddenGardenBed::OpenAll() {
    for (auto& cell : _cellRenderers)
        Open(cell->MyCell);
}

// The player has completed the last bed: a flower grows on each cell, beginning in the upper left corner.
void HiddenGardenBed::ShowFlowers(bool animate) {
    constexpr int32_t FlowerKinds = 4;
    for (auto& cell : _cellRenderers) {
        auto [row, column] = cell->MyCell;
        auto& flower = cell->flower->Object();
        cell->flower->SetSprite(Compose("hg_flower_", (row * 2 + column) % FlowerKinds + 1));
        flower.SetActive(true);
        if (!animate)
            continue;

        flower.SetLocalScale(0);
        float delay = 0.05f * static_cast<float>(row + column);
        TweenExtensions::DOFullScale(flower, Vector3::All(1.1f), 0.2f, 0.1f, delay);
    }
}

#include "View/LevelEditor/LevelGeneratorController.h"

#include "Engine/Scene/Graphic.h"
#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "GameMechanics/Mechanics/MegaDealer/MegaDealerSettings.h"
#include "GameMechanics/Mechanics/Rope/RopeSettings.h"
#include "Utility/Log.h"
#include "View/Level/TableViewFactory.h"
#include "View/LevelEditor/NewElements.h"
#include "View/LevelEditor/TableViewTemplatePlaceholder.h"
#include "View/Popup/AlertPopup.h"
#include "View/Popup/EditorInputFieldPopup.h"

#include <algorithm>
#include <cmath>
#include <numbers>

COMPONENT(LevelGeneratorController, Component, holder, riggedDeckHolder, panel, levelLabel, stateLabel, messageLabel, frame, handle,
          ProcessElementsAndSave, OnLevelClicked, OnUndoClicked, OnRedoClicked, OnAddClicked, OnCopyClicked, OnRemoveClicked,
          OnRaiseClicked, OnLowerClicked, OnTurnLeftClicked, OnTurnRightClicked, OnTieClicked, OnSeveralClicked, OnFacesClicked,
          OnDoublesClicked, OnScatterClicked, OnCloserClicked, OnFartherClicked, OnAllClicked)

namespace {
constexpr Rect Border{{-540, -665}, {540, 665}};
constexpr float HandleReach = 30, HandleDistance = 45;  // in the table's units
constexpr Colour SelectedColour{1, 0.92f, 0.02f, 1}, OtherColour{1, 1, 1, 0.6f}, AreaColour{0.4f, 0.9f, 1, 1};

// A level that is half done may have things that can't be played yet. Where they lie doesn't matter.
bool CanBePlayed(const TableElementSettings& element, const LevelSettingsInput& level) {
    auto copy = element.Clone();
    copy->position = {};
    return copy->Validate(level).empty();
}

void RemoveUnplayable(LevelSettingsInput& level) {
    auto& elements = level.Board.allTableObjects;
    for (size_t before = elements.size() + 1; elements.size() < before;) {
        before = elements.size();
        TableLayout::Table playable;
        for (auto& element : elements)
            if (CanBePlayed(*element, level))
                playable.push_back(element);
        elements = std::move(playable);
        TableLayout::FindCovers(elements);
    }
}

template <class Visit>
void ForEachArea(TableElementSettings& element, Visit visit) {
    if (element.ElementType == TableElementType::MegaDealer)
        for (auto& area : static_cast<MegaDealerSettings&>(element).spawnRects)
            visit(area);
    if (element.ElementType != TableElementType::Card)
        return;
    if (auto& dealer = static_cast<CardSettingsInfo&>(element).CardDealerOptions)
        for (auto& area : dealer->spawnRects)
            visit(area);
}

float DegreesOf(Vector2 way) { return std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>; }
Vector2 Turned(Vector2 way, float degrees) {
    auto to = RotatedRect::DirectionOf(degrees * std::numbers::pi_v<float> / 180);
    return {way.x * to.x - way.y * to.y, way.y * to.x + way.x * to.y};
}
Vector2 Rounded(Vector2 value) { return {std::round(value.x), std::round(value.y)}; }

Ref<LevelGeneratorController> Running() {
    auto found = World::Get().SceneRoot().FindAllBelow<LevelGeneratorController>();
    return found.empty() ? Ref<LevelGeneratorController>() : found.front();
}
}  // namespace

// ---- levels

void LevelGeneratorController::OnStarted() {
    panel->changing.Subscribe(*this, [this] {
        if (!_showsScattering)
            _draft.BeforeChange();
    });
    panel->changed.Subscribe(*this, [this] { Redraw(); });
    Reload(FirstLevel);
}

void LevelGeneratorController::Reload(int level) {
    if (!Guard("loading a level", [&] { _draft.Load(level); })) {
        AlertPopup::ShowTrouble(Compose("Level ", level, " can't be read. The log says why."));
        return;
    }
    _selected.clear();
    OnAllClicked();
    Say(_draft.content.elements.empty() ? "A new level" : "Reload done");
}

void LevelGeneratorController::ProcessElementsAndSave() {
    bool wasChanged = _draft.IsChanged();
    std::string fault;
    if (!Guard("saving a level", [&] { fault = _draft.Save(); }))
        fault = "Error happened during saving the level. It may be corrupted. Please try again.";
    Redraw();
    Say(!fault.empty() ? "Not saved: " + fault
        : wasChanged   ? "Saved. Measure it now: build/play/Levels --files " + std::to_string(_draft.Number())
                       : "Nothing has changed");
}

void LevelGeneratorController::OnLevelClicked() {
    EditorInputFieldPopup::Show({*this,
                                 [this](const std::string& text) {
                                     int level = std::atoi(text.c_str());
                                     if (level <= 0)
                                         return Say("A level is a number");
                                     if (!_draft.IsChanged())
                                         return Reload(level);
                                     AlertPopup::Show("Not saved yet", Compose("Drop what has changed in level ", _draft.Number(), "?"),
                                                      {*this,
                                                       [this, level](bool isYes) {
                                                           if (isYes)
                                                               Reload(level);
                                                       }},
                                                      "Drop it", "Stay");
                                 }},
                                std::to_string(_draft.Number()));
}

bool LevelGeneratorController::MayLeave(Callback<> leave) {
    auto editor = Running();
    if (!editor || !editor->_draft.IsChanged())
        return true;
    static Callback<> leaving;
    leaving = std::move(leave);
    AlertPopup::Show(
        "Not saved yet", Compose("Drop what has changed in level ", editor->_draft.Number(), "?"),
        [](bool isYes) {
            if (isYes)
                leaving();
        },
        "Drop it", "Stay");
    return false;
}

// ---- the picture

void LevelGeneratorController::Redraw() {
    std::erase_if(_selected, [this](size_t place) { return place >= _draft.content.elements.size(); });
    DrawLevel();
    DrawDeck();
    DrawFrames();
    ShowPanel();
    auto level = _draft.Build();
    levelLabel->SetText(Compose("Level ", _draft.Number()));
    stateLabel->SetText(Compose(_draft.content.elements.size(), " elements, ", level.GetCurrentMaxDepth(), " deep",
                                _draft.IsChanged() ? ", not saved" : ""));
    Say(_draft.content.elements.empty() ? "" : level.FindFault());
}

// Ids in the picture are places in the drawing order, counted from 1. Ranks that are dealt are shown as an ace.
void LevelGeneratorController::DrawLevel() {
    if (_picture)
        _picture->Object().Destroy();
    auto level = _draft.Build().Input;
    RemoveUnplayable(level);
    Guard("the picture of the level", [&] {
        _picture = LevelPicture::Show(std::move(level), holder, [](auto& engine) {
            for (auto* element : engine.TableController.AllTableElements())
                if (auto* card = element->AsCard(); card && card->AsRanked() && !card->SettingsInfo.isRigged)
                    card->AsRanked()->SetRank({1, CardSuit::Spades});
        });
    });
    if (!_picture)
        return;
    _picture->levelTableViewController->FitTo(_seen);
    for (size_t i = 0; _showsFaces && i < _draft.content.elements.size(); ++i)
        if (auto view = ViewOf(i); view && view->AsCardView())
            view->TurnFaceUpInstant();
}

void LevelGeneratorController::DrawDeck() {
    riggedDeckHolder->DestroyChildren();
    if (!_picture)
        return;
    for (auto& card : _draft.content.RankInfos)
        Guard("a card of the deck", [&] {
            auto view = TableViewFactory::CreatePreview(_picture, card, riggedDeckHolder);
            auto* ranked = view->Data->AsRanked();
            if (ranked && !(card.isRigged && card.RiggedCard))
                return;  // nobody knows it
            if (ranked)
                ranked->SetRank(*card.RiggedCard);
            view->TriggerDataRefresh();
            view->TurnFaceUpInstant();
        });
}

void LevelGeneratorController::DrawFrames() {
    if (_frames)
        _frames->Destroy();
    _handles.clear();
    if (!_picture)
        return;
    _frames = _picture->levelTableViewController->AddLayer("Frames");
    AddFrame({Border.Centre(), {}, Border.Size()}, "", OtherColour);
    for (size_t i = 0; i < _draft.content.elements.size(); ++i)
        if (auto view = ViewOf(i); IsSelected(i) || !view || !view->GetData()->InTable())
            AddFrame(PlaceOf(i), view && view->GetData()->InTable() ? "" : NameOf(Element(i).ElementType),
                     IsSelected(i) ? SelectedColour : OtherColour);
    if (_selected.size() != 1)
        return;
    auto& element = Element(_selected.front());
    auto [position, rotation, size] = PlaceOf(_selected.front());
    if (element.ElementType == TableElementType::Rope)
        return;
    AddHandle({Gesture::Turn, position.Flat() + Turned({0, size.y / 2 + HandleDistance}, rotation.z), {}});
    if (element.ElementType != TableElementType::Card && element.Size.x > 0)
        AddHandle({Gesture::Resize, position.Flat() + Turned(Vector2{size.x, -size.y} * 0.5f, rotation.z), {}});
    ForEachArea(element, [this](auto& area) {
        AddFrame({{area.x, area.y}, {}, {area.width, area.height}}, "", AreaColour);
        AddHandle({Gesture::MoveArea, {area.x, area.y}, area});
        AddHandle({Gesture::ResizeArea, {area.x + area.width / 2, area.y - area.height / 2}, area});
    });
}

void LevelGeneratorController::AddFrame(const Place& place, std::string_view name, Colour colour) {
    auto added = SceneObject::FromTemplate(frame, _frames)->Get<TableViewTemplatePlaceholder>();
    added->Show(place, name);
    added->SetColour(colour);
}

void LevelGeneratorController::AddHandle(Handle added) {
    SceneObject::FromTemplate(handle, _frames)->SetLocalPosition(added.position);
    _handles.push_back(added);
}

void LevelGeneratorController::ShowPanel() {
    if (_showsScattering) {
        panel->Show("Scatter", &_randomLevelTemplateData, TypeOf<RandomLevelTemplateData>());
    } else if (_selected.size() == 1) {
        auto& element = Element(_selected.front());
        panel->Show(Compose(NameOf(element.ElementType), " ", element.Id), &element,
                    TableElementSettings::Kinds().Find(&element, TableElementSettings::Record()).type);
    } else if (_selected.empty()) {
        panel->Show("Level", &_draft.content, TypeOf<LevelDraftContent>());
    } else {
        panel->Show(Compose(_selected.size(), " selected"), nullptr, nullptr);
    }
}

void LevelGeneratorController::Zoom(float factor) {
    auto middle = _selected.empty() ? _seen.Centre() : PlaceOf(_selected.front()).position.Flat();
    auto half = _seen.Size() * (factor / 2);
    _seen = {middle - half, middle + half};
    if (_picture)
        _picture->levelTableViewController->FitTo(_seen);
}

// The whole table, and what lies beside or above it.
void LevelGeneratorController::OnAllClicked() {
    constexpr Vector2 Margin{100, 120};
    _seen = Border;
    for (auto& element : _draft.content.elements) {
        auto place = element->position.Flat();
        _seen = TableViewRenderer::Around(_seen, {place - Margin, place + Margin});
    }
    Redraw();
}

Vector2 LevelGeneratorController::ToTable(Vector2 world) const { return _frames ? _frames->ToLocal(world).Flat() : Vector2(); }

Ref<TableViewRenderer> LevelGeneratorController::ViewOf(size_t place) const {
    return _picture ? _picture->levelTableViewController->GetTableViewRendererById(static_cast<int32_t>(place) + 1)
                    : Ref<TableViewRenderer>();
}

LevelGeneratorController::Place LevelGeneratorController::PlaceOf(size_t place) const {
    constexpr Vector2 Unknown{120, 120};
    constexpr float WidthOfRope = 40;
    auto& element = Element(place);
    if (element.ElementType == TableElementType::Rope) {
        std::vector<Vector2> ends;
        for (auto& point : static_cast<RopeSettings&>(element).Points)
            for (auto& card : _draft.content.elements)
                if (card->Id == point.Id)
                    ends.push_back(card->position.Flat());
        if (ends.size() != 2)
            return {element.position, {}, Unknown};
        auto way = ends[1] - ends[0];
        return {(ends[0] + ends[1]) * 0.5f, {0, 0, DegreesOf(way)}, {way.Length(), WidthOfRope}};
    }
    auto size = element.GetSize();
    if (size.x > 0 && size.y > 0)
        return {element.position, element.rotation, size};
    // As much as is drawn of it.
    Rect drawn{element.position.Flat() - Unknown * 0.5f, element.position.Flat() + Unknown * 0.5f};
    if (auto view = ViewOf(place))
        for (auto& graphic : view->Object().FindAllBelow<Graphic>()) {
            auto rect = graphic->Object().WorldRect();
            drawn = TableViewRenderer::Around(
                drawn, {view->Object().Parent()->ToLocal(rect.min).Flat(), view->Object().Parent()->ToLocal(rect.max).Flat()});
        }
    return {element.position, element.rotation, drawn.Size()};
}

// ---- what is selected

bool LevelGeneratorController::IsSelected(size_t place) const {
    return std::find(_selected.begin(), _selected.end(), place) != _selected.end();
}

void LevelGeneratorController::Select(LevelDraft::Places places) {
    std::sort(places.begin(), places.end());
    _selected = std::move(places);
    _showsScattering = false;
    DrawFrames();
    ShowPanel();
}

bool LevelGeneratorController::Contains(size_t place, Vector2 point) const {
    auto [position, rotation, size] = PlaceOf(place);
    auto way = Turned(point - position.Flat(), -rotation.z);
    return std::abs(way.x) <= size.x / 2 && std::abs(way.y) <= size.y / 2;
}

// A second tap reaches what lies below.
void LevelGeneratorController::OnClick(const Touch& touch) {
    if (std::exchange(_gesture, Gesture::None) != Gesture::None || !holder->Contains(touch.position))
        return;
    auto point = ToTable(touch.position);
    LevelDraft::Places hit;
    for (size_t i = _draft.content.elements.size(); i-- > 0;)
        if (Contains(i, point))
            hit.push_back(i);
    if (_isAddingToSelection) {
        auto places = _selected;
        if (!hit.empty() && std::erase(places, hit.front()) == 0)
            places.push_back(hit.front());
        return Select(std::move(places));
    }
    if (hit.empty())
        return Select({});
    auto last = _selected.size() == 1 ? std::find(hit.begin(), hit.end(), _selected.front()) : hit.end();
    Select({last == hit.end() || last + 1 == hit.end() ? hit.front() : *(last + 1)});
}

// ---- dragging

void LevelGeneratorController::OnDragBegin(const Touch& touch) {
    _gesture = Gesture::None;
    _dragged.clear();
    if (!holder->Contains(touch.start))
        return;
    _start = ToTable(touch.start);
    for (auto& one : _handles)
        if ((one.position - _start).Length() < HandleReach) {
            _held = one;
            _gesture = one.gesture;
            return;
        }
    bool isOnSelected = std::any_of(_selected.begin(), _selected.end(), [this](size_t place) { return Contains(place, _start); });
    if (!isOnSelected) {
        size_t hit = _draft.content.elements.size();
        while (hit > 0 && !Contains(hit - 1, _start))
            --hit;
        Select(hit > 0 ? LevelDraft::Places{hit - 1} : LevelDraft::Places());
    }
    _gesture = _selected.empty() ? Gesture::Select : Gesture::Move;
    for (size_t place : _selected)
        if (auto view = ViewOf(place); view && Element(place).ElementType != TableElementType::Rope)
            _dragged.push_back({view->Object(), view->Object().Position()});
    if (_gesture == Gesture::Move)
        _dragged.push_back({_frames, _frames->Position()});
}

void LevelGeneratorController::OnDrag(const Touch& touch) {
    if (_gesture == Gesture::Move)
        for (auto& [object, start] : _dragged)
            if (object)
                object->SetPosition(start + Vector3(touch.position - touch.start));
    if (_gesture == Gesture::Turn)
        if (auto view = ViewOf(_selected.front()))
            view->Object().SetLocalDegrees({0, 0, DegreesOf(ToTable(touch.position) - Element(_selected.front()).position.Flat()) - 90});
}

void LevelGeneratorController::OnDragEnd(const Touch& touch) {
    if (_gesture == Gesture::Move)
        for (auto& [object, start] : _dragged)
            if (object)
                object->SetPosition(start);
    auto end = ToTable(touch.position);
    switch (_gesture) {
    case Gesture::None: break;
    case Gesture::Move: MoveBy(Rounded(end - _start)); break;
    case Gesture::Turn:
        ChangeSelected([&](Place& place) { place.rotation.z = std::round(DegreesOf(end - place.position.Flat()) - 90); });
        break;
    case Gesture::Resize:
        ChangeSelected([&](Place& place) {
            auto half = Turned(end - place.position.Flat(), -place.rotation.z);
            place.size = Rounded({std::max(20.0f, std::abs(half.x) * 2), std::max(20.0f, std::abs(half.y) * 2)});
        });
        break;
    case Gesture::MoveArea:
    case Gesture::ResizeArea: {
        // Dealers with the same area share it.
        auto before = _held.area, after = before;
        auto way = Rounded(end - Vector2{before.x, before.y});
        if (_gesture == Gesture::MoveArea)
            after.x += way.x, after.y += way.y;
        else
            after.width = std::max(2.0f, std::abs(way.x) * 2), after.height = std::max(2.0f, std::abs(way.y) * 2);
        _draft.BeforeChange();
        for (auto& element : _draft.content.elements)
            ForEachArea(*element, [&](auto& area) {
                if (SameRecords(area, before))
                    area = after;
            });
        Redraw();
        break;
    }
    case Gesture::Select: {
        Rect band = TableViewRenderer::Around({_start, _start}, {end, end});
        LevelDraft::Places places;
        for (size_t i = 0; i < _draft.content.elements.size(); ++i)
            if (band.Contains(PlaceOf(i).position.Flat()))
                places.push_back(i);
        Select(std::move(places));
    }
    }
}

// ---- changes

template <class Change>
void LevelGeneratorController::ChangeSelected(Change change) {
    if (_selected.empty())
        return;
    _draft.BeforeChange();
    for (size_t i : _selected) {
        auto& element = Element(i);
        Place place{element.position, element.rotation, element.Size};
        change(place);
        element.MoveTo(place);
    }
    Redraw();
}

void LevelGeneratorController::MoveBy(Vector2 way) {
    ChangeSelected([&](Place& place) { place.position += Vector3(way); });
}

void LevelGeneratorController::TurnBy(float degrees) {
    ChangeSelected([&](Place& place) { place.rotation.z += degrees; });
}

void LevelGeneratorController::OnUndoClicked() {
    if (!KeepSelected([this] { return _draft.Undo(); }))
        Say("Nothing to take back");
}

void LevelGeneratorController::OnRedoClicked() {
    if (!KeepSelected([this] { return _draft.Redo(); }))
        Say("Nothing was taken back");
}

// They may lie elsewhere in the drawing order now.
bool LevelGeneratorController::KeepSelected(FunctionRef<bool()> change) {
    std::vector<int32_t> ids;
    for (size_t place : _selected)
        ids.push_back(Element(place).Id);
    if (!change())
        return false;
    _selected.clear();
    for (size_t i = 0; i < _draft.content.elements.size(); ++i)
        if (std::find(ids.begin(), ids.end(), Element(i).Id) != ids.end())
            _selected.push_back(i);
    Redraw();
    return true;
}

void LevelGeneratorController::OnAddClicked() {
    panel->ShowChoices("Add", NewElements::Names(), {*this, [this](size_t choice) {
                                                         _draft.BeforeChange();
                                                         _selected = _draft.Add(NewElements::Make(choice), NewElements::LiesBelow(choice));
                                                         for (size_t place : _selected) {
                                                             auto& element = Element(place);
                                                             element.MoveTo({Rounded(_seen.Centre()), {}, element.Size});
                                                         }
                                                         Redraw();
                                                     }});
}

void LevelGeneratorController::OnCopyClicked() {
    if (_selected.empty())
        return;
    _draft.BeforeChange();
    _selected = _draft.Copy(_selected);
    for (size_t place : _selected) {
        auto& element = Element(place);
        element.MoveTo({element.position + Vector3{30, -30}, element.rotation, element.Size});
    }
    Redraw();
}

void LevelGeneratorController::OnRemoveClicked() {
    if (_selected.empty())
        return;
    _draft.BeforeChange();
    _draft.Remove(std::exchange(_selected, {}));
    Redraw();
}

void LevelGeneratorController::OnRaiseClicked() {
    _draft.BeforeChange();
    _selected = _draft.Raise(_selected);
    Redraw();
}

void LevelGeneratorController::OnLowerClicked() {
    _draft.BeforeChange();
    _selected = _draft.Lower(_selected);
    Redraw();
}

void LevelGeneratorController::OnTieClicked() {
    bool areCards = std::all_of(_selected.begin(), _selected.end(),
                                [this](size_t place) { return Element(place).ElementType == TableElementType::Card; });
    if (_selected.size() != 2 || !areCards)
        return Say("Select two cards to tie a rope between them");
    auto *left = &Element(_selected[0]), *right = &Element(_selected[1]);
    if (left->position.x > right->position.x)
        std::swap(left, right);
    auto rope = std::make_unique<RopeSettings>();
    rope->Points = {{left->Id, RopePointPosition::MiddleRight}, {right->Id, RopePointPosition::MiddleLeft}};
    _draft.BeforeChange();
    TableLayout::Table added;
    added.emplace_back(std::move(rope));
    _selected = _draft.Add(std::move(added));
    Redraw();
}

void LevelGeneratorController::OnSeveralClicked() {
    _isAddingToSelection = !_isAddingToSelection;
    Say(_isAddingToSelection ? "Taps add to what is selected" : "A tap selects one thing");
}

void LevelGeneratorController::OnFacesClicked() {
    _showsFaces = !_showsFaces;
    Redraw();
}

void LevelGeneratorController::OnDoublesClicked() {
    _draft.BeforeChange();
    int removed = _draft.DeleteCardsFromSamePosition();
    _selected.clear();
    Redraw();
    Say(Compose(removed, " cards lay right on others"));
}

// First it shows how.
void LevelGeneratorController::OnScatterClicked() {
    if (!std::exchange(_showsScattering, true)) {
        ShowPanel();
        return Say("Press Scatter again when all is as you want it");
    }
    _draft.BeforeChange();
    if (_randomLevelTemplateData.clearTable)
        _draft.content.elements.clear();
    _selected = _draft.Add(_randomLevelTemplateData.Scatter());
    Redraw();
}

// ---- keys

void LevelGeneratorController::Press(Key key) {
    auto editor = Running();
    if (!editor || PopupManager::Instance().NumOfPopups() > 0)
        return;
    switch (key) {
    case Key::Left: return editor->MoveBy({-1, 0});
    case Key::Right: return editor->MoveBy({1, 0});
    case Key::Up: return editor->MoveBy({0, 1});
    case Key::Down: return editor->MoveBy({0, -1});
    case Key::Backspace:
    case Key::Delete: return editor->OnRemoveClicked();
    case Key::Escape: return editor->Select({});
    default: return;
    }
}

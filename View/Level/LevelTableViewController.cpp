#include "View/Level/LevelTableViewController.h"

#include "Engine/Images/RectMask.h"
#include "Engine/Templates/ComponentTable.h"
#include "Settings/AnimationSettings.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/TableViewFactory.h"

#include <algorithm>

COMPONENT(LevelTableViewController, Component, board, myTransform, largestScale)

template <class Call>
void LevelTableViewController::ForEachView(Call call) {
    for (auto& [id, view] : std::map(_viewRenderers))  // copied, because a view may add others
        if (view)
            Guard("a view of the table", [&] { call(*view); });
}

void LevelTableViewController::Initialize(LevelViewController& level) {
    _levelViewController = level;
    Object().Get<RectMask>()->SetEnabled(false);
}

// Finds the part of the table that must fit on the screen: at least the area of an ordinary level, and everything that lies on the table.
// In a tall level, which the player sees only in part (`window`), this is the part from the lowest card up to the top of the window.
void LevelTableViewController::FitBoard() {
    constexpr Vector2 PlainBoard{366.5f, 423.5f};  // half the size of an ordinary level
    _visibleArea = {-PlainBoard, PlainBoard};
    if (window)
        _visibleArea.min.y = _visibleArea.max.y = window->top;  // no height yet: the cards below extend it downwards

    ForEachView([this](auto& view) {
        auto rect = view.GetData()->InTable() ? view.VisibleRect() : std::nullopt;
        if (rect)
            _visibleArea = TableViewRenderer::Around(_visibleArea, *rect);
    });
    if (window)
        _visibleArea.max.y = window->top;  // leaves out the cards above the window
    OnLayout();
}

void LevelTableViewController::FitTo(Rect seen) {
    _visibleArea = seen;
    OnLayout();
}

// Makes the board as large as possible. FitBoard() treats small levels as if they had the usual size, so only larger levels get smaller
// cards.
void LevelTableViewController::OnLayout() {
    auto available = Object().Size() - Vector2{0, window ? window->above : 0};
    auto needed = _visibleArea.Size();
    if (needed.x > 0)
        board->SetLocalScale(std::min({largestScale, available.x / needed.x, available.y / needed.y}));
    PlaceBoard();
}

// Centres the visible part of the table. In a tall level, aligns it with the upper edge instead, even if there is space left below.
void LevelTableViewController::PlaceBoard() {
    float scale = board->LocalScale().y;
    auto position = _visibleArea.Centre() * -scale;
    if (window)
        position.y = Object().Size().y / 2 - window->above - window->top * scale;
    board->SetLocalPosition({position.x, position.y + _scrollOffset * scale});
}

// Scrolls the table of a tall level, so that the cards further up come into view.
void LevelTableViewController::ScrollTo(float offset, float duration) {
    constexpr float MinDuration = 0.2f;  // anything shorter looks like a jump
    constexpr auto getOffset = [](LevelTableViewController& table) { return table._scrollOffset; };
    constexpr auto setOffset = [](LevelTableViewController& table, float value) {
        table._scrollOffset = value;
        table.PlaceBoard();
    };
    Tween::KillAll(*this);
    Tween::Value(Ref<LevelTableViewController>(this), getOffset, setOffset, offset, std::max(MinDuration, duration));
}

// ---- Opening

// Creates the view of each element that can be drawn, and returns them in the order of the level.
static std::vector<Ref<TableViewRenderer>> CreateAllViews(LevelTableViewController& table, const LevelViewController& level) {
    std::vector<Ref<TableViewRenderer>> views;
    for (auto* element : std::vector(level.SolitaireEngine().TableController.AllTableElements())) {
        auto view = table.CreateTableViewRenderer(*element);
        if (!view)
            continue;
        view->Initialize();
        view->UpdateView();
        views.push_back(view);
    }
    return views;
}

// Opens the level: all cards fly onto the table from above the screen. Other elements appear at their places.
Routine LevelTableViewController::IntroAnimation() {
    co_await Seconds(0.1);

    auto views = CreateAllViews(*this, *_levelViewController);
    for (auto& view : views)
        view->PrepareForOpening();
    FitBoard();

    float aboveScreen = board->ToLocal(Object().ToWorld({0, Object().Size().y / 2})).y + 300;
    for (auto& view : views) {
        if (!view->AsCardView())
            continue;
        view->Object().SetLocalPosition({0, aboveScreen});
        view->Object().SetLocalRotation({});
    }

    // The opening doesn't wait for elements above the visible part of a tall level.
    if (window) {
        auto isAbove = [this](auto& view) { return view->GetData()->GetPosition().y > window->top; };
        for (auto& view : views)
            if (isAbove(view))
                view->FlyIn(0);
        std::erase_if(views, isAbove);
    }

    float duration = FlyInByDepth(views);
    if (duration > 0)
        co_await Seconds(duration);
    ForEachView([](auto& view) { view.OnFinishedOpening(); });
}

// Lets the elements fly in, those below all others first. An element's depth is the number of layers above it, so the deepest ones start
// and those with depth 0 come last. Returns about how long this takes, in seconds.
float LevelTableViewController::FlyInByDepth(std::vector<Ref<TableViewRenderer>> views) const {
    auto depths = CreateDepthDictionary();
    if (views.empty())
        return 0;

    int deepest = 0;
    int highest = INT32_MAX;
    std::map<int, int> countAtDepth;
    for (auto& view : views) {
        int depth = depths[view->GetData()->Id];
        deepest = std::max(deepest, depth);
        highest = std::min(highest, depth);
        ++countAtDepth[depth];
    }

    // Elements of the same depth fly in from top to bottom, and from left to right.
    std::stable_sort(views.begin(), views.end(), [](auto& a, auto& b) {
        auto& first = a->GetData()->GetPosition();
        auto& second = b->GetData()->GetPosition();
        return first.y != second.y ? first.y > second.y : first.x < second.x;
    });

    auto& settings = AnimationSettings::Instance();
    std::map<int, int> startedAtDepth;
    for (auto& view : views) {
        int depth = depths[view->GetData()->Id];
        float depthDelay = settings.depthDelay * static_cast<float>(deepest - depth);
        float elementDelay = settings.eachCardInDepthDelay * static_cast<float>(startedAtDepth[depth]);
        ++startedAtDepth[depth];
        view->FlyIn(depthDelay + 0.2f + elementDelay);
    }
    // An estimate: assumes that the highest layer, which comes last, has as many elements as the deepest one.
    return settings.eachCardInDepthDelay * static_cast<float>(countAtDepth[deepest]) +
           settings.depthDelay * static_cast<float>(deepest - highest) + 0.3f;
}

// Shows the table at once as it looks after the opening, for the level editor. Takes the same steps as IntroAnimation(), because some
// elements create parts in FlyIn(), for example the layer that carries their cards. Skips the animations that start meanwhile.
void LevelTableViewController::ShowWithoutAnimation() {
    CreateAllViews(*this, *_levelViewController);
    ForEachView([](auto& view) {
        if (view.AsCardView())
            ShowCurrentState(view);  // puts the card at its place, so it needn't fly in
        else
            view.PrepareForOpening();
    });
    FitBoard();  // before FlyIn(), as in IntroAnimation()
    ForEachView([](auto& view) {
        if (!view.AsCardView())
            view.FlyIn(0);
    });

    constexpr float LongerThanAnyOpening = 10;
    StepTweens(LongerThanAnyOpening);
    ForEachView([](auto& view) { view.OnFinishedOpening(); });  // starts more animations
    StepTweens(LongerThanAnyOpening);
}

// Returns the length of the longest chain of elements that cover this element, and adds it to the known depths. Reports and ignores a
// covering element that doesn't exist, or that makes the chain a circle.
static int FindDepth(const TableController& table, int32_t id, std::map<int32_t, int>& knownDepths) {
    constexpr int Unknown = -1;
    auto known = knownDepths.find(id);
    if (known != knownDepths.end())
        return known->second;

    knownDepths[id] = Unknown;  // until the elements above are known; found again if the chain is a circle
    int depth = 0;
    for (int32_t blocker : table.GetElement(id).GetSettings().BlockedBy) {
        int blockerDepth = table.FindElement(blocker) ? FindDepth(table, blocker, knownDepths) : Unknown;
        if (blockerDepth == Unknown)
            LogWarning(Compose("element ", id, " can't be blocked by ", blocker));
        else
            depth = std::max(depth, blockerDepth + 1);
    }
    knownDepths[id] = depth;
    return depth;
}

std::map<int32_t, int> LevelTableViewController::CreateDepthDictionary() const {
    std::map<int32_t, int> depths;
    auto& table = _levelViewController->SolitaireEngine().TableController;
    for (auto* element : table.AllTableElements())
        FindDepth(table, element->Id, depths);
    return depths;
}

// ---- Views

// A layer is an empty object on the board that is drawn above everything else there.
Ref<SceneObject> LevelTableViewController::AddLayer(std::string_view name) {
    auto layer = SceneObject::Create(name, board);
    layer->SetSize({});
    return layer;
}

// Throws if a card can't be drawn, because a level with an invisible card can't be played. Any other element is reported and left out.
Ref<TableViewRenderer> LevelTableViewController::CreateTableViewRenderer(TableElement& element) {
    Ref<TableViewRenderer> view;
    auto create = [&] { view = TableViewFactory::Create(_levelViewController, element, myTransform); };
    if (element.AsCard()) {
        create();
    } else {
        bool isCreated = Guard("the view of an element", create);
        if (!isCreated)
            LogError("Failed to create table element");
    }

    if (view)
        _viewRenderers[element.Id] = view;
    return view;
}

Ref<TableViewRenderer> LevelTableViewController::CreateViewWithoutAnimation(TableElement& element) {
    auto view = TableViewFactory::Create(_levelViewController, element, myTransform);
    view->Initialize();
    ShowCurrentState(*view);
    return view;
}

// Puts the view where its element lies, and turns a card face up if nothing covers it.
void LevelTableViewController::ShowCurrentState(TableViewRenderer& view) {
    view.ResetToOriginalTransform();
    if (view.CanReveal())
        view.TurnFaceUpInstant();
    view.UpdateView();
}

Ref<CardViewRenderer> LevelTableViewController::ShowCard(Card& card, BaseUserAction& owner) {
    if (!GetTableViewRendererById(card.Id))
        _viewRenderers[card.Id] = CreateViewWithoutAnimation(card);
    auto view = GetCardViewRendererById(card.Id);
    UpdateSiblingIndexesOnReturn();
    OnCardSpawned(*view, owner);
    return view;
}

Ref<CardViewRenderer> LevelTableViewController::DetachView(const Card& card) {
    auto view = GetCardViewRendererById(card.Id);
    _viewRenderers.erase(card.Id);
    return view;
}

void LevelTableViewController::RemoveCard(const Card& card) {
    if (auto view = DetachView(card))
        view->Object().Destroy();
}

void LevelTableViewController::TurnCardsFaceDown(const List<int32_t>& covered) {
    for (int32_t id : covered) {
        auto view = GetTableViewRendererById(id);
        if (view && view->GetData()->InTable())
            view->TurnFaceDown(0.25f, 0);
    }
}

// Creates the views of cards that a move has put onto the table without showing them.
void LevelTableViewController::CreateMissingViews() {
    for (auto* card : _levelViewController->SolitaireEngine().TableController.GetTableCards())
        if (!GetTableViewRendererById(card->Id))
            _viewRenderers[card->Id] = CreateViewWithoutAnimation(*card);
}

Ref<TableViewRenderer> LevelTableViewController::GetTableViewRendererById(int32_t id) const {
    auto found = _viewRenderers.find(id);
    return found == _viewRenderers.end() ? Ref<TableViewRenderer>() : found->second;
}

Ref<CardViewRenderer> LevelTableViewController::GetCardViewRendererById(int32_t id) const {
    auto view = GetTableViewRendererById(id);
    return view ? Ref<CardViewRenderer>(view->AsCardView()) : Ref<CardViewRenderer>();
}

void LevelTableViewController::TurnOpenCardsUp() {
    ForEachView([](auto& view) {
        if (view.CanReveal())
            view.TurnFaceUp(0.25f, 0);
    });
}

void LevelTableViewController::TurnCoveredCardsDown() {
    ForEachView([](auto& view) {
        if (view.GetData()->InTable() && !view.CanReveal())
            view.TurnFaceDown(0.25f, 0);
    });
}

Routine LevelTableViewController::RevealOpenCards() {
    TurnOpenCardsUp();
    co_await NextFrame();
}

void LevelTableViewController::AnimateMissingCards(const List<int32_t>& ids) {
    for (int32_t id : ids)
        if (auto view = GetTableViewRendererById(id))
            view->OnMissedPlay();
}

// Leaves out the elements that a move is animating: their views follow when the animation has ended.
void LevelTableViewController::UpdateViews() {
    ForEachView([this](auto& view) {
        auto* element = view.GetData();
        if (!element->IgnoreViewUpdates && !_levelViewController->IsShownByMove(*element))
            view.UpdateView();
    });
}

void LevelTableViewController::OnCardSpawned(CardViewRenderer& card, BaseUserAction& owner) {
    ForEachView([&](auto& view) { view.OnCardSpawned(card, owner); });
}
void LevelTableViewController::OnBeforeStartViewAction(BaseUserAction& action) {
    ForEachView([&](auto& view) { view.OnBeforeStartViewAction(action); });
}
void LevelTableViewController::OnAfterEndViewAction(BaseUserAction& action) {
    ForEachView([&](auto& view) { view.OnAfterEndViewAction(action); });
}

// A move of the player and all its follow-ups have been shown.
void LevelTableViewController::OnFinishViewAction(BaseUserAction& action) {
    bool isEverythingShown = _levelViewController->ActiveActions().empty();
    if (isEverythingShown) {
        CreateMissingViews();
        _levelViewController->stockViewController->UpdateCount();
        // Corrects all cards, including those whose move was undone while they were turning.
        TurnOpenCardsUp();
        TurnCoveredCardsDown();
    }

    ForEachView([&](auto& view) { view.OnFinishViewAction(action); });
}

// The player chooses a card for a booster, and the rest of the screen is dimmed. The table is now drawn above the dimmed screen, and would
// also cover the bar at the top. So clip what lies behind that bar.
void LevelTableViewController::OnShownBoosterInfo() {
    Object().Get<RectMask>()->SetEnabled(true);
    ForEachView([](auto& view) { view.OnShownBoosterInfo(); });
}
void LevelTableViewController::OnHideBoosterInfo() {
    Object().Get<RectMask>()->SetEnabled(false);
    ForEachView([](auto& view) { view.OnHideBoosterInfo(); });
    UpdateViews();
}

void LevelTableViewController::UpdateOnSiblingIndexChanged() {
    ForEachView([](auto& view) {
        if (view.GetData()->InTable())
            view.OnTableSiblingIndexChanged();
    });
}

bool LevelTableViewController::IsOnTable(const TableViewRenderer& view) const { return view.Object().Parent() == myTransform; }

// Draws everything on the table in the order of the level again, for example after an undo has returned a card. Includes cards that a move
// has already taken off the table, if the player still sees them there.
void LevelTableViewController::UpdateSiblingIndexesOnReturn() {
    std::vector<Ref<TableViewRenderer>> views;
    ForEachView([&](auto& view) {
        bool isStillSeen = IsOnTable(view);
        if (view.GetData()->InTable() || isStillSeen)
            views.push_back(view);
    });

    std::stable_sort(views.begin(), views.end(), [](auto& a, auto& b) { return TableViewRenderer::CompareBySiblingIndex(*a, *b); });
    for (auto& view : views)
        view->MoveToOriginalSiblingIndex();
}

void LevelTableViewController::RaiseAboveAll() {
    if (_raiseCount == 0)
        _originalSiblingIndex = Object().SiblingIndex();
    ++_raiseCount;
    Object().MoveToFront();
}

void LevelTableViewController::LowerAgain() {
    --_raiseCount;
    if (_raiseCount == 0)
        Object().SetSiblingIndex(_originalSiblingIndex);
}

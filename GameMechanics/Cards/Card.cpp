#include "GameMechanics/Cards/Card.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "Utility/Log.h"

// ---- effects

BaseCardEffect* Card::GetEffect(CardEffectType type) const {
    for (auto* effect : _effects)
        if (effect->EffectType() == type)
            return effect;
    return nullptr;
}

bool Card::HasActiveEffect(CardEffectType type) const {
    auto* effect = GetEffect(type);
    return effect && effect->IsActive();
}

bool Card::HasBlockingEffects() const {
    if (IgnoreBlockingEffect)
        return false;
    for (auto* effect : _effects)
        if (effect->CheckForBlockingAction && effect->IsBlockingCardAction())
            return true;
    return false;
}

bool Card::HasOverridenEffects() const {
    for (auto* effect : _effects)
        if (effect->OverrideBaseAction())
            return true;
    return false;
}

void Card::AddEffect(BaseCardEffect* effect) {
    if (!effect)
        return;
    if (GetEffect(effect->EffectType())) {
        Controller.ReportError(Compose("Already Contains effect ", NameOf(effect->EffectType())));
        return;
    }
    _effects.push_back(effect);
    UpdateReacts();
}

void Card::RemoveEffect(CardEffectType type) {
    if (auto* effect = GetEffect(type))
        _effects.Remove(effect);
    UpdateReacts();
}

void Card::UpdateReacts() {
    bool reacts = KindReacts();
    for (auto* effect : _effects)
        reacts = reacts || effect->Reacts();
    SetReacts(reacts);
}

// ---- play

bool Card::CanPlayOnOtherCard(Card& baseCard, bool checkOverrideEffects) {
    if (!_effects.empty()) {
        if (HasBlockingEffects())
            return false;
        if (checkOverrideEffects)
            for (auto* effect : _effects)
                if (effect->OverrideBaseAction())
                    return effect->CanPlayOnCard(baseCard);
    }
    return CanPlayOnOtherCardImplementation(baseCard, checkOverrideEffects);
}

BaseUserAction* Card::CreateAction() {
    BaseCardEffect* first = nullptr;
    for (auto* effect : _effects)
        if (effect->OverrideBaseAction() && (!first || effect->OverrideActionPriority() < first->OverrideActionPriority()))
            first = effect;
    return first ? first->CreateOverrideBaseAction() : CreateDefaultAction();
}

BaseUserAction* Card::CreateDefaultAction() { return &Controller.Make<PlayRegularCardAction>(*this); }

RotatedRect Card::CreateRotatedRect() const {
    return RotatedRect::Around(SettingsInfo.position, CardUtil::RegularCardSize, SettingsInfo.RotationInRadians());
}

// ---- hooks, passed on to the effects

void Card::OnInitialized() {
    UpdateReacts();
    for (auto* effect : _effects)
        effect->OnInitialized();
}

void Card::PrepareForUserAction(BaseUserAction& action) {
    if (!action.IsChildAction())
        for (auto* effect : _effects)
            effect->PrepareForUserAction(action);
}

void Card::OnUserAction(BaseUserAction& action) {
    if (!IgnoreEffectUpdate && !action.IsChildAction())
        for (auto* effect : _effects)
            effect->OnUserAction(action);
}

void Card::OnUndoAction(BaseUndoAction& undo) {
    if (!undo.IsChildAction() || undo.ApplyOnAllElementsAnyways())
        for (auto* effect : _effects)
            effect->OnUndoAction(undo);
}

void Card::AddAutoAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    for (auto* effect : _effects)
        effect->AddAutoActions(owner, actions);
}

void Card::OnCardForcedRemovedFromTable(Card& card, BaseUserAction& owner) {
    for (auto* effect : _effects)
        effect->OnCardForcedRemovedFromTable(card, owner);
}

LevelCurrentState Card::CheckWinningCondition() {
    for (auto* effect : _effects)
        if (auto state = effect->CheckWinningCondition(); state != LevelCurrentState::Continue)
            return state;
    return LevelCurrentState::Continue;
}

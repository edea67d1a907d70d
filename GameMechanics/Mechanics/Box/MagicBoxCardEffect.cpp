#include "GameMechanics/Mechanics/Box/MagicBoxCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/CardWithRank.h"
#include "Utility/Log.h"

CARD_EFFECT(MagicBox, MagicBoxCardEffect)

bool MagicBoxCardEffect::IsApplicableOnCard(Card& card) const { return card.AsRanked(); }

std::string MagicBoxCardEffect::Describe() const { return Compose(BoxCardEffect::Describe(), ", next rank ", _next); }

void MagicBoxCardEffect::OnInitialized() {
    BoxCardEffect::OnInitialized();
    SuitHelper::AppendFullDeck(_myRanks);
    MyCard->Controller.RandomnessProvider.Shuffle(_myRanks);
}

void MagicBoxCardEffect::OnUserAction(BaseUserAction& action) {
    bool wasOpen = IsOpen();
    BoxCardEffect::OnUserAction(action);
    if (!wasOpen || IsOpen())
        return;
    auto& card = *MyCard->AsRanked();
    _ranksBefore.Remember(action, card.RankInfo);
    card.SetRank(_myRanks[_next]);
    _next = (_next + 1) % _myRanks.size();
}

void MagicBoxCardEffect::OnUndoAction(BaseUndoAction& undo) {
    BoxCardEffect::OnUndoAction(undo);
    if (auto rank = _ranksBefore.TakeBack(undo)) {
        MyCard->AsRanked()->SetRank(*rank);
        _next = (_next + _myRanks.size() - 1) % _myRanks.size();
    }
}

std::string MagicBoxCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput& level,
                                         const CardSettingsInfo& owner) {
    if (owner.CardType != CardType::Regular && owner.CardType != CardType::DoubleCard && owner.CardType != CardType::SuitlessCard)
        return "Magic Box can be placed only on Card with Rank!";
    return BoxCardEffect::Validate(settings, level, owner);
}

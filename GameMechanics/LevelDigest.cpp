#include "GameMechanics/LevelDigest.h"

#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/TableElements/Dough.h"
#include "Utility/Log.h"

#include <algorithm>

std::string DescribeLevel(SolitaireEngine& engine) {
    std::string text;
    for (auto* element : engine.TableController.AllTableElements()) {
        if (!element->InTable())
            continue;
        auto& settings = element->GetSettings();
        text += Compose(element->Id, " at ", settings.position.x, ' ', settings.position.y, " order ", element->CardIndex);
        auto blockedBy = settings.BlockedBy;
        std::sort(blockedBy.begin(), blockedBy.end());
        for (int32_t id : blockedBy)
            text += Compose(" under ", id);
        if (auto* card = element->AsCard()) {
            if (auto* ranked = card->AsRanked())
                text += Compose(" rank ", ranked->RankInfo.Rank, '/', ranked->RankInfo.CardSuit);
            for (auto* effect : card->GetEffects()) {
                text += Compose(" effect ", effect->EffectType(), effect->IsDeactivated ? " off" : " on");
                if (auto* cover = dynamic_cast<CoverCardEffect*>(effect))
                    text += Compose(" layers ", cover->LayerCount);
            }
        } else if (auto* dough = dynamic_cast<Dough*>(element)) {
            text += Compose(" counter ", dough->Counter, " size ", dough->RetreatSize);
        }
        text += element->Marked ? " marked\n" : "\n";
    }
    text += "waste";
    for (auto* card : engine.WastePileController.WasterCards)
        text += Compose(' ', card->Id);
    text += "\nstock";
    for (auto* card : engine.StockController.GetStockCards())
        text += Compose(' ', card->Id);
    return text + Compose("\ncoins ", engine.CoinsEarned, '\n');
}

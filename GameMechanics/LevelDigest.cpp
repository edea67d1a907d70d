/*
 * Writes a running level as text, so that two states can be compared as strings. Table elements
 * and rules add their own part through Describe(), so a difference that they leave out there goes
 * unnoticed.
 */
#include "GameMechanics/LevelDigest.h"

#include "GameMechanics/SolitaireEngine.h"
#include "Utility/Log.h"

#include <algorithm>

// Returns the whole state of the level as text. If an undo is correct, the text is the same as before the move.
std::string DescribeLevel(SolitaireEngine& engine) {
    std::string text;
    for (auto* element : engine.TableController.AllTableElements()) {
        if (!element->InTable())
            continue;

        auto& settings = element->GetSettings();
        text += Compose(element->Id, " at ", settings.position.x, ' ', settings.position.y, " order ", element->CardIndex);

        // Sorts a copy, so the level keeps its own order; blockers 7, 3 and 3, 7 both give " under
        // 3 under 7".
        auto blockedBy = settings.BlockedBy;
        std::sort(blockedBy.begin(), blockedBy.end());
        for (int32_t id : blockedBy)
            text += Compose(" under ", id);

        text += Compose(": ", element->Describe());
        text += element->Marked ? " marked\n" : "\n";
    }

    text += "waste";
    // Ids follow the order of the pile, so the same cards in another order give a different text.
    for (auto* card : engine.WastePileController.WasterCards)
        text += Compose(' ', card->Id);

    text += "\nstock";
    for (auto* card : engine.StockController.GetStockCards())
        text += Compose(' ', card->Id);

    text += Compose("\ncoins ", engine.CoinsEarned, "\nfree wildcards ", engine.WildcardLogicController.FreeAmount, "\n");
    for (auto* rule : engine.Rules())
        text += rule->Describe() + "\n";

    return text;
}

/*
 * Has the card's renderer refresh its data at the moments BoxCardEffectView chooses.
 */
#include "View/Level/Mechanics/Box/MagicBoxCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(MagicBoxCardEffectView, BoxCardEffectView)

void MagicBoxCardEffectView::RefreshCard() { CardViewRenderer->TriggerDataRefresh(); }

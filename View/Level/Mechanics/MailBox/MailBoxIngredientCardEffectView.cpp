#include "View/Level/Mechanics/MailBox/MailBoxIngredientCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Cards/CardUtil.h"
#include "Settings/VisualSettings.h"

COMPONENT(MailBoxIngredientCardEffectView, BaseCardEffectView, ingredientImage, imgCondition)

void MailBoxIngredientCardEffectView::OnAttached() {
    auto& seal = CardEffect->MySettings.CardFiltersList.CardFilters.front();
    auto color = seal.IsColorFilter() ? seal.TargetColor : CardUtil::GetColor(seal.TargetSuit);
    ingredientImage->SetSprite(color == CardColor::Red ? "mail_box_effect_red" : "mail_box_effect_black");
    imgCondition->SetSprite(VisualSettings::GetBallImageName(seal));
}

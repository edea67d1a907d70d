#pragma once

#include "Features/Shop/ShopData.h"
#include "Model/BaseModel.h"

// Selects one special offer at a time. The offers take turns, each time with another theme, and may come back after some days.
class SpecialOffersModel : public BaseModel<SpecialOffersModel> {
public:
    SpecialOfferWrapper* GetSpecialOfferWrapper(int32_t offerId) const;
    const SpecialOfferWrapper* ActiveOffer() const;  // the offer that the player can buy now; null if there is none
    bool CanShow() const;  // whether the active offer may open by itself, once per run of the game
    void OnShown();
    void OnBought(const SpecialOffer& offer);

    void Initialize(const LoginResponse&, UserData&) override;
    void OnLevelFinished(const LevelFinishedArgs&) override { PickOffer(); }

private:
    void PickOffer();
    static SpecialOfferTheme NextTheme(SpecialOfferTheme theme);
};

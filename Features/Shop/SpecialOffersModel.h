#pragma once

#include "Features/Shop/ShopData.h"
#include "Model/BaseModel.h"

// One special offer at a time. They take turns, each with another of the themes, and come back after some days.
class SpecialOffersModel : public BaseModel<SpecialOffersModel> {
public:
    SpecialOfferWrapper* GetSpecialOfferWrapper(int32_t offerId) const;
    const SpecialOfferWrapper* ActiveOffer() const;  // that the player can buy now; null: none
    bool CanShow() const;  // by itself: once in a run
    void OnShown();
    void OnBought(const SpecialOffer& offer);

    void Initialize(const LoginResponse&, UserData&) override;
    void OnLevelFinished(const LevelFinishedArgs&) override { PickOffer(); }

private:
    void PickOffer();
    static SpecialOfferTheme NextTheme(SpecialOfferTheme theme);
};

#include "Model/Player.h"
#include "Model/Save/SaveGameManager.h"
#include "Utility/Json.h"
#include "Utility/Registrations.h"

using ModelRegistration = Player;

namespace {
struct Tickets {
    int32_t count = 3;
    RECORD(Tickets, count)
};

class TicketModel : public BaseModel<TicketModel> {
public:
    int32_t& Count() { return Data<Tickets>().count; }
    void PrepareLevel(LevelConfig& config) override { config.LevelWallet.AdBonusCards += isOpen ? Count() : 0; }

    bool isOpen = false;
};
}  // namespace

static const bool isRegistered = Model::Register(AfterAll<ModelOrder>, []() -> Model& { return TicketModel::Instance(); });
static const bool isPartRegistered = UserDataPart::Register(AfterAll<UserDataOrder>, UserDataPart::Of<Tickets>("Tickets"));

// A new model needs no change in another class.
TEST_F(ModelRegistration, AddsModelAndItsSavedData) {
    auto& model = TicketModel::Instance();
    EXPECT_EQ(model.Count(), 3);
    model.isOpen = true;
    EXPECT_EQ(Begin().LevelWallet.AdBonusCards, 3);
    model.isOpen = false;

    model.Count() = 0;
    auto saved = ToJson(Data(), SaveGameManager::JsonSerializerSettings);
    model.Count() = 7;
    UserData again;
    FromJson(Json::Parse(saved), again);
    Data() = again;
    EXPECT_EQ(model.Count(), 0);
}

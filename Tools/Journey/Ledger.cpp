#include "Ledger.h"

#include "Records/Rewards/RewardKind.h"

#include <cstdlib>

namespace {
class Bookkeeper final : public IAnalyticsClient {
public:
    explicit Bookkeeper(std::map<std::string, Ledger::Entry>& bySource) : _bySource(bySource) {}

    void SetUserId(const std::string&) override {}
    void SetUserProperty(std::string_view, const Json&, bool) override {}
    void LogEvent(std::string_view name, const AnalyticsParams& params) override {
        if (name != "InventoryChange")
            return;
        std::string source, type;
        int64_t amount = 0, value = 0;
        for (auto& [key, json] : params)
            if (key == "source")
                source = json.AsText();
            else if (key == "RewardType")
                type = json.AsText();
            else if (key == "amount")
                amount = std::atoll(json.AsText().c_str());
            else if (key == "valueInCoins")
                value = json.AsInteger();
        auto& entry = _bySource[source];
        if (type == NameOf(RewardType::Coins) || type == NameOf(RewardType::CoinsPack))
            (amount > 0 ? entry.coinsIn : entry.coinsOut) += std::abs(amount);
        else if (value > 0)
            entry.thingsIn += value;
    }

private:
    std::map<std::string, Ledger::Entry>& _bySource;
};
}  // namespace

Ledger::Ledger() { AnalyticsTracker::SetClient(std::make_unique<Bookkeeper>(_bySource)); }

Ledger::Entry Ledger::Of(std::initializer_list<RewardSource> sources) const {
    Entry sum;
    for (auto source : sources)
        if (auto found = _bySource.find(std::string(NameOf(source))); found != _bySource.end()) {
            sum.coinsIn += found->second.coinsIn;
            sum.coinsOut += found->second.coinsOut;
            sum.thingsIn += found->second.thingsIn;
        }
    return sum;
}

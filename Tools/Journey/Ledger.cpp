#include "Ledger.h"

#include "Diary.h"
#include "Records/Rewards/RewardKind.h"

#include <cstdlib>

class Ledger::Bookkeeper final : public IAnalyticsClient {
public:
    explicit Bookkeeper(Books& books) : _books(books) {}

    void SetUserId(const std::string&) override {}
    void SetUserProperty(std::string_view, const Json&, bool) override {}
    void LogEvent(std::string_view name, const AnalyticsParams& params) override {
        if (name == "SpendStars")  // and win them
            _books.balances[std::string(NameOf(RewardType::Stars))] += std::atoll(Find(params, "amount").AsText().c_str());
        else if (name == "InventoryChange")
            Enter(Find(params, "source").AsText(), Find(params, "RewardType").AsText(), std::atoll(Find(params, "amount").AsText().c_str()),
                  Find(params, "valueInCoins").AsInteger());
    }

private:
    static const Json& Find(const AnalyticsParams& params, std::string_view name) {
        for (auto& [key, json] : params)
            if (key == name)
                return json;
        static const Json nothing("");
        return nothing;
    }

    void Enter(const std::string& source, const std::string& type, int64_t amount, int64_t value) {
        Diary::Note(amount, ' ', type, " by ", source);
        auto& entry = _books.bySource[source];
        if (type != NameOf(RewardType::Stars))
            _books.balances[type] += amount;
        if (type == NameOf(RewardType::Coins))
            (amount > 0 ? entry.coinsIn : entry.coinsOut) += std::abs(amount);
        else if (type == NameOf(RewardType::CollectionPiece) || type == NameOf(RewardType::CollectionNewPiece))
            entry.albumPieces += static_cast<int32_t>(amount);
        else if (value > 0 && type != NameOf(RewardType::CoinsPack))  // the coins in it come besides
            entry.thingsIn += value;
    }

    Books& _books;
};

Ledger::Ledger() { AnalyticsTracker::SetClient(std::make_unique<Bookkeeper>(_books)); }

Ledger::Entry Ledger::Of(std::initializer_list<RewardSource> sources) const {
    Entry sum;
    for (auto source : sources)
        if (auto found = _books.bySource.find(std::string(NameOf(source))); found != _books.bySource.end()) {
            sum.coinsIn += found->second.coinsIn;
            sum.coinsOut += found->second.coinsOut;
            sum.thingsIn += found->second.thingsIn;
            sum.albumPieces += found->second.albumPieces;
        }
    return sum;
}

int64_t Ledger::Balance(RewardType type) const {
    auto found = _books.balances.find(std::string(NameOf(type)));
    return found != _books.balances.end() ? found->second : 0;
}

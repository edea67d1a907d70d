#include "Ledger.h"

#include "EventLog.h"
#include "Model/Save/SaveInfo.h"
#include "Model/UserData.h"
#include "Records/Rewards/RewardKind.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

class Ledger::Bookkeeper final : public IAnalyticsClient {
public:
    explicit Bookkeeper(Books& books) : _books(books) {}

    void SetUserId(const std::string&) override {}
    void SetUserProperty(std::string_view, const Json&, bool) override {}
    void LogEvent(std::string_view name, const AnalyticsParams& params) override {
        auto amount = [&] { return std::atoll(Find(params, "amount").AsText().c_str()); };
        if (name == "SpendStars")  // also sent when stars are won
            Note({.type = std::string(NameOf(RewardType::Stars)), .amount = amount()});
        else if (name == "TransactionSuccess" || name == "TransactionInherited")
            Note({.purchase = Find(params, "id").AsText()});
        else if (name == "InventoryChange" && Find(params, "RewardType").AsText() != NameOf(RewardType::Stars))
            Note({.source = Find(params, "source").AsText(),
                  .type = Find(params, "RewardType").AsText(),
                  .amount = amount(),
                  .value = Find(params, "valueInCoins").AsInteger()});
    }

private:
    static const Json& Find(const AnalyticsParams& params, std::string_view name) {
        for (auto& [key, json] : params)
            if (key == name)
                return json;
        static const Json nothing("");
        return nothing;
    }

    void Note(Change change) {
        EventLog::Note(change.purchase, change.amount, ' ', change.type, " by ", change.source);
        change.lastSave = UserData::Current ? UserData::Current->Get<SaveInfo>().Number() : 0;
        if (!_books.isClosed)
            _books.news.push_back(std::move(change));
    }

    Books& _books;
};

void Ledger::KeepUntil(int64_t save) {
    auto end = std::find_if(_books.news.begin(), _books.news.end(), [&](auto& change) { return change.lastSave >= save; });
    if (end == _books.news.begin())
        return;
    _page.reset();
    std::vector<Change> kept(std::make_move_iterator(_books.news.begin()), std::make_move_iterator(end));
    _books.news.erase(_books.news.begin(), end);
    for (auto& [source, type, purchase, amount, value, lastSave] : kept) {
        if (!purchase.empty()) {
            ++_books.purchases[purchase];
            continue;
        }
        _books.balances[type] += amount;
        if (source.empty())
            continue;
        auto& entry = _books.bySource[source];
        if (type == NameOf(RewardType::Coins))
            (amount > 0 ? entry.coinsIn : entry.coinsOut) += std::abs(amount);
        else if (type == NameOf(RewardType::CollectionPiece) || type == NameOf(RewardType::CollectionNewPiece))
            entry.albumPieces += static_cast<int32_t>(amount);
        else if (value > 0 && type != NameOf(RewardType::CoinsPack))  // the coins of a CoinsPack are reported separately
            entry.thingsIn += value;
    }
}

std::shared_ptr<const void> Ledger::Page() {
    if (!_page)
        _page = std::make_shared<Books>(_books);
    return _page;
}

void Ledger::RewindTo(const void* page) {
    auto news = std::move(_books.news);
    _books = *static_cast<const Books*>(page);
    _books.news = std::move(news);
    _page.reset();
}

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

int Ledger::CountAlbumPieces() const {
    int pieces = 0;
    for (auto& [source, entry] : _books.bySource)
        pieces += source == NameOf(RewardSource::CollectionCraft) ? 0 : entry.albumPieces;
    return pieces;
}

int64_t Ledger::Balance(RewardType type) const {
    auto found = _books.balances.find(std::string(NameOf(type)));
    return found != _books.balances.end() ? found->second : 0;
}

#pragma once

#include "Utility/Random/Random.h"

#include <stdexcept>
#include <vector>

// Picks one of its items by their shares of 1. The last item that has a share takes whatever is left up to 1.
template <class T>
class WeightedList {
public:
    void Add(T item) { _list.push_back(std::move(item)); }
    void Clear() { _list.clear(); }

    // An item has GetProbability(), its share. Throws when no item has one.
    T& GetRandom(FreeRandom& random) { return ChoseItem(random.NextDouble()); }

    T& ChoseItem(double draw) {
        T* last = nullptr;
        double sum = 0;
        T* chosen = nullptr;
        for (auto& item : _list) {
            double share = item.GetProbability();
            if (share == 0)
                continue;
            last = &item;
            sum += share;
            if (!chosen && sum >= draw)
                chosen = &item;
        }
        if (!last)
            throw std::logic_error("nothing to pick from");
        return chosen ? *chosen : *last;
    }

private:
    std::vector<T> _list;
};

#pragma once

#include "Utility/Random/Random.h"

#include <stdexcept>
#include <vector>

// Picks an item at random by its probability. If all probabilities together are less than 1, the last item with a probability above 0 gets
// the rest.
template <class T>
class WeightedList {
public:
    void Add(T item) { _list.push_back(std::move(item)); }
    void Clear() { _list.clear(); }

    // T needs a function GetProbability() that returns a number from 0 to 1. Throws if this is 0 for all items.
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

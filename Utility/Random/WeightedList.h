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

    // Returns the item for `draw`, a random number from 0 to 1. Each item gets a part of this range that is as long as its probability.
    T& ChoseItem(double draw) {
        T* lastPossibleItem = nullptr;
        double sum = 0;
        for (auto& item : _list) {
            double probability = item.GetProbability();
            if (probability == 0)
                continue;

            sum += probability;
            if (sum >= draw)
                return item;
            lastPossibleItem = &item;
        }
        if (!lastPossibleItem)
            throw std::logic_error("nothing to pick from");
        return *lastPossibleItem;
    }

private:
    std::vector<T> _list;
};

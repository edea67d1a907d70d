#pragma once

#include <vector>

// What somebody who tries out a bad day has ordered for the times to come. Each order has a number of `times` for which it
// counts; below 0 it does until further notice.
template <class Order>
class Orders {
public:
    void Add(Order order) { _orders.push_back(std::move(order)); }
    void Clear() { _orders.clear(); }

    // The first one that fits, or a new one that changes nothing.
    template <class Fits>
    Order Take(Fits fits) {
        for (auto& order : _orders)
            if (order.times != 0 && fits(order)) {
                if (order.times > 0)
                    --order.times;
                return order;
            }
        return {};
    }

private:
    std::vector<Order> _orders;
};

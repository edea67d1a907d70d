#pragma once

#include <vector>

// Special answers that a test or a developer requests from a simulated service, such as a failing purchase. An Order has a member
// `times`: how many requests it applies to, or a number below 0 for all requests until Clear().
template <class Order>
class ScriptedAnswers {
public:
    void Add(Order order) { _answers.push_back(std::move(order)); }
    void Clear() { _answers.clear(); }

    // Returns the first order for which `fits` returns true, and counts it as used
    // once. If there is none, returns a default Order, which changes nothing.
    template <class Fits>
    Order UseFirst(Fits fits) {
        for (auto& order : _answers)
            if (order.times != 0 && fits(order)) {
                if (order.times > 0)
                    --order.times;
                return order;
            }
        return {};
    }

private:
    std::vector<Order> _answers;
};

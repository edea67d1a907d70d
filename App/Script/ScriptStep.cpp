#include "App/Script/ScriptStep.h"

#include "Utility/Log.h"

#include <algorithm>
#include <stdexcept>

static std::vector<ScriptStep>& Steps() {
    static auto& steps = *new std::vector<ScriptStep>;
    return steps;
}

bool ScriptStep::Enter(const ScriptStep& step) {
    auto& all = Steps();
    all.insert(std::upper_bound(all.begin(), all.end(), step, [](auto& a, auto& b) { return a.name < b.name; }), step);
    return true;
}

const ScriptStep& ScriptStep::Find(std::string_view name) {
    std::string known;
    for (auto& step : Steps()) {
        if (step.name == name)
            return step;
        known += Compose(" ", step.name);
    }
    throw std::runtime_error(Compose("unknown step \"", name, "\"; there are", known));
}

#include "Utility/Registrations.h"

#include "Utility/Log.h"

#include <stdexcept>

// Records that the entry with this value of the enumeration is registered, and returns its name. Tests may add entries of their own, before
// or after all others (BeforeAll, AfterAll). These have no value in the enumeration.
std::string_view RegistrationOrder::Register(int place) {
    bool isFromTest = place < 0 || place >= static_cast<int>(_names.size());
    if (isFromTest)
        return "a test's own";

    auto index = static_cast<size_t>(place);
    auto name = _names[index];
    if (_isRegistered[index])
        throw std::logic_error(Compose(name, " is registered twice"));
    _isRegistered[index] = true;
    return WithoutScope(name);
}

void RegistrationOrder::CheckComplete() {
    if (_isComplete)
        return;
    for (size_t i = 0; i < _names.size(); ++i)
        if (!_isRegistered[i])
            throw std::logic_error(Compose("no .cpp file registers ", _names[i]));
    _isComplete = true;
}

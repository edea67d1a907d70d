#include "GameMechanics/TableElements/TableElement.h"

RotatedRect& TableElement::GetRotatedRect() {
    if (!_hasRotatedRect) {
        _rotatedRect = CreateRotatedRect();
        _hasRotatedRect = true;
    }
    return _rotatedRect;
}

RotatedRect TableElement::CreateRotatedRect() const {
    return RotatedRect::Around(_settings.position, _settings.Size, _settings.RotationInRadians());
}

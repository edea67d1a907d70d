#include "View/Areas/AreaPropAnimationGroup.h"

#include "Engine/Templates/ComponentTable.h"

COMPONENT(AreaPropAnimationParallel, AreaPropAnimationBase)
COMPONENT(AreaPropAnimationSequence, AreaPropAnimationBase, intervalDuration)

void AreaPropAnimationGroup::OnCreated() {
    for (auto& child : Object().Children())
        if (auto prop = child->Find<AreaPropAnimationBase>())
            _props.push_back(prop);
    AreaPropAnimationBase::OnCreated();
}

void AreaPropAnimationGroup::SetPicture(const std::string& ending) {
    for (auto& prop : _props)
        prop->SetPicture(ending);
}

void AreaPropAnimationGroup::ShowStart() {
    for (auto& prop : _props)
        prop->Hide();
}

void AreaPropAnimationGroup::ShowEnd() {
    for (auto& prop : _props)
        prop->ShowFinished();
}

void AreaPropAnimationGroup::Stop() {
    AreaPropAnimationBase::Stop();
    for (auto& prop : _props)
        prop->Stop();
}

Tween AreaPropAnimationParallel::Animate(float speed) {
    auto sequence = Tween::Sequence();
    for (auto& prop : _props)
        sequence.Insert(0, AreaPropAnimationGroup::Animate(*prop, speed));
    return sequence;
}

Tween AreaPropAnimationSequence::Animate(float speed) {
    auto sequence = Tween::Sequence();
    for (auto& prop : _props) {
        sequence.Append(AreaPropAnimationGroup::Animate(*prop, speed));
        sequence.AppendInterval(intervalDuration);
    }
    return sequence;
}

#include "Engine/Text/Label.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Text/LetterEffect.h"
#include "Engine/Text/Markup.h"
#include "Utility/Log.h"
#include "Utility/RecordTypes.h"
#include "Utility/Resources.h"

#include <algorithm>

COMPONENT(Label, Graphic, style, term, text, size, align, wraps, smallestSize, backing, hasMarkup, breaksWords)

namespace {
const TextStyle& FindStyle(const std::string& name) {
    static auto& styles = *new std::map<std::string, TextStyle>(
        FromJson<std::map<std::string, TextStyle>>(Resources::Read("Settings/TextStyles"), {.refuseUnknown = true}));
    auto found = styles.find(name);
    if (found == styles.end()) {
        LogError(Compose("there is no text style \"", name, "\""));
        found = styles.emplace(name, TextStyle()).first;
    }
    return found->second;
}

bool IsSameHue(const Colour& a, const Colour& b) { return a.WithAlpha(1) == b.WithAlpha(1); }
}  // namespace

template <class F>
void Label::ForEachEffect(F call) {
    auto& components = Object().Components();
    if (components.size() > 1)
        for (auto* component : components)
            if (auto* effect = dynamic_cast<LetterEffect*>(component); effect && effect->IsEnabled())
                call(*effect);
}

void Label::OnCreated() { Style(); }

// Returns the style with this label's own settings. When the style has changed, updates `colour`, too, unless code or a template has set
// another colour.
TextStyle Label::Style() {
    auto& known = FindStyle(style);
    if (style != _lastStyle) {
        if (IsSameHue(colour, _lastStyle.empty() ? Colour() : FindStyle(_lastStyle).colour))
            colour = known.colour.WithAlpha(colour.a);
        _lastStyle = style;
    }
    auto own = known;
    if (size > 0)
        own.size = size;
    if (backing.a > 0)
        own.backing = backing;
    return own;
}

void Label::SetText(std::string_view newText) { text = newText; }

void Label::SetTerm(std::string_view newTerm) {
    term = newTerm;
    text.clear();
}

void Label::SetParameter(std::string_view name, std::string_view value) {
    for (auto& parameter : _parameters)
        if (parameter.name == name) {
            parameter.value = value;
            return;
        }
    _parameters.push_back({std::string(name), std::string(value)});
}

const std::string& Label::PlainText() const { return text.empty() && !term.empty() ? Words::Translate(term) : text; }

std::string Label::ShownText() const {
    const std::string& words = PlainText();
    if (_parameters.empty())
        return words;
    if (!hasMarkup)
        return Words::Fill(words, _parameters);
    auto harmless = _parameters;
    for (auto& parameter : harmless)
        parameter.value = WithoutMarkup(parameter.value);
    return Words::Fill(words, harmless);
}

TextBox Label::Box(const TextStyle& own) const {
    return {.area = Object().Rect(),
            .align = align,
            .wraps = wraps,
            .smallestSize = smallestSize < 0 ? own.size * 0.6f : smallestSize,
            .hasMarkup = hasMarkup,
            .breaksWords = breaksWords};
}

int Label::CountLines(std::string_view ofText) {
    auto own = Style();
    return TextLayout::CountLines(ofText, own, Box(own));
}

TextLayout& Label::Layout() {
    auto own = Style();
    auto box = Box(own);
    // Called in every frame, so don't copy a text without parameters.
    if (_layout.Set(_parameters.empty() ? std::string_view(PlainText()) : std::string_view(ShownText()), own, box))
        ForEachEffect([&](LetterEffect& effect) { effect.Bend(_layout); });
    return _layout;
}

bool Label::FitsWell() {
    constexpr float Tolerance = 4;
    auto& layout = Layout();
    auto room = Object().Rect().Size(), taken = layout.Bounds().Size();
    float size = Style().size;
    return taken.x <= room.x + Tolerance && taken.y <= std::max(room.y, layout.FontSize() * 1.3f) + Tolerance &&
           (layout.FontSize() == size || layout.FontSize() > size * 0.62f);
}

void Label::OnDraw(DrawList& list, float alpha) {
    bool isPlaying = false;
    ForEachEffect([&](LetterEffect& effect) { isPlaying = isPlaying || effect.IsPlaying(); });
    if (isPlaying) {
        // Animated letters have their own alpha. Ignore the alpha of the label, which may be 0 until the animation ends.
        auto moving = Layout();
        ForEachEffect([&](LetterEffect& effect) { effect.Animate(moving); });
        moving.Draw(list, Place(), colour.WithAlpha(1), alpha);
    } else if (colour.a * alpha > 0) {
        Layout().Draw(list, Place(), colour, alpha);
    }
}

Vector2 Label::PreferredSize() const {
    auto own = FindStyle(style);
    if (size > 0)
        own.size = size;
    // Layout groups call this in every frame, so don't copy a text without parameters.
    return TextLayout::Measure(_parameters.empty() ? std::string_view(PlainText()) : std::string_view(ShownText()), own, hasMarkup);
}

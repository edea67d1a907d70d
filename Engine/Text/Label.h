#pragma once

#include "Engine/Layout/SizedContent.h"
#include "Engine/Scene/Graphic.h"
#include "Engine/Text/TextLayout.h"
#include "Utility/Words.h"

// Shows a text: a term of the game's words, which follows the language, or a text as it is.
class Label : public Graphic, public SizedContent {
public:
    std::string style = "body";  // one of Settings/TextStyles: font, size, colour
    std::string term;            // shown when there is no text
    std::string text;

    float size = 0;  // 0: the style's
    Align align = Align::MiddleCenter;
    bool wraps = true;
    float smallestSize = -1;  // a text too large for its box shrinks down to this; below 0: to six tenths
    Colour backing{0, 0, 0, 0};  // without alpha: the style's
    bool hasMarkup = false;   // never for what other players wrote
    bool breaksWords = false;  // that are wider than the box

    void SetText(std::string_view newText);
    void SetTerm(std::string_view newTerm);
    // Fills "{[name]}" in the text.
    void SetParameter(std::string_view name, std::string_view value);

    TextLayout& Layout();  // laid out now
    void LayOutAgain() { _layout.ForgetMoves(); }  // with all letters in their places, so that they can be bent anew
    std::string ShownText() const;
    // Nothing runs over, and the text didn't have to shrink as far as it may.
    bool FitsWell();
    int CountLines(std::string_view ofText);  // that another text would take here, if it needn't shrink

    void OnDraw(DrawList& list, float alpha) override;
    Vector2 PreferredSize() const override;

private:
    void OnCreated() override;
    template <class F>
    void ForEachEffect(F call);
    TextStyle Style();
    TextBox Box(const TextStyle& own) const;
    const std::string& PlainText() const;  // before its parameters are filled in

    std::vector<Words::Parameter> _parameters;
    TextLayout _layout;
    std::string _lastStyle;
};

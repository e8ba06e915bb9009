/*
 * Edits one line of UTF-8 text at a caret that counts bytes. The keyboard state steers it:
 * OnSelect opens it, typing and keys count only while it is open, and Finish closes it as done or
 * cancelled. Refresh then builds what is shown anew from the text and the caret.
 */
#include "platform/ui/input_field.h"

#include "core/plain_text.h"

namespace Qor::Platform {

static bool IsInsideCharacter(std::string_view text, size_t at) { return at < text.size() && (text[at] & 0xC0) == 0x80; }

// In "aé", 3 bytes long, a step back from 3 passes the second byte of é at 2 and ends at 1.
static size_t Before(std::string_view text, size_t at) {
    if (at > 0) at--;
    while (at > 0 && IsInsideCharacter(text, at)) at--;
    return at;
}

static size_t After(std::string_view text, size_t at) {
    if (at < text.size()) at++;
    while (IsInsideCharacter(text, at)) at++;
    return at;
}

void InputField::SetText(std::string value, bool notify) {
    if (text == value) return;
    text = std::move(value);
    caret = text.size();
    Refresh();
    if (notify) OnChange(text);
}

void InputField::OnSelect() {
    if (!IsInteractable()) return;
    // Cancelling brings this back, even if SetText was called in between.
    before = text;
    caret = text.size();
    keyboard = Keyboard::Open;
    Refresh();
}

void InputField::OnDeselect() { Finish(Keyboard::Done); }

void InputField::OnDisable() {
    Selectable::OnDisable();
    if (keyboard != Keyboard::Open) return;
    // Cancelled before the focus goes: an OnDeselect that came first would finish it as done and
    // keep the text.
    Finish(Keyboard::Cancelled);
    World().The<Input>().Select({});
}

void InputField::Finish(Keyboard result) {
    if (keyboard != Keyboard::Open) return;
    keyboard = result;
    // The caret may now lie past the end, but nothing reads it before OnSelect sets it anew.
    if (result == Keyboard::Cancelled) text = before;
    Refresh();
    if (result == Keyboard::Done) OnEndEdit(text);
}

void InputField::OnText(std::string_view typed) {
    if (keyboard != Keyboard::Open) return;
    std::string line(typed);
    // Unsigned, so that the bytes of longer characters, from 0x80 up, aren't taken for control
    // signs.
    std::erase_if(line, [](unsigned char sign) { return sign < ' ' || sign == 0x7F; });
    text.insert(caret, line);
    caret += line.size();
    Edited();
}

bool InputField::OnKey(Key key) {
    if (keyboard != Keyboard::Open) return false;
    switch (key) {
    case Key::Enter:
    case Key::Back:
        Finish(key == Key::Enter ? Keyboard::Done : Keyboard::Cancelled);
        World().The<Input>().Select({});
        key == Key::Enter ? OnKeyboardDone(text) : OnChange(text);
        return true;
    case Key::Backspace:
    case Key::Delete: {
        size_t from = key == Key::Backspace ? Before(text, caret) : caret, to = key == Key::Backspace ? caret : After(text, caret);
        // At either end of the text the key is still taken, but OnChange stays silent.
        if (from == to) return true;
        text.erase(from, to - from);
        caret = from;
        Edited();
        return true;
    }
    case Key::Left: caret = Before(text, caret); break;
    case Key::Right: caret = After(text, caret); break;
    case Key::Home: caret = 0; break;
    case Key::End: caret = text.size(); break;
    case Key::Space: return true;                                           // arrives with the text
    }
    Refresh();
    return true;
}

void InputField::Edited() {
    Refresh();
    OnChange(text);
}

// Of a long line that end which fits: what is just being written stays in view.
static std::string EndThatFits(std::string_view line, const Text& place) {
    float room = place.Owner().Rect().Size.X;
    auto shown = AsPlainText(line);
    // Without a width there is nothing to fit, and the line stays whole.
    while (room > 0 && !line.empty() && WrittenText(shown, place.Style()).Width() > room) {
        line.remove_prefix(After(line, 0));
        shown = AsPlainText(line);
    }
    return shown;
}

void InputField::Refresh() {
    bool editing = keyboard == Keyboard::Open;
    std::string shown = AsPlainText(text);
    // "abc" with the caret at 1 shows as "a|bc"; only the part up to the caret is shortened.
    if (editing && TextPart) shown = EndThatFits(text.substr(0, caret) + "|", *TextPart) + AsPlainText(text.substr(caret));
    if (TextPart) TextPart->SetText(shown);
    if (Placeholder) Placeholder->SetActive(text.empty() && !editing);
}

}

/*
 * Turns keys and presses into edits of a line of text, and lets a choice be made from a list that
 * opens on demand. Both controls keep the value last announced in told_; until OnCreate fills it,
 * OnFieldChange stops early, and afterwards it decides whether listeners are called. Typing runs
 * from Begin through OnUpdate, which hands events to Insert or Press, to End. Edits set Text, and
 * Show then rewrites Display, in whose characters caret and anchor are counted.
 */
#include "engine/ui/InputField.h"

#include <algorithm>

#include "engine/core/Time.h"

namespace engine {

REGISTER_COMPONENT(InputField)
REGISTER_COMPONENT(Dropdown)

namespace {

/** What is wider than its element gets cut off at the element's edges, and can be moved behind them. */
void PutBehindWindow(SceneObject& object) {
    Element* const element = Element::On(object);
    if (!element || !object.Parent()) return;
    // The window copies the place of the element before that is reset below. The element then
    // fills the window, so its width is the window's, which Scroll relies on.
    SceneObject* const window = SceneObject::Create("Window", object.Parent());
    auto* const frame = window->Add<Element>();
    frame->Anchor = element->Anchor;
    frame->Pivot = element->Pivot;
    frame->Size = element->Size;
    frame->Position = element->Position;
    window->Add<RectMask>();
    window->SetSiblingIndex(object.SiblingIndex());
    object.SetParent(window, KeepPlace::Local);
    element->Anchor = Anchors{{0, 0}, {1, 1}};
    element->Size = {0, 0};
    element->Position = {0, 0};
}

}  // namespace

// ---- InputField

void InputField::OnCreate() {
    if (Display) {
        Display->Literal = true;
        if (&Display->Object() != &Object()) PutBehindWindow(Display->Object());
    }
    connections_ += OnSelected.Subscribe([this] { Begin(); });
    connections_ += OnDeselected.Subscribe([this] { End(); });
    told_ = *Text;
    Show();
}

void InputField::OnDisable() {
    Selectable::OnDisable();
    End();
}

// Selects the whole text, from anchor 0 to a caret behind the last character, so the first letter
// typed replaces it.
void InputField::Begin() {
    isTyping_ = true;
    begun_ = Time::Frame();
    Input::KeepKeys(true);
    anchor_ = 0;
    caret_ = Display ? Display->CharacterCount() : 0;
    Show();
}

void InputField::End() {
    // Disabling and deselecting both lead here; the exchange lets the first do the work, so Ended
    // is not raised twice.
    if (!std::exchange(isTyping_, false)) return;
    Input::KeepKeys(false);
    // A word that the keyboard has not finished counts, too, for who presses a button now.
    if (const std::string unfinished = std::exchange(composition_, {}); !unfinished.empty()) Insert(unfinished);
    Show();
    Ended.Notify(*Text);
}

void InputField::OnFieldChange() {
    Selectable::OnFieldChange();
    if (!told_) return;
    Show();
    // told_ has the new text before listeners run, so one that sets Text again is compared with
    // the present text.
    if (std::exchange(told_, *Text) != *Text) Changed.Notify(*Text);
}

void InputField::SetQuietly(std::string text) {
    // With told_ set first, OnFieldChange finds no difference. Before OnCreate it stays empty, as
    // a value would switch OnFieldChange on too early.
    if (told_) told_ = text;
    Text = std::move(text);
}

void InputField::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    Touched.Notify();
    Element* const element = Display ? Element::On(Display->Object()) : nullptr;
    if (!isTyping_ || !element) return;
    const Vec2 local = Display->Object().ToWorld().Inverse() * event.Position;
    const Rect rect = element->LocalRect();
    // The layout counts from the top left, y down. In a rectangle from -100 to 100 across, a press
    // at -40 is 60 there. Setting both ends drops the selection.
    caret_ = anchor_ = Display->Layout().PositionAt(local.X - rect.Min.X, rect.Max.Y - local.Y);
    Show();
}

void InputField::OnUpdate() {
    // The key that selected this field is not for its text.
    if (!isTyping_ || begun_ == Time::Frame()) return;
    for (const InputEvent& event : std::vector(Input::Events())) {
        if (!isTyping_) return;
        switch (event.What) {
            case InputEvent::Kind::Text:
                // Insert looks up positions in what Display shows, so the unfinished word has to
                // leave it first.
                if (!std::exchange(composition_, {}).empty()) Show();
                Insert(event.Text);
                break;
            case InputEvent::Kind::Composition:
                composition_ = event.Text;
                Show();
                break;
            case InputEvent::Kind::KeyDown:
                Press(event);
                break;
            default:
                break;
        }
    }
    if (Caret && isTyping_) Caret->Object().SetActive(std::fmod(Time::Real() - blinking_, 1.0) < 0.55);
}

void InputField::Insert(std::string_view text) {
    if (!Display) return;
    std::string line(text);
    // Control characters go, so a pasted "a\nb" becomes "ab". Bytes from 0x80 on, parts of longer
    // UTF-8 characters, stay.
    std::erase_if(line, [](unsigned char c) { return c < 0x20 || c == 0x7F; });
    Erase(std::min(caret_, anchor_), std::max(caret_, anchor_));
    const std::string old = *Text;
    const size_t at = Display->Layout().ByteAt(caret_);
    const auto showWith = [&](size_t bytes) { Display->Text = std::string(old).insert(at, line, 0, bytes); };
    showWith(0);
    const int before = Display->CharacterCount();
    showWith(line.size());
    if (IsTooLong()) {
        // Lengths in bytes at which the new text can be cut without splitting a character,
        // gathered while it is shown whole. With MostCharacters 5, "abc" and a pasted "xyz", the
        // cuts 0, 1, 2 and 3 give 3, 4, 5 and 6 characters, so "xy" goes in.
        std::vector<size_t> ends;
        for (int i = 0; i <= Display->CharacterCount() - before; ++i)
            ends.push_back(Display->Layout().ByteAt(caret_ + i) - at);
        const auto fits = [&](size_t bytes) {
            showWith(bytes);
            return !IsTooLong();
        };
        const auto end = std::partition_point(ends.begin(), ends.end(), fits);
        showWith(end == ends.begin() ? 0 : *std::prev(end));
    }
    // Moves by the growth in characters, not bytes, and before Text is set, because that leads to
    // Show, which places the caret.
    caret_ = anchor_ = caret_ + Display->CharacterCount() - before;
    Text = std::string(*Display->Text);
}

bool InputField::IsTooLong() const {
    if (MostCharacters > 0 && Display->CharacterCount() > MostCharacters) return true;
    // Judges the width at the smallest size: with Size 28 and MinSize 14, a preferred width of 300
    // counts as 150.
    const float shrinks = *Display->MinSize > 0 ? *Display->MinSize / *Display->Size : 1;
    return StaysInSight && Display->PreferredWidth() * shrinks > Element::On(Display->Object())->Width();
}

void InputField::Erase(int from, int to) {
    // Backspace at the start asks for -1 to 0, Delete at the end for an empty range; both stop
    // here.
    if (!Display || from >= to || from < 0) return;
    std::string whole = *Text;
    const size_t begin = Display->Layout().ByteAt(from), end = Display->Layout().ByteAt(to);
    whole.erase(begin, end - begin);
    caret_ = anchor_ = from;
    Text = whole;
}

void InputField::Press(const InputEvent& event) {
    const int count = Display ? Display->CharacterCount() : 0;
    const auto go = [&](int position) {
        caret_ = std::clamp(position, 0, count);
        if (!event.Shift) anchor_ = caret_;
    };
    const int low = std::min(caret_, anchor_), high = std::max(caret_, anchor_);
    switch (event.Key) {
        case Key::Left:
            // Without Shift an arrow drops the selection and goes to its edge: with 1 to 4
            // selected, Left goes to 1, Right to 4.
            go(low != high && !event.Shift ? low : caret_ - 1);
            break;
        case Key::Right:
            go(low != high && !event.Shift ? high : caret_ + 1);
            break;
        case Key::Home:
            go(0);
            break;
        case Key::End:
            go(count);
            break;
        case Key::Backspace:
            low == high ? Erase(caret_ - 1, caret_) : Erase(low, high);
            break;
        case Key::Delete:
            low == high ? Erase(caret_, std::min(caret_ + 1, count)) : Erase(low, high);
            break;
        case Key::A:
            if (event.Control) anchor_ = 0, caret_ = count;
            break;
        case Key::Return:
        case Key::Escape:
            return SelectNone();
        default:
            return;
    }
    Show();
}

void InputField::Show() {
    blinking_ = Time::Real();
    if (Placeholder) Placeholder->SetActive(Text->empty() && composition_.empty());
    if (!Display) return;
    // The plain text goes in first, because the count and the byte offset below refer to it,
    // without the unfinished word.
    Display->Text = *Text;
    // While the player types, a longer text moves; at other times dots show that there is more.
    Display->Overflow = isTyping_ ? TextOverflow::Show : TextOverflow::Ellipsis;
    // The text may have become shorter.
    const int count = Display->CharacterCount();
    const int caret = caret_ = std::clamp(caret_, 0, count);
    anchor_ = std::clamp(anchor_, 0, count);
    if (!composition_.empty()) {
        std::string shown = *Text;
        shown.insert(Display->Layout().ByteAt(caret), composition_);
        Display->Text = shown;
    }
    // Comes before the caret is placed, since moving Display changes the ToWorld used below. An
    // idle field returns to its start.
    Scroll(isTyping_ ? caret : 0);
    if (!Caret) return;
    Caret->Object().SetActive(isTyping_);
    const Element* const element = Element::On(Display->Object());
    const TextRect place = Display->Layout().Caret(caret);
    if (element) {
        const Rect rect = element->LocalRect();
        const Vec2 middle{rect.Min.X + place.Left, rect.Max.Y - (place.Top + place.Bottom) / 2};
        Caret->Object().SetPosition({Display->Object().ToWorld() * middle, 0});
    }
}

void InputField::Scroll(int caret) {
    Element* const element = Element::On(Display->Object());
    if (!element || &Display->Object() == &Object()) return;
    TextLayout& layout = Display->Layout();
    const float start = layout.Caret(0).Left, end = layout.Caret(Display->CharacterCount()).Left;
    const float low = std::min(start, end), high = std::max(start, end), width = element->Width();
    const float place = layout.Caret(caret).Left;
    float offset = 0;
    if (high - low > width) {
        // Moves just far enough to bring the caret into the window, then closes gaps at the ends.
        // With width 100, text from 0 to 250, the caret at 180 and no offset yet, the first
        // limits, -180 and -80, give -80; the second, -150 and 0, keep it.
        offset = std::clamp(element->Position->X, -place, width - place);
        offset = std::clamp(offset, width - high, -low);
    }
    element->Position = {offset, 0};
}

// ---- Dropdown

void Dropdown::OnCreate() {
    told_ = *Value;
    if (List) List->SetActive(false);
    connections_ += OnDeselected.Subscribe([this] {
        // The list closes two frames later: a press on an item takes the selection, and must still find the item.
        [](Ref<Dropdown> self) -> Task<> {
            // self is a parameter because it lives in the coroutine across the wait, where a
            // capture would be gone with the lambda. The list stays open if the selected object
            // has this dropdown among its parents.
            co_await WaitFrames(2);
            const auto* const now = self ? Selectable::Current() : nullptr;
            if (self && !(now && now->Object().GetInParents<Dropdown>() == self.Get())) self->Close();
        }(this)
                                      .Forget();
    });
    Show();
}

void Dropdown::OnFieldChange() {
    Selectable::OnFieldChange();
    if (!told_) return;
    Show();
    if (std::exchange(told_, *Value) != *Value) ValueChanged.Notify(*Value);
}

void Dropdown::SetQuietly(int value) {
    if (told_) told_ = value;
    Value = value;
}

void Dropdown::Show() {
    const bool isKnown = *Value >= 0 && *Value < static_cast<int>(Options->size());
    if (Caption) Caption->Text = isKnown ? (*Options)[*Value] : "";
}

void Dropdown::Open() {
    if (!IsUsable() || !List || !Item) return;
    if (!items_.empty()) return Close();
    List->SetActive(true);
    for (int i = 0; i < static_cast<int>(Options->size()); ++i) {
        SceneObject* const item = Instantiate(Item, List.Get());
        items_.push_back(item);
        if (auto* const label = item->GetInChildren<Label>()) label->Text = (*Options)[i];
        auto* const button = item->Get<Button>();
        if (!button) continue;
        connections_ += button->Clicked.Subscribe([this, i] {
            // The list is closed and the selection back on the dropdown before Value changes, so
            // listeners to ValueChanged find it that way.
            Close();
            Select();
            Value = i;
        });
        if (i == *Value) button->Select();
    }
    PlaceList();
}

void Dropdown::PlaceList() {
    Element* const list = Element::On(*List);
    const Element* const own = Element::On(Object());
    const Canvas* const canvas = Canvas::Of(Object());
    if (!list || !own || !canvas) return;
    // Remembered at the first opening and restored at later ones, since the list may have been
    // moved upwards in between.
    if (!listPosition_) listPosition_ = *list->Position;
    list->Position = *listPosition_;
    Layout::RebuildNow(*list);
    const Rect area = list->Bounds(), control = own->Bounds(), screen = Element::On(canvas->Object())->Bounds();
    if (area.Min.Y >= screen.Min.Y) return;
    const float gap = control.Min.Y - area.Max.Y;
    // Above the control the list keeps the gap it had below, unless it would pass the screen's
    // top. With the control from 40 to 80, the list from -70 to 30 and the screen from 0 to 600,
    // the gap is 10 and the bottom 90, so the list moves up by 160.
    const float bottom = std::min(control.Max.Y + gap, screen.Max.Y - area.Height());
    const Vec3 place = List->Position();
    List->SetPosition({place.X, place.Y + bottom - area.Min.Y, place.Z});
}

void Dropdown::Close() {
    for (const auto& item : std::exchange(items_, {})) {
        if (item) item->Destroy();
    }
    if (List) List->SetActive(false);
}

}  // namespace engine

// Events as bytes. A record of words is written as it stands; one with texts as its words, then the texts.
#include "Base/Os/Window/Input.h"
#include "Base/Os/Window/InputQueue.h"
#include "Base/Rtl/ByteCursor.h"

namespace {

// No input method shows more at once; a recording that claims more is damaged.
constexpr uint32_t STRINGS_MAX = 1000;

void WriteText(ByteWriter& writer, const std::u16string& text) {
    writer.Write(static_cast<uint32_t>(text.size()));
    writer.WriteBytes(std::as_bytes(std::span(text)));
}
bool ReadText(ByteCursor& cursor, std::u16string& text) {
    const auto count = cursor.Read<uint32_t>();
    const auto units = count ? cursor.ReadArray<char16_t>(*count) : std::nullopt;
    if (units) text.assign(units->begin(), units->end());
    return units.has_value();
}

void WriteStrings(ByteWriter& writer, const TArray<std::u16string>& strings) {
    writer.Write(static_cast<uint32_t>(strings.Count()));
    for (const std::u16string& string : strings) WriteText(writer, string);
}
bool ReadStrings(ByteCursor& cursor, TArray<std::u16string>& strings) {
    const auto count = cursor.Read<uint32_t>();
    if (!count || *count > STRINGS_MAX) return false;
    for (uint32_t i = 0; i < *count; ++i) {
        if (!ReadText(cursor, strings.Emplace())) return false;
    }
    return true;
}

template <class... Words>
void WriteWords(ByteWriter& writer, const Words&... words) {
    (writer.Write(words), ...);
}
template <class Word>
bool ReadWord(ByteCursor& cursor, Word& word) {
    const auto value = cursor.Read<Word>();
    if (value) word = *value;
    return value.has_value();
}
template <class... Words>
bool ReadWords(ByteCursor& cursor, Words&... words) {
    return (ReadWord(cursor, words) && ...);
}

template <class Record>
void WriteRecord(ByteWriter& writer, const Record& record) {
    if constexpr (!std::is_empty_v<Record>) writer.Write(record);
}
void WriteRecord(ByteWriter& writer, const ImeComposition& r) {
    WriteWords(writer, r.cursor, r.anchor, r.composing, r.wholeSelected);
    WriteText(writer, r.text);
    writer.Write(static_cast<uint32_t>(r.runs.Count()));
    writer.WriteBytes(std::as_bytes(std::span(r.runs)));
}
void WriteRecord(ByteWriter& writer, const ImeCandidates& r) {
    WriteWords(writer, r.vertical, r.count, r.firstLabel, r.selection, r.pageStart, r.pageSize);
    WriteStrings(writer, r.strings);
}
void WriteRecord(ByteWriter& writer, const ImeReading& r) {
    WriteWords(writer, r.horizontal, r.selected);
    WriteStrings(writer, r.strings);
}

template <class Record>
bool ReadRecord(ByteCursor& cursor, Record& record) {
    if constexpr (std::is_empty_v<Record>)
        return true;
    else
        return ReadWord(cursor, record);
}
bool ReadRecord(ByteCursor& cursor, ImeComposition& r) {
    if (!ReadWords(cursor, r.cursor, r.anchor, r.composing, r.wholeSelected)) return false;
    if (!ReadText(cursor, r.text)) return false;
    const auto count = cursor.Read<uint32_t>();
    auto runs = count ? cursor.ReadArray<ImeRun>(*count) : std::nullopt;
    if (!runs) return false;
    r.runs = std::move(*runs);
    const auto isInside = [&](const ImeRun& run) { return run.first <= run.end && run.end <= r.text.size(); };
    return std::max(r.cursor, r.anchor) <= r.text.size() && std::ranges::all_of(r.runs, isInside);
}
bool ReadRecord(ByteCursor& cursor, ImeCandidates& r) {
    return ReadWords(cursor, r.vertical, r.count, r.firstLabel, r.selection, r.pageStart, r.pageSize) &&
           ReadStrings(cursor, r.strings) && r.pageSize <= IME_PAGE_SIZE_MAX &&
           r.strings.Count() <= r.pageSize;
}
bool ReadRecord(ByteCursor& cursor, ImeReading& r) {
    return ReadWords(cursor, r.horizontal, r.selected) && ReadStrings(cursor, r.strings);
}

// What handlers use as an index or a shift.
template <class Record>
bool IsSound(const Record&) {
    return true;
}
bool IsSound(const InputKey& r) { return r.key < KEYS; }
bool IsSound(const InputMouse& r) { return r.button <= BUTTONS && r.buttons < 1u << BUTTONS; }
bool IsSound(const InputWheel& r) { return r.buttons < 1u << BUTTONS; }
bool IsSound(const InputTouch& r) { return r.contact < INPUT_CONTACTS; }
bool IsSound(const InputGamepadButton& r) { return r.button < GAMEPAD_BUTTON_COUNT; }
bool IsSound(const InputGamepadAxis& r) { return r.axis < GAMEPAD_AXIS_COUNT; }

template <class Record>
std::optional<InputEvent> Read(ByteCursor& cursor, TInput<Record> input) {
    Record record;
    if (!ReadRecord(cursor, record) || !IsSound(record)) return {};
    return InputEvent{input.id, std::move(record)};
}

// Tries each kind that there is.
template <class First, class... Rest>
std::optional<InputEvent> ReadOneOf(ByteCursor& cursor, uint8_t id, First first, Rest... rest) {
    if (id == first.id) return Read(cursor, first);
    if constexpr (sizeof...(rest) > 0)
        return ReadOneOf(cursor, id, rest...);
    else
        return {};
}

}  // namespace

void InputWrite(ByteWriter& writer, const InputEvent& event) {
    writer.Write(event.id);
    std::visit([&](const auto& record) { WriteRecord(writer, record); }, event.record);
}

std::optional<InputEvent> InputRead(ByteCursor& cursor) {
    const auto id = cursor.Read<uint8_t>();
    if (!id) return {};
    return ReadOneOf(cursor, *id, INPUT_KEY_DOWN, INPUT_KEY_UP, INPUT_CHAR, INPUT_MOUSE_DOWN, INPUT_MOUSE_UP,
                     INPUT_MOUSE_MOVE, INPUT_MOUSE_DELTA, INPUT_MOUSE_WHEEL, INPUT_MOUSE_LEAVE,
                     INPUT_CURSOR_SHOW, INPUT_TOUCH_DOWN, INPUT_TOUCH_MOVE, INPUT_TOUCH_UP,
                     INPUT_TOUCH_CANCEL, INPUT_GAMEPAD_CONNECTED, INPUT_GAMEPAD_DISCONNECTED,
                     INPUT_GAMEPAD_AXIS, INPUT_GAMEPAD_DOWN, INPUT_GAMEPAD_UP, INPUT_IME_MODE,
                     INPUT_IME_COMPOSITION, INPUT_IME_CARET, INPUT_IME_CHAR, INPUT_IME_CANDIDATES_OPEN,
                     INPUT_IME_CANDIDATES_CHANGE, INPUT_IME_CANDIDATES_CLOSE, INPUT_IME_READING,
                     INPUT_IME_READING_CLOSE, INPUT_WINDOW_SIZE, INPUT_WINDOW_DPI, INPUT_WINDOW_FOCUS,
                     INPUT_WINDOW_CLOSE, INPUT_DEVICE_ERROR, INPUT_DEVICE_RESET);
}

// The queue of all input, which the event loop empties on the first thread:
//
//     while (const std::optional<InputEvent> event = InputPoll())
//         if (const InputKey* key = event->Get(INPUT_KEY_DOWN)) Press(key->key);
//
// Tests and tools put events into the same queue with InputPost, with or without a window.
#pragma once

#include <optional>
#include <variant>

#include "Base/Os/Window/Input.h"

class ByteCursor;
class ByteWriter;

struct InputEvent {
    uint8_t id;
    std::variant<InputNothing, InputFlag, InputKey, InputChar, InputMouse, InputWheel, InputTouch,
                 InputGamepad, InputGamepadButton, InputGamepadAxis, ImeMode, ImeCaret, ImeComposition,
                 ImeCandidates, ImeReading, Coord2u>
        record;

    // Null when the event is of another kind.
    template <class Record>
    const Record* Get(TInput<Record> input) const {
        return id == input.id ? std::get_if<Record>(&record) : nullptr;
    }
};

// Takes the oldest event. The first call after one that gave nothing asks the window system for news, so a
// loop that polls until there is nothing takes exactly what happened until its start.
std::optional<InputEvent> InputPoll();
void InputPostEvent(InputEvent event);
template <class Record>
void InputPost(TInput<Record> input, const std::type_identity_t<Record>& record = {}) {
    InputPostEvent({input.id, record});
}

// An event as a recording holds it: the id, the record's words, then its texts. Reading gives nothing when
// the bytes are cut short or make no sense.
void InputWrite(ByteWriter& writer, const InputEvent& event);
std::optional<InputEvent> InputRead(ByteCursor& cursor);

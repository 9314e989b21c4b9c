#include "Base/Os/Window/Touch.h"

#include <SDL2/SDL_events.h>

#include <algorithm>

#include "Base/Os/Window/Desktop.h"
#include "Base/Os/Window/InputQueue.h"

void CTouch::OnFinger(const SDL_TouchFingerEvent& event) {
    auto finger = std::ranges::find(m_fingers, std::optional<int64_t>(event.fingerId));
    if (finger == m_fingers.end() && event.type == SDL_FINGERDOWN)
        finger = std::ranges::find(m_fingers, false, &std::optional<int64_t>::has_value);
    if (finger == m_fingers.end()) return;

    const InputTouch record = {static_cast<uint32_t>(finger - m_fingers.begin()), event.x, 1 - event.y,
                               event.pressure, m_desktop.GetKeyboard().GetModifiers()};
    if (event.type == SDL_FINGERUP) {
        finger->reset();
        InputPost(INPUT_TOUCH_UP, record);
    } else {
        const bool isNew = !finger->has_value();
        *finger = event.fingerId;
        InputPost(isNew ? INPUT_TOUCH_DOWN : INPUT_TOUCH_MOVE, record);
    }
}

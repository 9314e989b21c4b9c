// Tells a window that waits for a journey when it has come to nothing: the player or his party has cancelled
// it, or the server has refused. On the interactive thread.
//
//     const UiJourneyWatch m_journeys = UiJourneyOnAbandoned([this] { m_journey.End(); });
#pragma once

#include <array>
#include <functional>

#include "Engine/Frame/Msg/FrameMsg.h"

using UiJourneyWatch = std::array<FrameSubscription, 4>;
[[nodiscard]] UiJourneyWatch UiJourneyOnAbandoned(const std::function<void()>& onAbandoned);

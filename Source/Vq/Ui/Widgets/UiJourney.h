// For whoever has asked for a journey, and waits: tells that it has come to nothing. The player or his party
// thought better of it, or the server refused. On the interactive thread.
//
//     const UiJourneyWatch m_journeys = UiJourneyOnAbandoned([this] { m_journey.End(); });
#pragma once

#include <array>
#include <functional>

#include "Engine/Frame/Msg/FrameMsg.h"

using UiJourneyWatch = std::array<FrameSubscription, 4>;
[[nodiscard]] UiJourneyWatch UiJourneyOnAbandoned(const std::function<void()>& onAbandoned);

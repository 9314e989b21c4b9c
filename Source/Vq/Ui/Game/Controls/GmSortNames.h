// The decoded names by which a window sorts what it lists. They may arrive late, and change with the
// language. On the interactive thread.
//
//     CGmSortNames m_names{m_frame, [this] { GmCtlGroupListRefresh(Child(LIST)); }};               a member
//     std::ranges::stable_sort(quests, {}, [&](uint32_t quest) { return m_names.Get(GetName(quest)); });
#pragma once

#include <map>

#include "Engine/Frame/FrameText.h"

class CGmSortNames {
public:
    // `onArrival` is called when a text that Get has returned is another one now.
    CGmSortNames(FrameId frame, std::function<void()> onArrival)
        : m_frame(frame), m_onArrival(std::move(onArrival)) {}

    // Empty until the text has arrived. The view stays valid as long as this object.
    std::u16string_view Get(CodedView name);

private:
    const FrameId m_frame;
    const std::function<void()> m_onArrival;
    bool m_isAsking = false;
    std::map<std::u16string, CFrameText, std::less<>> m_texts;  // by the coded text
};

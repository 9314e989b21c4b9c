// The decoded texts by which a window sorts what it lists. They may come late, and change with the language.
// On the interactive thread.
//
//     CGmSortNames m_names{m_frame, [this] { GmCtlGroupListRefresh(Child(LIST)); }};               a member
//     std::ranges::stable_sort(quests, {}, [&](uint32_t quest) { return m_names.Get(GetName(quest)); });
#pragma once

#include <map>

#include "Engine/Frame/FrameText.h"

class CGmSortNames {
public:
    // `onArrival` comes when an answer of Get has changed since.
    CGmSortNames(FrameId frame, std::function<void()> onArrival)
        : m_frame(frame), m_onArrival(std::move(onArrival)) {}

    // Empty until it has come. It stays as long as this.
    std::u16string_view Get(CodedView name);

private:
    const FrameId m_frame;
    const std::function<void()> m_onArrival;
    bool m_isAsking = false;
    std::map<std::u16string, CFrameText, std::less<>> m_texts;  // by their coded form
};

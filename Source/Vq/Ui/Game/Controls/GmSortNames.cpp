#include "Vq/Ui/Game/Controls/GmSortNames.h"

std::u16string_view CGmSortNames::Get(CodedView name) {
    if (const auto known = m_texts.find(name.GetWords()); known != m_texts.end()) return known->second.Get();
    const auto onChange = [this] {
        if (!m_isAsking) m_onArrival();
    };
    CFrameText& text = m_texts.try_emplace(std::u16string(name.GetWords()), m_frame, onChange).first->second;
    m_isAsking = true;
    text.SetCoded(name);
    m_isAsking = false;
    return text.Get();
}

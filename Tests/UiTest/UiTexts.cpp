#include "Tests/UiTest/UiTexts.h"

#include "Engine/Frame/FrameText.h"
#include "Engine/Gr/Scene/GrModelObject.h"

static std::u16string RemoveMarks(std::u16string_view text) {
    std::u16string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == u'_' && ++i == text.size()) break;
        plain += text[i];
    }
    return plain;
}

CUiTexts::CUiTexts() {
    IFrameSetTextObserver([this](const FrameBuiltText& built) {
        if (built.models.empty()) return;
        m_runs[built.models[0].GetId()] = {
            built.models[0], built.marksAccelerator ? RemoveMarks(built.text) : std::u16string(built.text),
            built.isCut, built.bounds};
    });
}

CUiTexts::~CUiTexts() { IFrameSetTextObserver(nullptr); }

void CUiTexts::Purge() {
    std::erase_if(m_runs,
                  [](const auto& entry) { return HandleGetObject(entry.second.model)->GetRefCount() == 1; });
}

TArray<const CUiTexts::Run*> CUiTexts::GetRuns(const Frame& frame) const {
    TArray<const Run*> runs;
    for (const FrameLayer& layer : frame.content.layers)
        for (const HGrModel& model : layer.models)
            if (const auto found = m_runs.find(model.GetId()); found != m_runs.end())
                runs.Add(&found->second);
    return runs;
}

std::u16string CUiTexts::GetText(const Frame& frame) const {
    std::u16string text;
    for (const Run* run : GetRuns(frame)) text += run->text;
    return text;
}

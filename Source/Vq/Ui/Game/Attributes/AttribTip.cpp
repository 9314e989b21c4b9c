#include "Vq/Ui/Game/Attributes/AttribTip.h"

#include "Vq/Char/Cli/CharCli.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Game/Attributes/Assets.h"

namespace {

class CAttribTip final : public UiTip {
public:
    explicit CAttribTip(const AttribTip& tip) : m_tip(tip) {}

    CodedString GetText() override {
        const CharAttrib attrib = CharCliAttribGet(m_tip.agent, m_tip.attribute);
        const CodedString name(TextEncodeId(ConstAttribGetName(m_tip.attribute)));
        const int32_t rank = attrib.baseValue, level = std::max(attrib.value, 0);
        CodedString text;
        switch (m_tip.about) {
            case ATTRIB_TIP_MEANING:
                text = name;
                TextAppendId(text, TEXT_ID_LINE_BREAK);
                TextAppendId(text, ConstAttribGetDescription(m_tip.attribute));
                break;
            case ATTRIB_TIP_RANK:
                if (level == rank)
                    TextAppendId(text, TEXT_ATTRIB_RANK, rank, name);
                else
                    TextAppendId(text, TEXT_ATTRIB_RANK_CHANGED, rank, level, name);
                break;
            case ATTRIB_TIP_LOWER:
                TextAppendId(text, TEXT_ATTRIB_LOWER, attrib.cost, rank, rank - 1, name);
                if (!MissionCliIsInOutpost() && !MissionCliIsMapLoaded())
                    TextAppendId(text, TEXT_ATTRIB_LOWER_LATER);
                break;
            case ATTRIB_TIP_RAISE: {
                const uint32_t cost = attrib.costIncrease.value_or(0),
                               points = CharCliAttribGetPointsAvail(m_tip.agent);
                TextAppendId(text, TEXT_ATTRIB_RAISE, cost, rank, rank + 1, name);
                if (points < cost) TextAppendId(text, TEXT_ATTRIB_RAISE_LACKS, cost - points);
                break;
            }
        }
        return text;
    }

    bool OnMessage(FrameMsg& msg) override {
        bool isOther = false;
        msg.On(UI_MSG_ATTRIB_POINTS,
               [&](const UiAgentValue& points) { isOther = points.agent == m_tip.agent; });
        msg.On(UI_MSG_ATTRIB_CHANGED, [&](const TUiOfAgent<const CharAttrib*>& change) {
            isOther = change.agent == m_tip.agent && change.value->attribute == m_tip.attribute;
        });
        return isOther;
    }
    TArray<FrameMsgId> GetMessages() override { return {&UI_MSG_ATTRIB_POINTS, &UI_MSG_ATTRIB_CHANGED}; }

private:
    const AttribTip m_tip;
};

}  // namespace

FrameRecipe AttribMakeTip(const AttribTip& tip) {
    return UiTipFactoryProc([tip] { return std::make_unique<CAttribTip>(tip); });
}

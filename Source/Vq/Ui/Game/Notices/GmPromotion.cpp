#include "Vq/Ui/Game/Notices/GmPromotion.h"

#include <variant>

#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Vq/Account/Cli/AccountCli.h"
#include "Vq/Const/ConstTime.h"
#include "Vq/Net/Cli/NetGameClient.h"
#include "Vq/Ui/Controls/UiCtlTip.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Notices/Assets.h"
#include "Vq/Ui/Game/Panels/GmFeature.h"
#include "Vq/Ui/Link/UiLink.h"
#include "Vq/Ui/Msg/UiMsgAccount.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"
#include "Vq/Ui/Screen/UiScreens.h"

namespace {

// One that has been removed, has changed, or reminds of itself.
using Promotion = std::variant<uint32_t, UiPromotion, UiPromotionNotice>;

// The features of accounts that came with an offer. Two of the offers are sold by retailers.
enum : uint32_t { OFFER_FIRST = 78, OFFER_OF_RETAILERS = 79, OFFER_OF_RETAILER = 81, OFFER_LAST = 97 };

uint32_t FindOffer() {
    constexpr uint32_t itemOfOffer = 11;  // an offer's item is its feature minus this
    for (uint32_t offer = OFFER_FIRST; offer <= OFFER_LAST; ++offer)
        if (NetGameClientGetAccountItemCount(offer - itemOfOffer)) return offer;
    return ACCOUNT_FEATURES;
}

class CPromotion final : public CUiPanel {
    enum { TEXT };
    static constexpr uint32_t TIMER_SECOND = 0;
    static constexpr float WIDTH = 400;

public:
    void OnFrameCreate(const Promotion& promotion) {
        m_promotion = promotion;
        m_offer = FindOffer();
        if (const auto* changed = std::get_if<UiPromotion>(&promotion))
            m_secondsLeft = float(changed->secondsLeft);
        if (const auto* notice = std::get_if<UiPromotionNotice>(&promotion))
            m_secondsLeft = float(notice->secondsLeft);
        // Links react to the press, because the text is replaced each second, perhaps during a click.
        AddMarkup(TEXT, CodedView(), {.styles = CTL_TEXTML_STYLE_LINK_ON_PRESS});
        Refresh();
    }

    void Arrange(CFrameMargins& margins) override { margins.Place(Child(TEXT), FRAME_MARGINS_FILL); }
    void OnFrameMeasure(Coord2f, Coord2f& desired) override {
        desired = FrameMeasure(Child(TEXT), {WIDTH, 0});
    }

    void OnFrameTimer(const FrameMsgTimer& timer) override {
        m_secondsLeft = std::max(0.0f, m_secondsLeft - timer.elapsed);
        Refresh();
    }
    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(TEXT, CTL_TEXTML_NOTIFY_LINK, [&] {
            if (m_offer == OFFER_OF_RETAILERS)
                for (const EUrl retailer : {URL_ID_RETAILER_1, URL_ID_RETAILER_2}) UiOpenUrlById(retailer);
            else if (m_offer == OFFER_OF_RETAILER)
                UiOpenUrlById(URL_ID_CHAPTER_RETAILER);
            else
                GoToStore();
        });
    }

private:
    void GoToStore() const {
        FrameBroadcastMsg(UI_MSG_PROMOTION_ACCEPTED, true);
        FrameDestroy(m_frame);
    }

    void Refresh() {
        const uint32_t promotion = GetPromotion();
        const FilePath pictures[] = {ConstAccountGetPromotionPicture(promotion),
                                     ConstAccountGetPromoFileId(m_offer)};
        const CodedView name = TextEncodeId(ConstAccountGetPromotionNameText(promotion, m_offer)),
                        detail = TextEncodeId(ConstAccountGetPromotionDetailText(promotion, m_offer));
        CtlTextMlSetCodedTextImages(Child(TEXT), Describe(name, detail), pictures);
        if (m_secondsLeft > 0) FrameRestartTimer(m_frame, TIMER_SECOND, 1);
    }

    uint32_t GetPromotion() const {
        if (const auto* removed = std::get_if<uint32_t>(&m_promotion)) return *removed;
        if (const auto* changed = std::get_if<UiPromotion>(&m_promotion)) return changed->promotion;
        const UiPromotionNotice& notice = std::get<UiPromotionNotice>(m_promotion);
        const uint32_t current = AccountCliPromotionGetCurrent();
        return notice.isBarred && current < ACCOUNT_PROMOTIONS ? current : notice.promotion;
    }

    CodedView Describe(CodedView name, CodedView detail) const {
        const auto secondsLeft = static_cast<uint32_t>(std::lround(m_secondsLeft));
        if (std::holds_alternative<uint32_t>(m_promotion))
            return AddWayToBuy(TextEncodeId(ConstAccountGetPromoLinkText(m_offer), name, detail), false);
        if (const auto* changed = std::get_if<UiPromotion>(&m_promotion))
            return AddDetail(TextEncodeId(ConstAccountGetPromoTitleText(m_offer), name,
                                          ConstTimeFormatDate(TimeSecondsToFileTime(changed->endTime)),
                                          ConstTimeFormatHoursMinutes(secondsLeft)),
                             detail);
        if (std::get<UiPromotionNotice>(m_promotion).isBarred)
            return TextEncodeId(TEXT_PROMO_BARRED, name, detail);
        return AddDetail(
            TextEncodeId(ConstAccountGetPromoBodyText(m_offer), name,
                         secondsLeft < 60 ? ConstTimeFormatElapsedDesc({TIME_UNIT_SECOND, secondsLeft})
                                          : ConstTimeFormatHoursMinutes(secondsLeft)),
            detail);
    }
    CodedView AddDetail(CodedView text, CodedView detail) const {
        return m_offer == OFFER_FIRST ? text
                                      : AddWayToBuy(TextConcatId(text, TEXT_PROMO_DETAIL, detail), true);
    }
    CodedView AddWayToBuy(CodedView text, bool isInStore) const {
        if (m_offer == OFFER_OF_RETAILERS) return TextConcatId(text, TEXT_PROMO_TO_RETAILERS);
        if (m_offer == OFFER_OF_RETAILER) return TextConcatId(text, TEXT_PROMO_TO_RETAILER);
        return isInStore && UiScreensGet().isStoreOpen ? TextConcatId(text, TEXT_PROMO_TO_STORE) : text;
    }

    Promotion m_promotion;
    uint32_t m_offer = ACCOUNT_FEATURES;
    float m_secondsLeft = 0;
};
constinit const TFrameProc<Promotion> GmPromotionProc = FrameProcOf<CPromotion>("GmPromotion");

// The end of a promotion is a modal window; other notices stand in a corner.
void OnPromotion(IGmView& view, const Promotion& promotion) {
    constexpr uint32_t styles = FRAME_STYLE_POPUP | FRAME_STYLE_MEASURED;
    constexpr Coord2f size = {350, 128};
    const bool isOver = std::holds_alternative<uint32_t>(promotion),
               isNew = !view.children.Has(CONTROL_PROMOTION);
    const FrameId frame = view.children.Replace(CONTROL_PROMOTION, GmPromotionProc(promotion),
                                                {isOver ? styles | FRAME_STYLE_MODAL : styles});
    FrameSetMouseFlags(frame, FRAME_MOUSE_FLAGS_DEFAULT, 0);
    FrameAddClass(frame, UiCtlHintProc().WithFlags(isOver ? UI_CTL_HINT_NOTICE
                                                          : UI_CTL_HINT_NOTICE | UI_CTL_HINT_CLOSE));
    if (isNew) FrameFadeOpacity(frame, 0, 1, 0.5f, FRAME_FADE_FROM_SOURCE);
    const Coord2f screen = FrameGetScreenSize();
    FrameSetPos(frame, isOver ? (screen - size) * 0.5f : Coord2f{25, screen.y - size.y - 70});
}

}  // namespace

void GmPromotionJoin(IGmView& view) {
    const auto onPromotion = [&](const Promotion& promotion) { OnPromotion(view, promotion); };
    view.On(UI_MSG_PROMOTION_REMOVED, onPromotion);
    view.On(UI_MSG_PROMOTION_CHANGED, onPromotion);
    view.On(UI_MSG_PROMOTION_NOTICE, onPromotion);
}

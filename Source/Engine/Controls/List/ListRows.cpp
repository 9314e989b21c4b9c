#include "Engine/Controls/List/ListRows.h"

#include "Engine/Frame/Layout/FrameRect.h"
#include "Engine/Gr/Scene/GrTransform.h"

constexpr float DIVIDER_HEIGHT = 3;
constexpr uint32_t COLOR_DIVIDER = 0xFF000000;

void ListInvalidate(FrameId list) {
    FrameInvalidateLayout(list);
    CtlInvalidate(list);
}

CListCell::CListCell(FrameId list)
    : m_list(list),
      m_text(
          list, [] {},
          [this](bool) {
              m_hasText = true;
              ForgetSize();
              ListInvalidate(m_list);
          }) {}

void CListCell::Set(const CtlListItem& item) {
    if (item.flags) m_content.flags = *item.flags;
    if (item.images) m_content.images = *item.images;
    if (item.param) m_content.param = *item.param;
    if (item.data) m_content.data = *item.data;
    m_content.look = item.look;
    ForgetSize();
    if (!item.text) return;
    m_hasText |= item.text->IsEmpty();
    m_text.SetCoded(*item.text);
}

CtlListContent CListCell::Get() const {
    CtlListContent content = m_content;
    content.text = m_text.Get();
    return content;
}

bool CListCell::Matches(const CtlListKey& key) const {
    const auto agrees = [](const auto& wanted, const auto& own) { return !wanted || *wanted == own; };
    const CtlListItem& item = key.item;
    return (!item.text || CodedView(*item.text) == m_text.GetCoded()) &&
           agrees(item.flags, m_content.flags) && agrees(item.images, m_content.images) &&
           agrees(item.param, m_content.param) && agrees(item.look, m_content.look) &&
           (!key.matchesData || key.matchesData(m_content.data));
}

uint32_t CListCell::GetLayoutFlags() const {
    return m_content.flags & CtlListItem::FLAG_SINGLE_LINE ? uint32_t{FRAME_TEXT_SINGLE_LINE} : 0;
}

Coord2f CListCell::GetPen() const {
    return {static_cast<float>(m_content.images.Count()) * FrameGetFontHeight(m_list), 0};
}

Coord2f CListCell::Measure(CtlListCell place, Coord2f available) {
    const uint32_t epoch = FrameGetLayoutEpoch();
    if (m_measured && m_measured->available == available && m_measured->epoch == epoch)
        return m_measured->size;
    Coord2f size = {0, DIVIDER_HEIGHT};
    if (FrameTestStyles(m_list, CTL_LIST_STYLE_OWNER_DRAW)) {
        size = FrameNotify(m_list, CTL_LIST_NOTIFY_MEASURE_CELL, {place, available});
    } else if (m_hasText) {
        Coord2f pen = GetPen();
        size = FrameMeasureText(m_list, m_text.Get(), {0, 0, available.x, available.y}, {GetLayoutFlags()},
                                {.pen = &pen});
        size = {std::max(size.x, GetPen().x), std::max(size.y, FrameGetFontHeight(m_list))};
    }
    m_measured = {available, epoch, size};
    return size;
}

void CListCell::Draw(CtlListCell place, const RectF& rect, bool isSelected,
                     const HFrameImageList& images) const {
    if (FrameTestStyles(m_list, CTL_LIST_STYLE_OWNER_DRAW)) {
        const TArray<HGrModel> models =
            FrameNotify(m_list, CTL_LIST_NOTIFY_DRAW_CELL,
                        {place, {0, 0, rect.Width(), rect.Height()}, {rect.x0, rect.y0}});
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        const CGrTransformScope scope(GR_TRANSFORM_WORLD);
        GrTransformTranslate(GR_TRANSFORM_WORLD, {rect.x0, rect.y0, 0});
        for (const HGrModel& model : models)
            if (model) GrModelSetTransform(model, 0);
        return;
    }
    if (!m_hasText) {
        FrameAddColor(m_list, {rect.x0, rect.y0 + 1, rect.x1, rect.y0 + 2}, COLOR_DIVIDER,
                      FRAME_CONTENT_TEXT);
        return;
    }

    Coord2f pen = GetPen();
    if (const std::optional<CtlListLook>& look = m_content.look) {
        CtlAddText(m_list, {m_text.Get(), rect, GetLayoutFlags(), look->fontFlags, {.pen = &pen}},
                   look->color);
    } else {
        const CtlTextRequestMsg& message = isSelected     ? CTL_LIST_MSG_DRAW_SELECTED_TEXT
                                           : IsDisabled() ? CTL_LIST_MSG_DRAW_GREYED_TEXT
                                                          : CTL_LIST_MSG_DRAW_TEXT;
        FrameSendMsg(m_list, message, {m_text.Get(), rect, GetLayoutFlags(), 0, {.pen = &pen}});
    }

    const float side = FrameGetFontHeight(m_list);
    float x = rect.x0;
    for (const uint32_t image : m_content.images) {
        if (!images || x + side > rect.x1) break;
        FrameAddImage(m_list, {x, rect.y1 - side, x + side, rect.y1}, images, image, FRAME_CONTENT_TEXT);
        x += side;
    }
}

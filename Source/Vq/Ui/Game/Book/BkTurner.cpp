#include "Vq/Ui/Game/Book/BkTurner.h"

#include "Base/Rtl/Math.h"

namespace {

constexpr float TURNER_WIDTH = CBkTurner::SIZE.x, TURNER_HEIGHT = CBkTurner::SIZE.y,
                CORNER = CBkTurner::CORNER;
constexpr float PULL_SECONDS = 0.15f, TURN_SECONDS = 0.1f;
constexpr uint32_t SLOW_MS = 1000, CORNERS = 4;

// The four corners, then the two halves. Elements with an odd index turn forward.
constexpr RectF ELEMENTS[] = {{0, 0, CORNER, CORNER},
                              {TURNER_WIDTH - CORNER, 0, TURNER_WIDTH, CORNER},
                              {0, TURNER_HEIGHT - CORNER, CORNER, TURNER_HEIGHT},
                              {TURNER_WIDTH - CORNER, TURNER_HEIGHT - CORNER, TURNER_WIDTH, TURNER_HEIGHT},
                              {0, 0, TURNER_WIDTH / 2, TURNER_HEIGHT},
                              {TURNER_WIDTH / 2, 0, TURNER_WIDTH, TURNER_HEIGHT}};

std::optional<uint32_t> FindElement(Coord2f point) {
    for (uint32_t i = 0; i < std::size(ELEMENTS); ++i)
        if (MathRectContains(ELEMENTS[i], point)) return i;
    return {};
}

// The fold's first and last place.
constexpr float GetStart(EBkDirection direction) { return direction == BOOK_FORWARD ? TURNER_WIDTH : 0; }
constexpr float GetEnd(EBkDirection direction) { return TURNER_WIDTH - GetStart(direction); }

}  // namespace

void CBkTurner::Open(uint32_t pageCount, uint32_t page) {
    ASSERT(page < pageCount);
    m_pageCount = pageCount;
    m_front = m_target = page;
    m_next.reset();
    m_hold.reset();
    m_fold = {TURN_SECONDS, 0, 0, 0};
}

void CBkTurner::TurnTo(uint32_t page) {
    constexpr uint32_t shown = 3;
    ASSERT(page < m_pageCount);
    if (page > m_front + shown) Open(m_pageCount, page - shown);
    if (page + shown < m_front) Open(m_pageCount, page + shown);
    Go(page);
}

void CBkTurner::Go(uint32_t page) {
    const uint32_t distance = page > m_front ? page - m_front : m_front - page;
    m_soundsEachPage = distance < 3;
    m_play(m_soundsEachPage ? BOOK_SOUND_PAGE : BOOK_SOUND_RIFFLE);
    m_hold.reset();
    m_target = page;
    m_fold.smoothTime = TURN_SECONDS;
    if (!distance) return TurnBack();
    const EBkDirection direction = page > m_front ? BOOK_FORWARD : BOOK_BACKWARD;
    // A page that is turning already goes on from its present place.
    const float fold = m_next ? m_fold.value : GetStart(direction);
    Begin(direction);
    m_fold.value = fold;
}

void CBkTurner::Begin(EBkDirection direction) {
    m_direction = direction;
    m_next = direction == BOOK_FORWARD ? m_front + 1 : m_front - 1;
    m_fold.value = GetStart(direction);
    m_fold.target = GetEnd(direction);
}

void CBkTurner::TurnBack() { m_fold.target = GetStart(m_direction); }

void CBkTurner::Step(float seconds) {
    if (!m_next) return;
    m_fold.Step(seconds);
    if (std::abs(m_fold.value - m_fold.target) < 1) m_fold.value = m_fold.target;
    if (m_hold || m_fold.value != m_fold.target) return;
    if (m_target == m_front) return m_next.reset();  // the page has fallen back
    m_front = *m_next;
    if (m_front == m_target) return m_next.reset();
    Begin(m_target > m_front ? BOOK_FORWARD : BOOK_BACKWARD);
    if (m_soundsEachPage) m_play(BOOK_SOUND_PAGE);
}

void CBkTurner::Press(Coord2f point, uint32_t timeMs) {
    const std::optional<uint32_t> element = FindElement(point);
    if (!element || m_target != m_front) return;
    const EBkDirection direction = *element % 2 ? BOOK_FORWARD : BOOK_BACKWARD;
    if (m_front == (direction == BOOK_FORWARD ? m_pageCount - 1 : 0)) return;
    Begin(direction);
    m_hold = {*element, timeMs};
    m_fold.smoothTime = PULL_SECONDS;
    Pull(point);
}

void CBkTurner::Pull(Coord2f point) {
    if (m_hold) m_fold.target = std::clamp(point.x, 0.0f, TURNER_WIDTH);
}

void CBkTurner::LetGo() {
    if (std::exchange(m_hold, std::nullopt)) TurnBack();
}

void CBkTurner::Release(Coord2f point, uint32_t timeMs) {
    if (!m_hold) return;
    constexpr float forwardBelow = 0.65f * TURNER_WIDTH, backwardAbove = 0.35f * TURNER_WIDTH;
    const Hold hold = *std::exchange(m_hold, std::nullopt);
    const bool isForward = m_direction == BOOK_FORWARD,
               isCornerClick = hold.element < CORNERS && FindElement(point) == hold.element,
               turns = isCornerClick || (isForward ? point.x < forwardBelow : point.x > backwardAbove);
    if (turns) m_target = *m_next;
    m_fold.target = turns ? GetEnd(m_direction) : GetStart(m_direction);
    m_play(turns && timeMs - hold.timeMs < SLOW_MS ? BOOK_SOUND_PAGE : BOOK_SOUND_LAY);
}

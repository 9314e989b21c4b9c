// How the pages of a book turn: one spread lies open, and the fold of the next one moves from one edge of the
// book to the other. This class works with points and seconds alone, without frames.
//
//     turner.Press(mouse.point, TimeGetMs());               the player takes hold of a page
//     turner.TurnTo(9);                                      turns several, one after the other
//     turner.Step(update.seconds);
//     sheet.Show(turner.GetNext(), turner.GetFold());
#pragma once

#include <functional>
#include <optional>

#include "Base/Rtl/Math.h"

enum EBkDirection : uint8_t { BOOK_BACKWARD, BOOK_FORWARD };
enum EBkSound : uint8_t { BOOK_SOUND_PAGE, BOOK_SOUND_RIFFLE, BOOK_SOUND_LAY };

class CBkTurner {
public:
    static constexpr Coord2f SIZE = {512, 450};
    static constexpr float CORNER = 64;

    explicit CBkTurner(std::function<void(EBkSound)> play) : m_play(std::move(play)) {}

    // Opens the page without turning.
    void Open(uint32_t pageCount, uint32_t page);
    // For a jump over more than three pages, only the last three turn.
    void TurnTo(uint32_t page);
    void Step(float seconds);

    // The player pulls a page by a corner or by its half. Ignored while pages turn by themselves.
    void Press(Coord2f point, uint32_t timeMs);
    void Pull(Coord2f point);
    void Release(Coord2f point, uint32_t timeMs);
    void LetGo();  // the page falls back

    uint32_t GetFront() const { return m_front; }
    // The page that is being revealed; none at rest.
    std::optional<uint32_t> GetNext() const { return m_next; }
    EBkDirection GetDirection() const { return m_direction; }
    float GetFold() const { return m_fold.value; }  // from the left edge

private:
    void Go(uint32_t page);
    void Begin(EBkDirection direction);
    void TurnBack();

    const std::function<void(EBkSound)> m_play;
    TSpringDamp<float> m_fold = {0.15f, 0, 0, 0};
    uint32_t m_pageCount = 1, m_front = 0, m_target = 0;
    std::optional<uint32_t> m_next;
    EBkDirection m_direction = BOOK_FORWARD;
    bool m_soundsEachPage = false;

    struct Hold {
        uint32_t element;
        uint32_t timeMs;
    };
    std::optional<Hold> m_hold;
};

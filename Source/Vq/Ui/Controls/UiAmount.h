// An amount of gold or things that the player types, as a member of the window with its boxes. It is what the
// boxes show: what he types stays as typed. What is too much is marked, and mustn't be confirmed until it is
// changed. On the interactive thread.
//
//     m_amount.AddBox({EDIT, SPINNER, u"EditValue", u"Spinner"});
//     m_amount.SetMax(ItemCliGetQuantity(item));
//
//     void OnFrameNotify(FrameNotifyMsg& notify) override {
//         if (m_amount.Take(notify)) FrameEnable(Child(OK), m_amount.IsValid());
//     }
//     CUiAmount m_amount{m_frame, 1};
#pragma once

#include "Engine/Frame/FrameNotify.h"

struct UiAmountBox {
    uint32_t edit, spinner;                     // child codes
    std::u16string_view editName, spinnerName;  // for a form
    uint32_t worth = 1;
};

// Marks the digits of an edit box for an amount.
void UiAmountMark(FrameId edit, bool isTooMuch);

class CUiAmount {
public:
    explicit CUiAmount(FrameId window, uint32_t min = 0) : m_window(window), m_min(min) {}

    // Creates an edit box with arrows. The box of the greatest worth comes first.
    void AddBox(const UiAmountBox& box);
    // Returns whether the player has changed the amount.
    bool Take(const FrameNotifyMsg& notify);

    void Set(uint32_t amount);
    void SetMin(uint32_t min) { m_min = min; }
    void SetMax(uint32_t max);

    uint32_t Get() const;  // also when it isn't valid
    uint32_t GetMin() const { return m_min; }
    uint32_t GetMax() const { return m_max; }
    bool IsTooMuch() const { return Get() > m_max; }
    bool IsValid() const { return Get() >= m_min && !IsTooMuch(); }

private:
    FrameId GetEdit(const UiAmountBox& box) const;
    void Step(int64_t change);
    void Mark() const;

    const FrameId m_window;
    TArray<UiAmountBox> m_boxes;
    uint32_t m_min, m_max = 0;
};

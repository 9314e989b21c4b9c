// The base of the pages that are tables of settings. It makes and lays out the controls, hands the player's
// changes to the rows, and shows the rows' values again whenever anything may have changed them.
//
//     class CSoundPage final : public COptPage {
//     public:
//         void OnFrameCreate() { Build({OptHeading(TEXT_SOUND), OptSlider(...)}); }
//     };
#pragma once

#include "Engine/Controls/CtlLayout.h"
#include "Vq/Ui/Options/OptRow.h"

class COptPage : public CtlInstance {
public:
    void BuildLayout(Ui::CLayout& layout) override;
    void OnFrameMeasure(Coord2f available, Coord2f& desired) override;
    void OnFrameNotify(FrameNotifyMsg& notify) override;
    void OnFrameTimer(const FrameMsgTimer&) override;
    void OnMessage(FrameMsg& msg) override;

protected:
    // The child codes from here on are the page's own.
    static constexpr uint32_t FIRST_FREE_CODE = 0x1000;

    // Once. The labels before lists and sliders take at least that width.
    void Build(std::vector<OptRow> rows, float leastLabelWidth = 0);
    // However often it is called, the rows are read and laid out once, in the next step.
    void RefreshSoon();

private:
    enum EPart : uint32_t { CONTROL, LABEL, LOW_END, HIGH_END, READING, PARTS };
    struct Row : OptRow {
        OptChoices shownChoices = {};
        CodedString shownReading = {};
        bool isHeld = false;
    };

    static uint32_t GetCode(size_t row, EPart part) { return static_cast<uint32_t>(row) * PARTS + part; }
    void CreateRow(size_t index);
    void Refresh();
    void RefreshRow(size_t index);
    float MeasureLabels() const;
    void AddRow(Ui::CLayout& layout, size_t index, ECtlPlace x) const;

    std::vector<Row> m_rows;
    float m_leastLabelWidth = 0, m_labelWidth = 0;
};

// The base of pages that are tables of settings (OptRow.h). It creates and lays out the controls, passes the
// player's changes to the rows, and refreshes the shown values whenever they may have changed.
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
    // Derived pages number their own children from here.
    static constexpr uint32_t FIRST_FREE_CODE = 0x1000;

    struct Look {
        float headingGap = 3, gap = 3;  // below the heading, and between rows
        float labelledGap = 0;          // between rows with a label before a list or slider
        // Such a label is as wide as the widest text and this.
        float labelGap = 10, leastLabelWidth = 0;
        float margin = 0;       // around the rows with such labels
        float sliderWidth = 0;  // behind them; 0: what the texts leave
        bool hasGoldLabels = false;
    };
    Look m_look;  // as it is when Build() is called

    // Call it once.
    void Build(std::vector<OptRow> rows);
    // Reads the rows' values and lays them out in the next step, once for any number of calls.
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
    float GetGap(const OptRow& above, const OptRow& row) const;
    float MeasureLabels() const;
    void AddRow(Ui::CLayout& layout, size_t index, ECtlPlace x) const;

    std::vector<Row> m_rows;
    float m_labelWidth = 0;
};

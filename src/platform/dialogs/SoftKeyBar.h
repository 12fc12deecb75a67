// The four keys at the lower edge of the screen. With more records than keys the fourth is "More" and turns the page.
#pragma once
#include <QWidget>
#include <array>
#include <vector>
#include "BaseDialog.h"

class CSoftKeyBar : public QWidget {
public:
    explicit CSoftKeyBar(QWidget* parent);

    // Shows the keys of a screen, or of a message box over it. The page behind "More" stays while its keys do the same.
    void ShowKeys(const std::vector<CSoftKeyBarData>& keys, const CBaseDialog* screen, bool isForBox = false);
    bool Press(int place);                      // runs the record of the key; false when there is none
    bool IsFirstPage() const { return m_current.first == 0; }   // not one behind "More"
    bool ReturnToFirstPage();                   // false if it is already shown
    QString Action(int place) const;            // of the record; "" without one

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    struct Shown {
        std::vector<CSoftKeyBarData> keys;
        size_t first = 0;                       // index of the record on the first key
        const CBaseDialog* screen = nullptr;    // may have been deleted
    };
    bool HasPages() const { return m_current.keys.size() > m_buttons.size(); }
    bool HasSameKeys(const std::vector<CSoftKeyBarData>& keys) const;
    void DrawKey(int place);

    std::array<qSoftButton*, 4> m_buttons;
    // The visible keys, and the hidden ones: those of the screen below a box, or of the last box.
    Shown m_current, m_covered;
    bool m_isForBox = false;
    std::string m_recorded;
};

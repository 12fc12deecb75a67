// The four keys at the lower edge of the screen. With more records than keys the fourth is "More" and turns the page.
#pragma once
#include <QWidget>
#include <array>
#include <vector>
#include "BaseDialog.h"
#include "Hand.h"

class CSoftKeyBar : public QWidget {
public:
    explicit CSoftKeyBar(QWidget* parent);

    void ShowKeys(const std::vector<CSoftKeyBarData>& keys);    // the same actions again keep the page
    bool Press(int place);                      // runs the record of the key; false when there is none
    bool ShowFirst();                           // behind "More"; false when they are there
    QString Action(int place) const;            // of the record; "" without one
    const CPlace& Place(int place) const { return m_places[place]; }

protected:
    void paintEvent(QPaintEvent* event) override;

private:
    bool HasPages() const { return m_keys.size() > m_buttons.size(); }
    bool IsSamePage(const std::vector<CSoftKeyBarData>& keys) const;
    void DrawPage();
    void DrawKey(int place);

    std::array<qSoftButton*, 4> m_buttons;
    std::array<CPlace, 4> m_places;
    std::vector<CSoftKeyBarData> m_keys;
    size_t m_first = 0;                         // record of the first key
    std::string m_recorded;
};

// Placeholder for a page without a class of its own: shows its name, its mode and the key "Back".
#pragma once
#include "BaseDialog.h"

class QLabel;

class CPlainPage : public CBaseDialog {
public:
    CPlainPage();
    static CBaseDialog* CreateInstance() { return new CPlainPage; }

    void SetData(void* data) override;          // a SubMenuData
    bool OnAction(const QString& action) override;
    bool eventFilter(QObject* object, QEvent* event) override;

protected:
    void ShowText(const QString& text);

private:
    QLabel* m_text;
};

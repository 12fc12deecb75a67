#include "StyleUI.h"
#include "UIKernel.h"

void CUITheme::LoadTheme(const std::string&) {}
void myPxCache::RegisterImage(int, QString) {}

CUITheme* GetThemeManager()
{
    static CUITheme theme;
    return &theme;
}

QFont MakeUIFont(int pointSize, int weight)
{
    QFont font;
    font.setFamilies({"Open Sans", "Noto Sans", "DejaVu Sans", "sans-serif"});
    font.setPointSize(pointSize);
    font.setBold(weight >= 75);
    return font;
}

void SetComboBoxStyle(QComboBox* box) { box->setFont(MakeUIFont(16, 50)); }
void SetLineEditStyle(QLineEdit* edit) { edit->setFont(MakeUIFont(16, 50)); }

void setFontStyle(int pointSize, int weight, QWidget* widget, bool)
{
    widget->setFont(MakeUIFont(pointSize, weight));
}

void SetWgtFontColor(QWidget* widget, FONT_TYPE, Qt::GlobalColor color)
{
    const QColor text = color == Qt::color0 ? THEME_COLOR : QColor(color);
    QPalette palette = widget->palette();
    palette.setColor(QPalette::WindowText, text);
    palette.setColor(QPalette::Text, text);
    widget->setPalette(palette);
}

bool isChildOf(QObject* object, QObject* parent)
{
    while (object && object != parent)
        object = object->parent();
    return object && parent;
}

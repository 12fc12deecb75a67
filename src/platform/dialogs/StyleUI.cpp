#include "StyleUI.h"
#include <map>
#include "UIKernel.h"

void CUITheme::LoadTheme(const std::string&) {}

static std::map<int, std::string> g_images;

void myPxCache::RegisterImage(int id, QString path) { g_images[id] = path.toStdString(); }
std::string myPxCache::Image(int id) { return g_images[id]; }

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

QFont FittingFont(const QString& text, QSize place, int largest)
{
    constexpr int kSmallest = 10;
    for (int size = largest; size > kSmallest; size -= 2) {
        const QFont font = MakeUIFont(size, 50);
        const QSize needed = QFontMetrics(font).boundingRect(0, 0, place.width(), 0, Qt::TextWordWrap, text).size();
        if (needed.width() <= place.width() && needed.height() <= place.height())
            return font;
    }
    return MakeUIFont(kSmallest, 50);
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

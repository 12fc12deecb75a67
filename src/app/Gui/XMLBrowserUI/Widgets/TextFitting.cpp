/*
 * Fits texts into a pixel width and items into pages. Texts are measured with the caller's font
 * metrics, and a binary search finds how much of a text fits; that part is then cut at a blank,
 * cut anywhere or followed by dots. Long words can instead be given invisible break points for a
 * wrapping label. The functions keep no state between calls.
 */
#include "TextFitting.h"
#include <QFontMetrics>
#include <QLabel>

// Returns how many characters at the beginning of the text fit the width.
static int FittingLength(const QString& text, const QFontMetrics& fm, int width)
{
    // The first "fits" characters always fit and the first "tooLong" never do; the loop closes the
    // gap to one. With 5 characters of which 3 fit, it goes 0/6, 3/6, 3/4 and returns 3.
    int fits = 0, tooLong = int(text.size()) + 1;
    while (tooLong - fits > 1) {
        const int middle = (fits + tooLong) / 2;
        (fm.horizontalAdvance(text, middle) <= width ? fits : tooLong) = middle;
    }
    return fits;
}

QString cutTextForWidth(const QString& text, const QFontMetrics& fm, int width, bool anywhere)
{
    if (text.isEmpty() || width <= 0 || fm.horizontalAdvance(text) <= width)
        return text;
    // At least one character is kept, even when the width is too small for it.
    const QString beginning = text.left(std::max(1, FittingLength(text, fm, width)));
    if (anywhere)
        return beginning;
    // If 7 characters of "hello world" fit, the last blank is at 5 and "hello" remains. Without a
    // blank in the fitting part the whole first word is returned, though it is too wide; a text
    // with no blank at all comes back complete, since left(-1) keeps everything.
    const qsizetype lastBlank = beginning.lastIndexOf(' ');
    return text.left(lastBlank >= 0 ? lastBlank : text.indexOf(' '));
}

QString breakLongWords(const QString& text, const QFontMetrics& fm, int width)
{
    QStringList words = text.split(' ');
    for (QString& word : words)
        if (fm.horizontalAdvance(word) > width)
            for (qsizetype at = word.size() - 1; at > 0; --at)
                if (!word[at].isLowSurrogate())
                    word.insert(at, kZeroWidthSpace);
    return words.join(' ');
}

QString replaceTextByWidth(const QString& text, int width, const QFontMetrics& fm)
{
    constexpr char kDots[] = "...";
    const int room = width - fm.horizontalAdvance(kDots);
    // When not even the dots fit, the text is returned uncut.
    if (text.isEmpty() || fm.horizontalAdvance(text) <= width || room <= 0)
        return text;
    return text.left(FittingLength(text, fm, room)) + kDots;
}

QString replaceLabelText(const QString& text, QLabel* label)
{
    if (!label || text.isEmpty() || label->wordWrap())
        return text;
    return replaceTextByWidth(text, label->contentsRect().width(), QFontMetrics(label->font()));
}

// Appends the number of items of each page and returns the size of the vector, so it has to come
// in empty. Heights 40, 40, 40 on a page of 100 give {2, 1} and the result 2.
int GetSumPage(int pageHeight, const std::vector<int>& heights, std::vector<int>& itemsPerPage)
{
    int used = 0, count = 0;
    for (const int height : heights) {
        // The count check gives an item taller than the page a page of its own instead of an empty
        // page before it.
        if (count > 0 && used + height > pageHeight) {
            itemsPerPage.push_back(count);
            used = count = 0;
        }
        used += height;
        ++count;
    }
    if (count > 0)
        itemsPerPage.push_back(count);
    return heights.empty() ? 0 : int(itemsPerPage.size());
}

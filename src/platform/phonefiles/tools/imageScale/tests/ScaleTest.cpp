#include "Scale.h"
#include <QFile>
#include <QImage>
#include <QImageReader>
#include <gtest/gtest.h>

static void Paint(const char* file, int width, int height)
{
    QImage image(width, height, QImage::Format_RGB32);
    image.fill(Qt::darkCyan);
    ASSERT_TRUE(image.save(file));
}

TEST(Scale, Scales_pictures_to_fit_and_writes_the_requested_format)
{
    const struct {
        const char* source;
        int width, height;
        const char* target;
        QSize size;
        const char* format;
    } cases[] = {
        {"a.png", 100, 50, "b.jpg", {100, 50}, "jpeg"},
        {"a.png", 100, 100, "c.tmp", {100, 50}, "png"},         // names no format: that of the source
        {"a.png", 1000, 1000, "a.png", {200, 100}, "png"},      // never enlarged; replaces its source
        {"a.png", 20, 1000, "a.png", {20, 10}, "png"},
        {"dot.gif", 20, 20, "dot.gif", {1, 1}, "png"},          // GIF cannot be written
    };
    Paint("a.png", 200, 100);
    QFile dot("dot.gif");
    ASSERT_TRUE(dot.open(QIODevice::WriteOnly));
    dot.write(QByteArray::fromBase64("R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7"));
    dot.close();
    for (const auto& c : cases) {
        EXPECT_EQ(Scale(c.source, c.width, c.height, c.target, 1 << 20), SCALE_DONE) << c.target;
        QImageReader result(c.target);
        result.setDecideFormatFromContent(true);
        EXPECT_EQ(result.size(), c.size) << c.target;
        EXPECT_EQ(result.format(), c.format) << c.target;
    }
}

TEST(Scale, Leaves_the_target_unchanged_when_it_fails)
{
    Paint("kept.png", 10, 10);
    QFile text("text.png");
    ASSERT_TRUE(text.open(QIODevice::WriteOnly) && text.write("no picture") > 0);
    text.close();
    EXPECT_EQ(Scale("text.png", 5, 5, "kept.png", 1000), SCALE_FAILED);
    EXPECT_EQ(Scale("none.png", 5, 5, "kept.png", 1000), SCALE_FAILED);
    EXPECT_EQ(Scale("text.png", 5, 5, "kept.png", 9), SCALE_TOO_LARGE);
    Paint("huge.png", 5200, 5200);              // a small file of one colour
    EXPECT_EQ(Scale("huge.png", 5, 5, "kept.png", 1 << 20), SCALE_FAILED);
    EXPECT_EQ(QImage("kept.png").width(), 10);
}

#include "Scale.h"
#include <QFileInfo>
#include <QImageReader>
#include <QImageWriter>
#include <QSaveFile>

static QByteArray FormatOf(const QString& target, const QByteArray& sourceFormat)
{
    const auto formats = QImageWriter::supportedImageFormats();
    for (const QByteArray& format : {QFileInfo(target).suffix().toLower().toLatin1(), sourceFormat})
        if (formats.contains(format))
            return format;
    return "png";                               // for a GIF, for example, which Qt cannot write
}

SCALE_RESULT Scale(const QString& source, int width, int height, const QString& target, long long maxBytes)
{
    if (width <= 0 || height <= 0)
        return SCALE_FAILED;
    if (QFileInfo(source).size() > maxBytes)
        return SCALE_TOO_LARGE;
    QImageReader::setAllocationLimit(100);      // MiB, enough for 26 million pixels
    QImageReader reader(source);
    reader.setDecideFormatFromContent(true);
    reader.setAutoTransform(true);
    const QByteArray sourceFormat = reader.format();        // known only before reading
    QImage image = reader.read();
    if (image.isNull())
        return SCALE_FAILED;
    if (image.width() > width || image.height() > height)
        image = image.scaled(width, height, Qt::KeepAspectRatio, Qt::SmoothTransformation);

    QSaveFile file(target);
    if (!file.open(QIODevice::WriteOnly))
        return SCALE_FAILED;
    QImageWriter writer(&file, FormatOf(target, sourceFormat));
    writer.setQuality(90);
    return writer.write(image) && file.commit() ? SCALE_DONE : SCALE_FAILED;
}

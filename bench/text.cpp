// 200 ordinary labels beside the same texts laid out and painted with nothing of ours around them; a text of 100,000
// characters cut to one line.

#include "Measure.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/TextUtils.h"

#include <QFont>
#include <QGuiApplication>
#include <QImage>
#include <QPainter>
#include <QTextLayout>

namespace {
constexpr int labels = 200;
constexpr int rounds = 31;
constexpr double mostTimes = 2.5;
constexpr double mostMilliseconds = 5;

QString label(int number) { return QStringLiteral("Label number %1 of a list").arg(number); }

void paintPlain(const QString& text, const QFont& font)
{
    QTextLayout layout(text, font);
    layout.beginLayout();
    QTextLine line = layout.createLine();
    line.setLineWidth(400);
    layout.endLayout();
    // Sized by the text itself, with 2 pixels of margin on each side, which the offset given to
    // draw() matches.
    QImage image(int(line.naturalTextWidth()) + 4, int(line.height()) + 4, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::white);
    QPainter painter(&image);
    layout.draw(&painter, {2, 2});
}

// Frees ended objects within the same measured run, so that the cost of freeing counts and they do
// not pile up over the 31 runs.
template <class Work> double measure(Work work)
{
    return middleMilliseconds(rounds, [&work](int) {
        work();
        Object::freeEnded();
    });
}
}

int main(int argc, char** argv)
{
    // Read when the application object is made, so it must be set before.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(argc, argv);

    // Neither side keeps its pictures, or fresh memory would cost more than the texts.
    const double rendered = measure([] {
        for (int i = 0; i < labels; ++i)
            TextUtils::createTextFieldData({.text = label(i), .width = 400})->dispose();
    });
    // Made once outside the timing: the plain side pays for laying out and painting, not for
    // setting up the font.
    QFont font(QStringLiteral("Tahoma"));
    font.setPixelSize(26);
    font.setHintingPreference(QFont::PreferNoHinting);
    const double plain = measure([&font] {
        for (int i = 0; i < labels; ++i)
            paintPlain(label(i), font);
    });

    // 5 characters times 20,000 are the 100,000; built here so that only the cutting is timed.
    const QString longText = QStringLiteral("word ").repeated(20000);
    const double cut = measure([&longText] {
        TextUtils::createTextFieldData({.text = longText, .width = 400, .multiline = false, .truncate = true});
    });

    // Taken first and joined last, so that a failure here does not keep the second check from
    // running.
    const bool isGood = check("200 labels beside plain ones", rendered, plain, mostTimes);
    return check("cutting a long text", cut, mostMilliseconds, "ms") && isGood ? 0 : 1;
}

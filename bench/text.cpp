#include "platform/Stage.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "utils/TextUtils.h"

#include <QFont>
#include <QGuiApplication>
#include <QImage>
#include <QPainter>
#include <QTextLayout>
#include <benchmark/benchmark.h>

namespace {
constexpr int labels = 200;

QString label(int i)
{
    return QStringLiteral("Label number %1 of a list").arg(i);
}

// What the texts cost with nothing of ours around them.
void bareLabels(benchmark::State& state)
{
    QFont font(QStringLiteral("Tahoma"));
    font.setPixelSize(26);
    font.setHintingPreference(QFont::PreferNoHinting);
    for (auto _ : state) {
        for (int i = 0; i < labels; ++i) {
            QTextLayout layout(label(i), font);
            layout.beginLayout();
            QTextLine line = layout.createLine();
            line.setLineWidth(400);
            layout.endLayout();
            QImage image(int(line.naturalTextWidth()) + 4, int(line.height()) + 4, QImage::Format_ARGB32_Premultiplied);
            image.fill(0xFFFFFFFF);
            QPainter painter(&image);
            layout.draw(&painter, {2, 2});
        }
    }
}
BENCHMARK(bareLabels)->Unit(benchmark::kMillisecond);

void renderedLabels(benchmark::State& state)
{
    for (auto _ : state) {
        for (int i = 0; i < labels; ++i)
            TextUtils::createTextFieldData({.text = label(i), .width = 400, .backgroundColor = 0xFFFFFFFF})->dispose();
        Object::freeEnded();
    }
}
BENCHMARK(renderedLabels)->Unit(benchmark::kMillisecond);

void truncatedLongText(benchmark::State& state)
{
    const QString text = QStringLiteral("word ").repeated(20000);
    for (auto _ : state) {
        TextUtils::createTextFieldData({.text = text, .width = 400, .multiline = false, .truncateText = true});
        Object::freeEnded();
    }
}
BENCHMARK(truncatedLongText)->Unit(benchmark::kMillisecond);

void clippedLongText(benchmark::State& state)
{
    const QString text = QStringLiteral("word ").repeated(20000);
    for (auto _ : state) {
        TextUtils::createTextFieldData({.text = text, .width = 400});
        Object::freeEnded();
    }
}
BENCHMARK(clippedLongText)->Unit(benchmark::kMillisecond);
}

int main(int argc, char** argv)
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication app(argc, argv);
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}

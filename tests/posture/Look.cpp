/*
 * Keeps the texts of a stage with their boxes, and its picture, and tells in words how two such
 * looks differ. Texts are compared first, and the picture is consulted when they all agree, for a
 * text that has moved would change the picture as well. Small deviations in place, colour and
 * number of pixels are tolerated. withoutTime() relies on the wording of differencesFrom(), which
 * begins with the text in quotation marks.
 */
#include "Look.h"

#include "langs/Lang.h"
#include "platform/Stage.h"
#include "platform/TextField.h"

#include <QPainter>
#include <QRegularExpression>

namespace {
// Smooth edges that fall between two pixels may come out a little differently.
constexpr int sameColour = 24;
// Twelve differing pixels are still no difference; thirteen are.
constexpr int strayPixels = 12;

QImage pictureOf(const Stage& stage)
{
    // A deep copy, which keeps its pixels when the stage goes on painting and which can be painted
    // on here.
    QImage picture = stage.image().copy();
    if (const auto field = stage.focus()) // its caret blinks
        QPainter(&picture).fillRect(field->answer(Qt::ImCursorRectangle).toRectF().adjusted(-2, -2, 2, 2), Qt::white);
    return picture;
}

bool isNear(const QRectF& one, const QRectF& other)
{
    return std::abs(one.x() - other.x()) <= 1 && std::abs(one.y() - other.y()) <= 1
        && std::abs(one.width() - other.width()) <= 1 && std::abs(one.height() - other.height()) <= 1;
}

bool differ(QRgb one, QRgb other)
{
    // Each channel counts by itself and transparency is ignored: a red of 100 equals one of 124,
    // but not one of 125.
    return std::abs(qRed(one) - qRed(other)) > sameColour || std::abs(qGreen(one) - qGreen(other)) > sameColour
        || std::abs(qBlue(one) - qBlue(other)) > sameColour;
}

// The box around what differs.
QRect difference(const QImage& one, const QImage& other)
{
    // Pictures of unequal size can't be compared row by row, so the whole of both is named.
    if (one.size() != other.size())
        return one.rect().united(other.rect());
    QRect box;
    int count = 0;
    for (int y = 0; y < one.height(); ++y) {
        // Reads four bytes for each pixel, so both pictures must have a format of 32 bits.
        const auto* row = reinterpret_cast<const QRgb*>(one.constScanLine(y));
        const auto* wanted = reinterpret_cast<const QRgb*>(other.constScanLine(y));
        for (int x = 0; x < one.width(); ++x)
            if (row[x] != wanted[x] && differ(row[x], wanted[x])) {
                box |= QRect(x, y, 1, 1);
                ++count;
            }
    }
    return count > strayPixels ? box : QRect();
}
}

QString placeOf(const QRectF& box)
{
    const QRect whole = box.toRect();
    return QStringLiteral("%1, %2, %3 x %4").arg(whole.x()).arg(whole.y()).arg(whole.width()).arg(whole.height());
}

Look::Look(Stage& stage)
    : m_texts(TextFinder(stage).texts())
    , m_picture(pictureOf(stage))
{
}

QStringList Look::differencesFrom(const Look& wanted) const
{
    const auto has = [](const std::vector<TextFinder::Found>& texts, const TextFinder::Found& text, bool anywhere) {
        return std::find_if(texts.begin(), texts.end(), [&](const TextFinder::Found& other) {
            return other.text == text.text && (anywhere || isNear(other.box, text.box));
        });
    };
    QStringList all;
    for (const TextFinder::Found& text : wanted.m_texts) {
        // First the text at its place, then the same words anywhere, to tell a text that has moved
        // from one that is gone.
        if (has(m_texts, text, false) != m_texts.end())
            continue;
        const auto moved = has(m_texts, text, true);
        const QString place
            = moved == m_texts.end() ? QStringLiteral("can't be seen") : "stands at " + placeOf(moved->box);
        all += '"' + text.text + "\" " + place + ", not at " + placeOf(text.box);
    }
    // The place doesn't matter here, as the loop above has already told of what moved. If "Ann"
    // stands at 50 instead of 10, that is one difference, not two.
    for (const TextFinder::Found& text : m_texts)
        if (has(wanted.m_texts, text, true) == wanted.m_texts.end())
            all += '"' + text.text + "\" stands at " + placeOf(text.box) + ", and should not be there";
    if (all.isEmpty())
        if (const QRect box = difference(m_picture, wanted.m_picture); !box.isEmpty())
            all += "the picture differs within " + placeOf(box);
    return all;
}

QStringList withoutTime(QStringList differences)
{
    // The quotation marks on both sides let "9:05" or "15:46" match as a whole text, but not a
    // sentence that begins with a time.
    static const QRegularExpression timeOfDay("^\"\\d?\\d:\\d\\d\"");
    differences.removeIf([](const QString& difference) {
        return timeOfDay.match(difference).hasMatch() || difference.contains(Lang::minAgo.text())
            || difference.contains(Lang::youCanRequestCall.text()); // its seconds go on
    });
    return differences;
}

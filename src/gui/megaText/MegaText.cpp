/*
 * Lays out a text with a dash in the place of each smile, and puts pictures over the dashes later.
 * scan fills the stock with one entry for each unit of the laid out text, so an index into one is
 * an index into the other. setText gives the dashes their size and colour and returns the height;
 * render comes after it and asks the field where each dash stands.
 */
#include "gui/megaText/MegaText.h"

#include "Config.h"
#include "gui/megaText/RichTextSmilesCodes.h"
#include "platform/Picture.h"
#include "utils/Convert.h"

#include <algorithm>

namespace {
// A single 16-bit unit, so that a smile takes exactly one place in the text and one in the stock.
constexpr QChar placeholder(0x2014);
constexpr char16_t variationSelector = 0xFE0F;
constexpr char16_t joiner = 0x200D;

// Of the pairs that stand for U+1F000 to U+1FBFF.
bool isSmileLead(char16_t unit) { return unit >= 0xD83C && unit <= 0xD83E; }

// Alone it has a picture: a brown square.
bool isSkinTone(const QString& text, qsizetype at)
{
    // The five tones, U+1F3FB to U+1F3FF, are the pairs D83C DFFB to D83C DFFF.
    return at + 1 < text.size() && text[at].unicode() == 0xD83C && text[at + 1].unicode() >= 0xDFFB;
}

// "♀" or "♂", joined to the person before it.
bool isJoinedSign(const QString& text, qsizetype at)
{
    return at + 1 < text.size() && text[at].unicode() == joiner
        && (text[at + 1].unicode() == 0x2640 || text[at + 1].unicode() == 0x2642);
}
}

void MegaText::construct()
{
    setTakesPointer(false);
    setChildrenTakePointer(false);
    m_field = make<TextField>();
    m_field->setMultiline(true);
    m_field->setWordWrap(true);
    m_field->setAutoSize(AutoSize::Left);
    if (m_hasBorder)
        m_field->setBorder(0);
    addChild(m_field);
}

void MegaText::clear()
{
    // The pictures are children of this sprite, so emptying the stock alone would leave them on
    // the screen.
    for (const StockItem& item : m_stock)
        if (item.smileBmp)
            item.smileBmp->removeFromParent();
    m_stock.clear();
    m_hasSmiles = false;
    m_isRendered = false;
}

int MegaText::setText(const MegaTextLook& look)
{
    if (m_isDisposed)
        return 0;
    clear();
    const TextFormat base {.font = Config::defaultFontName, .size = double(look.size), .colour = look.color};
    m_field->setFormat(base);
    m_field->setWidth(look.width);
    // The caller knows from an earlier scan that there are no smiles. The stock stays empty and
    // render has nothing to do.
    if (look.wasSmile == 1) {
        m_field->setText(look.text);
        return int(m_field->height());
    }
    m_field->setText(scan(look.text));
    if (m_hasSmiles) {
        TextFormat smile = base;
        smile.size = Convert::roundHalfUp(look.size * look.smileSize);
        smile.colour = look.smileColor;
        // Neighbours as one: laying out thousands of pieces takes long.
        const auto isSmile = [](const StockItem& item) { return item.smile; };
        for (auto from = m_stock.begin(); from != m_stock.end();) {
            from = std::find_if(from, m_stock.end(), isSmile);
            const auto to = std::find_if_not(from, m_stock.end(), isSmile);
            // The end is exclusive: smiles at 2, 3, 4 and 8 are formatted as 2 to 5 and 8 to 9.
            m_field->setFormat(smile, int(from - m_stock.begin()), int(to - m_stock.begin()));
            from = to;
        }
    }
    return int(m_field->height());
}

// Fills the stock and gives the text to lay out.
QString MegaText::scan(const QString& text)
{
    QString laidOut;
    laidOut.reserve(text.size());
    m_stock.reserve(std::size_t(text.size()));
    for (qsizetype i = 0; i < text.size(); ++i) {
        const char16_t unit = text[i].unicode();
        char32_t code = unit;
        bool smile = true;
        if (isSmileLead(unit)) {
            // The next one belongs to it, whatever it is; what is no pair gets the picture for unknown smiles.
            ++i;
            code = i < text.size() ? QChar::surrogateToUcs4(unit, text[i].unicode()) : 0;
        } else if (RichTextSmilesCodes::checkSmile(unit)) {
            // The selector belongs to the smile before it; left in the text it would take a place
            // of its own.
            if (i + 1 < text.size() && text[i + 1].unicode() == variationSelector)
                ++i;
        } else {
            smile = false;
        }
        if (smile && isSkinTone(text, i + 1))
            i += 2;
        // The tone was taken first because it stands before the joiner. A person, a tone, a joiner
        // and a sign are six units and become one dash.
        if (smile && isJoinedSign(text, i + 1))
            i += 2;
        laidOut.append(smile ? placeholder : QChar(unit));
        m_stock.push_back({code, smile, {}});
        m_hasSmiles |= smile;
    }
    return laidOut;
}

void MegaText::render(double seenHeight)
{
    if (m_isDisposed || m_isRendered || !m_hasSmiles)
        return;
    // A second call would add the pictures again. What lay below seenHeight therefore stays
    // without a picture until the next setText.
    m_isRendered = true;
    for (int i = 0; i < int(m_stock.size()); ++i) {
        StockItem& item = m_stock[std::size_t(i)];
        const auto box = item.smile ? m_field->characterBox(i) : std::nullopt;
        if (!box)
            continue;
        // Places follow the text downwards, so all later ones are out of sight as well.
        if (box->y() > seenHeight)
            break;
        item.smileBmp = make<Picture>(RichTextSmilesCodes::getSmileByCode(item.hexCode()), true);
        addChild(item.smileBmp);
        // The picture is a square as wide as the dash, in the middle of the line's height: a box
        // 20 wide and 30 high puts it 5 below the box's top.
        item.smileBmp->setPosition(box->x(), box->y() + (box->height() - box->width()) / 2);
        item.smileBmp->setWidth(box->width());
        item.smileBmp->setHeight(box->width());
    }
}

void MegaText::dispose()
{
    if (m_isDisposed)
        return;
    // From here on setText gives 0 and render does nothing.
    m_isDisposed = true;
    clear();
    m_field->setText({});
    m_field->setWidth(0);
    removeFromParent();
}

/*
 * Draws the strip at the foot of a finished purchase and uncovers it from its lower edge upwards.
 * show() builds the logo and the lines of text anew from the content, while open() starts a tween
 * that feeds onGrows() with the height in sight. Both meet in m_width and m_inSight, from which
 * the clip is made, so new content can come in the middle of the opening.
 */
#include "screens/purchase/PurchaseFooter.h"

#include "Config.h"
#include "gui/lightbox/UIFactory.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/imageManager/ImageBitmapData.h"

namespace {
constexpr Rgb ground = 0xFBFBFB;
constexpr Rgb walletColour = 0xAAB8C5;
constexpr Rgb totalColour = 0xEAA6A7;
constexpr double logoAlpha = 0.6;

int margin() { return Config::DIALOG_MARGIN(); }
}

int PurchaseFooter::fullHeight() { return Config::fingers(2.5); }

void PurchaseFooter::show(const Content& content, int width)
{
    m_width = width;
    removeChildren();
    graphics().clear();
    graphics().fillRect(0, 0, width, fullHeight(), ground);
    const int side = Config::fingers(0.35);
    const auto logo = make<Picture>(makeIcon(IconId::IconLogoCircle, side, side));
    logo->setPosition(margin(), margin());
    logo->setAlpha(logoAlpha);
    addChild(logo);

    const auto addLine = [&](const QString& text, double size, Rgb colour, double top) {
        const auto field = UIFactory::createLabel(size, colour, text);
        field->setPosition(int(width - margin() - field->width()), top);
        addChild(field);
        return field;
    };
    addLine(content.total, 0.4, totalColour, margin());
    // addLine() sets a line against the right margin; this one is then moved to stand beside the
    // logo.
    if (!content.wallet.isNull())
        addLine(content.wallet, 0.35, walletColour, margin())->setX(margin() + side + Config::MARGIN());
    if (!content.balance.isNull())
        addLine(content.balance, 0.25, walletColour, margin() + Config::fingers(0.5));
    // The width may be new, so the clip is made again; the height reached so far stays.
    onGrows(m_inSight);
}

void PurchaseFooter::open(const Motion& motion)
{
    onGrows(0);
    Tween::number(this, 0, fullHeight(), motion, bind<&PurchaseFooter::onGrows>(this));
}

void PurchaseFooter::onGrows(double height)
{
    m_inSight = height;
    setClip(QRectF(0, fullHeight() - height, m_width, height));
}

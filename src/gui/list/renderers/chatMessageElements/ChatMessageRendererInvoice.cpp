/*
 * Lays out a request for money as a paper receipt, with the same steps for measuring and painting.
 * layOut gathers the facts in a Receipt and passes it to the texts and then to the buttons or the
 * outcome; each step begins at receipt.y and moves it down past what it has placed. The paper is
 * made after them, because only then is its height known, and goes beneath. A forwarded receipt is
 * laid out narrower, framed by the forward view and then moved into that frame.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererInvoice.h"

#include "Config.h"
#include "data/ChatMessageInvoiceData.h"
#include "gui/lightbox/UI.h"
#include "gui/tabs/MainColors.h"
#include "langs/Lang.h"
#include "platform/TextField.h"
#include "sys/auth/Auth.h"
#include "sys/theme/AppTheme.h"
#include "type/HitZoneType.h"
#include "type/InvoiceStatus.h"
#include "utils/BaseGraphicsUtils.h"
#include "utils/Convert.h"
#include "utils/fitInto.h"
#include "utils/fittingSize.h"
#include "utils/isolated.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

namespace {
constexpr Rgb faded = AppTheme::GREY_MEDIUM;
constexpr Rgb outline = MainColors::GREEN_LIGHT;
constexpr Rgb paidGround = AppTheme::GREEN_MEDIUM;
constexpr double titleSize = 0.25; // fingers
constexpr double labelSize = 0.28;
constexpr double tearDepth = 0.125;

int finger() { return Config::FINGER_SIZE(); }
int margin() { return Config::fingers(0.25); }
int step() { return Config::fingers(0.13); }
int buttonHeight() { return Config::fingers(0.6); }
double cornerRadius() { return std::ceil(0.25 * finger()); }

std::shared_ptr<ChatMessageInvoiceData> invoiceIn(const ChatMessageVO& message)
{
    return message.systemMessageVO() ? message.systemMessageVO()->invoiceVO() : nullptr;
}

QString sentence(std::initializer_list<QString> parts) { return QStringList(parts).join(QLatin1Char(' ')); }
}

// Built from the first three values; the rest follow from them in the order of declaration, so a
// field may use only those above it. The invoice is held by reference and must outlive the
// receipt, which the shared pointer in layOut sees to.
struct ChatMessageRendererInvoice::Receipt {
    const ChatMessageInvoiceData& invoice;
    QString chatUID;
    int width;
    bool isForwarded = !invoice.forwardedFromUserID.isNull();
    bool isMine = invoice.fromUserUID == Auth::uid();
    // For a forwarded invoice the sender is who forwarded it, not who gets the money, so isMine
    // and isSentByMe can differ.
    bool isSentByMe = isForwarded ? invoice.forwardedFromUserID == Auth::uid() : isMine;
    bool isOver = invoice.status == InvoiceStatus::CANCELLED || invoice.status == InvoiceStatus::REJECTED;
    // Who has forwarded it gets no money, and who gets the money pays nobody.
    bool isToPay = !isSentByMe && !isMine && invoice.isPayable();
    int y = 0; // where the next part stands

    QString payee() const { return isolated(invoice.payeeIn(chatUID)); }
    QString payer() const { return isolated(invoice.payerIn(chatUID)); }

    QString title() const
    {
        // The user is addressed as payee or as payer; anyone else reads both names.
        if (isMine)
            return sentence({Lang::youSentInvoiceTo, payer()});
        if (invoice.toUserUID == Auth::uid())
            return sentence({payee(), Lang::sendYouInvoice});
        return sentence({payee(), Lang::sendInvoiceTo, payer()});
    }

    QString outcome() const
    {
        if (invoice.status == InvoiceStatus::CANCELLED) {
            const QString who = isForwarded ? isolated(invoice.forwarderIn(chatUID)) : payee();
            return isMine ? Lang::youCancelledInvoice.text() : sentence({who, Lang::cancelledInvoice});
        }
        // layOutOutcome comes here only for accepted, cancelled and rejected invoices. With
        // cancelled dealt with above, what is not paid has been rejected.
        const bool isPaid = invoice.status == InvoiceStatus::ACCEPTED;
        if (isSentByMe)
            return sentence({payer(), isPaid ? Lang::acceptedPayment : Lang::cancelledPayment});
        return isPaid ? Lang::youAcceptedPayment : Lang::youCancelledPayment;
    }
};

QSize ChatMessageRendererInvoice::layOut(const Message& message, int maxWidth, ListItem* item)
{
    setBubbleColour(AppTheme::WHITE);
    const auto invoice = invoiceIn(*message);
    if (!invoice)
        return {};
    using Frame = ChatMessageRendererForwardView;
    Receipt receipt {*invoice, message->chatUID(), maxWidth};
    // Leaves room for a quotation mark and a margin on both sides: with 400 to fill, a mark of 30
    // and a margin of 10, the receipt gets 320.
    if (receipt.isForwarded)
        receipt.width -= 2 * (Frame::quoteWidth() + Frame::textMargin());
    layOutTexts(receipt);
    if (invoice->status == InvoiceStatus::NEW)
        layOutButtons(receipt);
    else
        layOutOutcome(receipt);
    // receipt.y is where the straight part of the paper ends; the torn edge hangs below it and
    // needs room of its own.
    const int height = receipt.y + int(tearDepth * finger());
    if (paints())
        addPaper(receipt);
    if (!receipt.isForwarded)
        return {receipt.width, height};

    auto& frame = forwardView();
    const Rgb colour = colourOnBackground(item).value_or(faded);
    frame.coverDisplayObject({receipt.width, height}, *message, maxWidth, {colour, colour}, !receipt.isSentByMe);
    if (paints()) {
        showForwardView({});
        // Until here the parts stand as if the receipt began at the origin. contentPlace() tells
        // of the frame laid out last, so coverDisplayObject has to come first.
        moveParts(frame.contentPlace());
    }
    return {int(frame.width()), int(frame.height())};
}

void ChatMessageRendererInvoice::layOutTexts(Receipt& receipt)
{
    const ChatMessageInvoiceData& invoice = receipt.invoice;
    const int textWidth = receipt.width - 2 * margin();
    const Rgb colour = receipt.isOver ? faded : AppTheme::GREY_DARK;
    // A reference, so every step down is also seen by the parts laid out after the texts.
    int& y = receipt.y;
    y = step();
    y += addLine({receipt.title(), titleSize, faded, textWidth}, QPointF(margin(), y)) + step();

    const QString currency = isolated(invoice.currency.left(longestCurrency));
    const auto amount = makeLine({sentence({currency, Convert::numberText(invoice.amount)}), 0.35, colour});
    const double inset = 0.1 * finger();
    // Must come before the box is measured, so that the box fits the amount as shown. With a text
    // width of 300 and an inset of 6 the amount gets at most 276, and the box is then no wider
    // than 300.
    fitInto(*amount, textWidth - 4 * inset);
    const QSizeF box(amount->width() + 4 * inset, int(amount->height() + 2 * inset));
    addBox({.place = QRectF(QPointF(margin(), y), box), .colour = AppTheme::GREY_LIGHT, .corner = inset});
    add(amount, QPointF(int(margin() + 2 * inset), int(y + inset)));
    y += int(box.height()) + step();

    // Without a message the heading goes too and y stays, so the dashed line moves up.
    if (!invoice.message.isEmpty()) {
        y += addLine({Lang::purposeOfPayment, titleSize, faded}, QPointF(margin(), y)) + step();
        y += addLine({invoice.message, titleSize, colour, textWidth}, QPointF(margin(), y)) + step();
    }
    const auto line = make<Sprite>();
    line->graphics().lineStyle(1, AppTheme::GREY_SEMI_LIGHT);
    BaseGraphicsUtils::drawDash(
        line->graphics(), {}, QPointF(receipt.width, 0), Config::fingers(0.14), Config::fingers(0.07));
    add(line, QPointF(0, y));
    y += step();
}

void ChatMessageRendererInvoice::layOutButtons(Receipt& receipt)
{
    const bool canCancel = receipt.invoice.showCancel;
    const bool canPay = receipt.isToPay;
    // With nothing to press no height is taken.
    if (!canPay && !canCancel)
        return;
    // Two buttons and three margins fill the receipt: with a width of 400 and a margin of 15 each
    // gets 177. A single button has the same width and stands in the middle.
    const int width = (receipt.width - 3 * margin()) / 2;
    const QRect middle((receipt.width - width) / 2, receipt.y, width, buttonHeight());
    if (receipt.isSentByMe) {
        // isToPay is false for the sender, so getting this far means that showCancel is set. The
        // label is the same as for a recipient, but the zone differs: the sender cancels, the
        // recipient rejects.
        addButton(Lang::textCancel, HitZoneType::INVOICE_CANCELLED, middle);
    } else if (!canPay) {
        addButton(Lang::textCancel, HitZoneType::INVOICE_REJECT, middle);
    } else if (!canCancel) {
        addButton(Lang::textPay, HitZoneType::INVOICE_ACCEPT, middle, true);
    } else {
        const double pay = makeLine({Lang::textPay, labelSize})->width();
        const double cancel = makeLine({Lang::textCancel, labelSize})->width();
        const bool isNarrow = std::max(pay, cancel) + Config::MARGIN() > width;
        // Shares out the width of both buttons by the length of their words, so the sum and the
        // gaps stay as they were. With a width of 177 and words of 60 and 120, pay gets 354 * 60 /
        // 180 = 118 and cancel the other 236.
        const int payWidth = isNarrow ? int(2 * width * pay / (pay + cancel)) : width; // the longer word needs more
        addButton(
            Lang::textPay, HitZoneType::INVOICE_ACCEPT, QRect(margin(), receipt.y, payWidth, buttonHeight()), true);
        addButton(Lang::textCancel, HitZoneType::INVOICE_REJECT,
            QRect(2 * margin() + payWidth, receipt.y, 2 * width - payWidth, buttonHeight()));
    }
    receipt.y += buttonHeight() + step();
}

// What became of it: a cross beside the words, or a large tick above them.
void ChatMessageRendererInvoice::layOutOutcome(Receipt& receipt)
{
    const bool isPaid = receipt.invoice.status == InvoiceStatus::ACCEPTED;
    // Any other status adds nothing and leaves y alone.
    if (!receipt.isOver && !isPaid)
        return;
    int& y = receipt.y;
    if (isPaid) {
        const int disc = Config::fingers(1.2);
        const int tick = int(0.6 * disc);
        const QPoint place((receipt.width - disc) / 2, y + step());
        addBox({.place = QRectF(place, QSizeF(disc, disc)), .colour = paidGround, .corner = double(disc)});
        addIcon({IconId::IconDone, tick}, place + QPoint((disc - tick) / 2, (disc - tick) / 2));
        y += disc + 2 * step();
    }
    // Zero also stands for no cross: further down it skips the icon, and the words are not pushed
    // aside.
    const int cross = isPaid ? 0 : Config::fingers(0.3);
    const int beside = isPaid ? 0 : cross + int(Config::MARGIN());
    const auto words = makeLine({.text = receipt.outcome(),
        .size = labelSize,
        .colour = AppTheme::GREY_DARK,
        .wrapWidth = receipt.width - 2 * margin() - beside,
        .align = isPaid ? Align::Center : Align::Left});
    const int height = int(std::ceil(words->height()));
    // Paid words are centred by the field itself, which spans the text width. Otherwise cross and
    // words are centred as one group: with a receipt of 400, words of 200 and 28 for the cross and
    // its gap, the cross starts at 86 and the words at 114.
    const int x = isPaid ? margin() : int(receipt.width - words->textWidth() - beside) / 2;
    if (cross)
        addIcon({IconId::CancelButtonIconRed, cross}, QPointF(x, y + (height - cross) / 2));
    add(words, QPointF(x + beside, y));
    y += height + step();

    // An accepted invoice may still count as payable; only then, and only for who is to pay, is
    // there a button to try again.
    if (isPaid && receipt.isToPay) {
        const double wanted = makeLine({Lang::retryPayment, labelSize})->width() + 2 * Config::MARGIN();
        // A long label is held to the receipt less a quarter of a finger on each side.
        const int width = std::min(int(wanted), receipt.width - finger() / 2);
        addButton(Lang::retryPayment, HitZoneType::INVOICE_RETRY,
            QRect((receipt.width - width) / 2, y, width, buttonHeight()));
        y += buttonHeight() + step();
    }
}

void ChatMessageRendererInvoice::addButton(const QString& label, const char* type, const QRect& box, bool isMain)
{
    // The caller moves y past the button itself, so a measuring pass loses nothing by stopping
    // here.
    if (!paints())
        return;
    addZone(zone(type, box));
    addBox({.place = box, .colour = isMain ? outline : AppTheme::WHITE, .corner = 0.2 * finger(), .outline = outline});
    const double room = box.width() - Config::MARGIN();
    // Text sizes are given to makeLine in fingers but to fittingSize in pixels, hence the
    // conversion there and back.
    const double size = fittingSize(label, labelSize * finger(), room) / finger();
    const auto text = makeLine({label, size, isMain ? AppTheme::WHITE : AppTheme::GREEN_LIGHT});
    fitInto(*text, room);
    const QPointF middle = QRectF(box).center();
    add(text, QPointF(int(middle.x() - text->textWidth() / 2) - 2, int(middle.y() - text->height() / 2)));
}

// Round at the top, torn off at the bottom.
void ChatMessageRendererInvoice::addPaper(const Receipt& receipt)
{
    const auto paper = make<Sprite>();
    UI::drawRoundRect(paper->graphics(),
        {.color = AppTheme::WHITE,
            .width = double(receipt.width),
            .height = double(receipt.y),
            .topLeft = cornerRadius(),
            .topRight = cornerRadius()});
    // Takes as many whole teeth as fit, at least one, and stretches them to fill the width. With a
    // finger of 60 a tooth is at least 15 wide, so a receipt of 400 gets 26 teeth of about 15.4.
    const int teeth = std::max(1, int(receipt.width / (2 * tearDepth * finger())));
    const double tooth = double(receipt.width) / teeth;
    Graphics& pen = paper->graphics();
    pen.beginFill(AppTheme::WHITE);
    pen.moveTo(0, receipt.y);
    // Each round goes down to a tip and back up to the paper's edge half a tooth further on. The
    // first tip is at the left border, and the one after the loop closes the right border.
    for (int i = 0; i < teeth; ++i) {
        pen.lineTo(i * tooth, receipt.y + tooth / 2);
        pen.lineTo((i + 0.5) * tooth, receipt.y);
    }
    pen.lineTo(receipt.width, receipt.y + tooth / 2);
    pen.lineTo(receipt.width, receipt.y);
    pen.endFill();
    addBelow(paper);
}

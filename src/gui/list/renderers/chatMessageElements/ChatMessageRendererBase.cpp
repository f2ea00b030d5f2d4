/*
 * Picks the colours of a bubble from its message, draws the bubble and keeps its last size for the
 * getters. updateBubbleColors() or setBubbleColour() only store a colour, so they have to run
 * before drawBubble(), which uses it. The frame for forwarded contents is made on demand and then
 * kept, attached or detached as messages change.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererBase.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "sys/theme/AppTheme.h"
#include "type/ChatMessageType.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"

namespace {
struct BubbleLook {
    Rgb ground;
    Rgb text;
};

constexpr BubbleLook own {AppTheme::GREEN_MEDIUM, AppTheme::WHITE};
constexpr BubbleLook ownNotSent {0x97CE9C, AppTheme::WHITE};
constexpr BubbleLook others {AppTheme::WHITE, AppTheme::GREY_DARK};
constexpr BubbleLook entry {0xFFF000, 0x0051CA};
constexpr BubbleLook satisfied {0x0889EC, AppTheme::WHITE};
constexpr BubbleLook abuse {AppTheme::RED_MEDIUM, AppTheme::WHITE};
constexpr BubbleLook unknownNotice {0x000000, AppTheme::WHITE};

// Verdicts and complaints of the question service
BubbleLook lookOfNotice(const ChatMessageVO& message)
{
    // Without a payload the method is empty. A method in neither of the lists below gets the look
    // of an unknown notice.
    const QString method = message.systemMessageVO() ? message.systemMessageVO()->method() : QString();
    using Payload = ChatSystemMsgVO;
    for (const char* name : {Payload::METHOD_RAVLO_SATISFY, Payload::METHOD_RAVLO_SATISFY_USER})
        if (method == QLatin1String(name))
            return satisfied;
    for (const char* name :
        {Payload::METHOD_RAVLO_NOT_SATISFY, Payload::METHOD_RAVLO_GOT_ANSWER, Payload::METHOD_COMPLAIN_BLOCK,
            Payload::METHOD_COMPLAIN_SPAM, Payload::METHOD_COMPLAIN_ABUSE, Payload::METHOD_COMPLAIN_STOP})
        if (method == QLatin1String(name))
            return abuse;
    return unknownNotice;
}

// The order of the checks matters: a verdict or complaint keeps its colours whoever sent it, and
// an entry message is told apart before the sender is asked for.
BubbleLook lookOf(const ChatMessageVO& message)
{
    const QString type = message.typeEnum();
    if (type == ChatMessageType::MESSAGE_RAVLO || type == ChatMessageType::COMPLAIN)
        return lookOfNotice(message);
    if (message.isEntryMessage)
        return entry;
    if (!message.isOwn())
        return others;
    // A negative id marks one's own message as not sent yet, and it gets the paler green.
    return message.id() < 0 ? ownNotSent : own;
}
}

// Rounded up, as are the two measures below: with a finger of 75 this gives 9.75 and so 10, and
// the box radius 7.5 and so 8.
int ChatMessageRendererBase::vTextMargin() { return int(std::ceil(0.13 * Config::FINGER_SIZE())); }

int ChatMessageRendererBase::hTextMargin() { return int(std::ceil(0.2 * Config::FINGER_SIZE())); }

int ChatMessageRendererBase::textBoxRadius() { return int(std::ceil(0.1 * Config::FINGER_SIZE())); }

void ChatMessageRendererBase::construct()
{
    IMessageRenderer::construct();
    // The bubble is the first child, so what derived classes add afterwards lies above it. They
    // must therefore call this construct() before adding anything.
    m_bubble = make<Sprite>();
    addChild(m_bubble);
}

void ChatMessageRendererBase::updateBubbleColors(const ChatMessageVO& message)
{
    const BubbleLook look = lookOf(message);
    m_bubbleColour = look.ground;
    m_textColour = look.text;
}

void ChatMessageRendererBase::drawBubble(int width, int height, Corners rounded)
{
    // Stored here and nowhere else: until the first bubble is drawn, the getters of this class
    // give 0.
    m_bubbleWidth = width;
    m_bubbleHeight = height;
    // The two upper corners share one radius and the two lower ones another; 0 leaves them square,
    // so that bubbles can meet without a notch.
    const double top = rounded.top ? textBoxRadius() : 0;
    const double bottom = rounded.bottom ? textBoxRadius() : 0;
    UI::drawRoundRect(m_bubble->graphics(),
        {.color = m_bubbleColour,
            .width = double(width),
            .height = double(height),
            .topLeft = top,
            .topRight = top,
            .bottomLeft = bottom,
            .bottomRight = bottom});
}

ChatMessageRendererForwardView& ChatMessageRendererBase::forwardView()
{
    if (!m_forwardView)
        m_forwardView = make<ChatMessageRendererForwardView>();
    return *m_forwardView;
}

void ChatMessageRendererBase::showForwardView(QPointF place)
{
    // forwardView() makes the view if there is none yet, so the member is set when it is added in
    // the next line.
    forwardView().setPosition(place.x(), place.y());
    addChild(m_forwardView);
}

void ChatMessageRendererBase::removeForwardView()
{
    // Only detached, not destroyed: the next showForwardView() uses the same view. Before the
    // first use there is nothing to detach.
    if (m_forwardView)
        m_forwardView->removeFromParent();
}

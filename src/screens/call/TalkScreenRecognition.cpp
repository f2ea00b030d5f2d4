/*
 * Shows an agreement, a start button and the controls of a running call, from which the user
 * starts the recognition or hangs up. drawView places the sound buttons, measures what is left
 * below them and takes one of two layouts: place stacks text and start button, placeInLowWindow
 * sets them side by side. Either returns the frame, which drawView then strokes on the ground. The
 * text is set before the layout, as both layouts read its height.
 */
#include "screens/call/TalkScreenRecognition.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/components/AgreementBox.h"
#include "langs/Lang.h"
#include "screens/call/callFaces.h"
#include "sys/assets/makeIcon.h"
#include "sys/callManager/CallManager.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "vo/CallVO.h"

namespace {
constexpr double showTime = 0.3;
constexpr double cancelShown = 1.2; // seconds
constexpr double muteShown = 1.4;
constexpr double loudspeakerShown = 1.5;
constexpr Rgb frameColour = 0x4A90D9;
constexpr double darkness = 0.6;

int finger() { return Config::FINGER_SIZE(); }
int space() { return Config::fingers(0.4); }
int leastText() { return Config::fingers(1.5); } // four lines

// Entry points other than the two named here get the bank's text.
QString agreementFor(int entryPoint)
{
    if (entryPoint == Config::EP_VI_EUR)
        return Lang::videoAgreementEuropa;
    return entryPoint == Config::EP_VI_PAY ? Lang::videoAgreementPay : Lang::videoAgreementBank;
}
}

void TalkScreenRecognition::createView()
{
    BaseScreen::createView();
    m_agreement = make<AgreementBox>();
    _view->addChild(m_agreement);
    m_start = addButton(bind<&TalkScreenRecognition::onStart>(this));
    m_cancel = addButton(bind<&TalkScreenRecognition::onHangUp>(this));
    addSoundButtons();
}

void TalkScreenRecognition::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = "Talk screen";
    drawView(); // buttons grow from their middle
    m_start->show();
    // The start button is there at once; the others follow at 1.2, 1.4 and 1.5 seconds.
    m_cancel->show(showTime, cancelShown);
    m_mute->show(showTime, muteShown);
    m_loudspeaker->show(showTime, loudspeakerShown);
}

void TalkScreenRecognition::drawView()
{
    // Here the button shows where the sound will go.
    setRoundFace(*m_loudspeaker, call().loudspeaker ? IconId::SoundSwitchIcon2 : IconId::SoundSwitchIcon1, darkness);
    setRoundFace(*m_mute, call().mute ? IconId::MicOff : IconId::MicDown, darkness);
    const int margin = Config::DOUBLE_MARGIN();
    m_loudspeaker->setPosition(margin, margin + Config::APPLE_TOP_OFFSET());
    m_mute->setPosition(2 * margin + finger(), m_loudspeaker->y());

    m_agreement->setText(agreementFor(call().entryPointID));
    const int top = int(m_mute->y()) + finger();
    // Leaves out the cancel button and six spaces: three inside the frame, one between it and the
    // cancel button, one above and one below the group. With a finger of 100 and a space of 40, a
    // height of 1000 and a top of 200 give 1000 - 200 - 240 - 100 = 460. Below 150 + 100 = 250 the
    // low layout is taken.
    const int room = _height - top - 6 * space() - finger();
    const QRectF frame = room < leastText() + finger() ? placeInLowWindow(top) : place(top, room);

    Graphics& ground = _view->graphics();
    ground.clear();
    ground.fillRect(0, 0, _width, _height, CallColour::ground);
    ground.lineStyle(std::max(2, Config::fingers(0.02)), frameColour);
    ground.drawRoundRect(frame.x(), frame.y(), frame.width(), frame.height(), finger());
}

// One below the other, in the middle of what the sound buttons leave. Gives the frame around text and start button.
QRectF TalkScreenRecognition::place(int top, int room)
{
    // Whoever agrees must see to what: the start button takes what the text leaves.
    const int largest = std::clamp(int(_width / 1.6), finger(), 6 * finger());
    // For a room of 460, a width of 480 and a finger of 100 the largest side is 300, and 460 - 150
    // = 310 is cut to that; the text gets the other 160. largest is at least a finger, so the
    // clamp's bounds stay in order. The drawing comes first because the lines below read the
    // buttons' sizes.
    drawButtons(std::clamp(room - leastText(), finger(), largest));
    m_agreement->setSize(_width - 8 * Config::MARGIN(), int(room - m_start->height()), true);
    const double framed = m_agreement->getHeight() + m_start->height() + 3 * space();
    // Halves what remains, so that the group stands in the middle between the sound buttons and
    // the lower edge.
    const double start = top + (_height - top - framed - space() - m_cancel->height()) / 2;
    m_agreement->setPosition(4 * Config::MARGIN(), start + space());
    m_start->setPosition((_width - m_start->width()) / 2, m_agreement->y() + m_agreement->getHeight() + space());
    m_cancel->setPosition((_width - m_cancel->width()) / 2, m_start->y() + m_start->height() + 2 * space());
    return {2.0 * Config::MARGIN(), start, _width - 4.0 * Config::MARGIN(), framed};
}

// The start button beside the text, and hardly any space between them.
QRectF TalkScreenRecognition::placeInLowWindow(int top)
{
    const int gap = Config::MARGIN();
    // The three gaps lie above the frame, between it and the cancel button, and below that button.
    const int height = _height - top - finger() - 3 * gap;
    const QRectF frame(2 * gap, top + gap, _width - 4 * gap, height);
    drawButtons(std::clamp(height - 2 * gap, 1, finger()));
    m_start->setPosition(frame.right() - 2 * gap - m_start->width(), frame.center().y() - m_start->height() / 2);
    // The text starts at four gaps, so taking off five leaves one gap before the button. In a tiny
    // window both sizes stay at least 1.
    m_agreement->setSize(std::max(1, int(m_start->x()) - 5 * gap), std::max(1, height - 2 * gap), true);
    m_agreement->setPosition(4 * gap, frame.center().y() - m_agreement->getHeight() / 2.0);
    m_cancel->setPosition((_width - m_cancel->width()) / 2, frame.bottom() + gap);
    return frame;
}

// Both layouts call this on every redraw, but the bitmaps are made anew just for a changed window.
// So startSide must depend on nothing that changes while the window stays the same.
void TalkScreenRecognition::drawButtons(int startSide)
{
    if (std::exchange(m_drawnFor, {_width, _height}) == QSize(_width, _height))
        return;
    m_start->setBitmapData(drawIcon(IconId::StartRecognitionButton, startSide, startSide), true);
    m_cancel->setBitmapData(drawHangUpFace({int((_width - 1.5 * finger()) / 2), finger()}), true);
}

void TalkScreenRecognition::activateScreen()
{
    TalkScreenBase::activateScreen();
    m_agreement->activate();
}

void TalkScreenRecognition::deactivateScreen()
{
    TalkScreenBase::deactivateScreen();
    m_agreement->deactivate();
}

void TalkScreenRecognition::onStart() { CallManager::startRecognition(); }

void TalkScreenRecognition::dispose()
{
    if (_isDisposed)
        return;
    // The base's dispose calls deactivateScreen, which still uses the agreement, so the agreement
    // is disposed after it.
    TalkScreenBase::dispose();
    m_agreement->dispose();
}

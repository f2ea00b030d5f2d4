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
    m_start->show();
    m_cancel->show(showTime, cancelShown);
    m_mute->show(showTime, muteShown);
    m_loudspeaker->show(showTime, loudspeakerShown);
    drawView();
}

void TalkScreenRecognition::drawView()
{
    // Here the button shows where the sound will go.
    setRoundFace(*m_loudspeaker, call().loudspeaker ? IconId::SoundSwitchIcon2 : IconId::SoundSwitchIcon1, darkness);
    setRoundFace(*m_mute, call().mute ? IconId::MicOff : IconId::MicDown, darkness);
    const int margin = Config::DOUBLE_MARGIN();
    m_loudspeaker->setPosition(margin, margin + Config::APPLE_TOP_OFFSET());
    m_mute->setPosition(2 * margin + finger(), m_loudspeaker->y());

    const double top = m_mute->y() + finger();
    const int room = int(_height - top) - 6 * space();
    drawButtons(room);
    const double buttons = m_start->height() + m_cancel->height();
    m_agreement->setText(agreementFor(call().entryPointID));
    m_agreement->setSize(_width - 8 * Config::MARGIN(), std::max(leastText(), int(room - buttons)), true);
    const double content = m_agreement->getHeight() + 4 * space() + buttons;
    const double start = top + (_height - top - content) / 2;
    m_agreement->setPosition(4 * Config::MARGIN(), start + space());
    m_start->setPosition((_width - m_start->width()) / 2, m_agreement->y() + m_agreement->getHeight() + space());
    m_cancel->setPosition((_width - m_cancel->width()) / 2, m_start->y() + m_start->height() + 2 * space());

    Graphics& ground = _view->graphics();
    ground.clear();
    ground.fillRect(0, 0, _width, _height, CallColour::ground);
    ground.lineStyle(std::max(2, Config::fingers(0.02)), frameColour);
    ground.drawRoundRect(
        2 * Config::MARGIN(), start, _width - 4 * Config::MARGIN(), content - m_cancel->height() - space(), finger());
}

// Whoever agrees must see to what: the start button takes what text and cancel button leave.
void TalkScreenRecognition::drawButtons(int room)
{
    if (std::exchange(m_drawnFor, {_width, _height}) == QSize(_width, _height))
        return;
    const int largest = std::min(6 * finger(), int(_width / 1.6));
    const int side = std::clamp(room - leastText() - finger(), finger(), largest);
    m_start->setBitmapData(drawIcon(IconId::StartRecognitionButton, side, side), true);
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
    TalkScreenBase::dispose();
    m_agreement->dispose();
}

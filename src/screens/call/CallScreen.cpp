#include "screens/call/CallScreen.h"

#include "Config.h"
#include "gui/button/BitmapButton.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "screens/call/CallFace.h"
#include "screens/call/callFaces.h"
#include "sys/callManager/CallManager.h"
#include "sys/sound/SoundController.h"
#include "sys/theme/AppTheme.h"
#include "utils/TextUtils.h"
#include "vo/CallVO.h"

namespace {
constexpr double showTime = 0.3;
constexpr double showDelay = 0.4;
constexpr double pressedScale = 0.8;
constexpr double pulseScale = 1.1;
constexpr Rgb textColour = AppTheme::WHITE;

double finger() { return Config::FINGER_SIZE(); }
double leastTexts() { return 1.5 * finger(); } // a line for the name, one for the kind of call
}

void CallScreen::createView()
{
    BaseScreen::createView();
    m_avatar = make<CallFace>();
    m_name = make<Picture>();
    m_kind = make<Picture>();
    for (const auto& part : {std::shared_ptr<Picture>(m_avatar), m_name, m_kind})
        _view->addChild(part);
    m_audio = addButton();
    m_video = addButton();
    m_cancel = addButton();
    m_audio->tapCallback = bind<&CallScreen::onAudio>(this);
    m_video->tapCallback = bind<&CallScreen::onVideo>(this);
    m_cancel->tapCallback = bind<&CallScreen::onCancel>(this);
}

std::shared_ptr<BitmapButton> CallScreen::addButton()
{
    const auto button = make<BitmapButton>();
    button->setStandartButtonParams();
    button->setDownScale(pressedScale);
    button->setScaleBlink(pulseScale);
    button->setAlphaBlink(0);
    button->hide();
    _view->addChild(button);
    return button;
}

void CallScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = "Call screen";
    const CallVO& call = *CallManager::getCallVO();
    m_isIncoming = call.type == QLatin1String(CallManager::TYPE_INCOMING);
    m_isIdentification = call.videoRecognition;
    drawView(); // buttons grow from their middle
    for (const auto& button : {m_audio, m_video, m_cancel})
        if (button != m_video || !m_isIdentification)
            button->show(showTime, showDelay);
}

void CallScreen::drawFaces()
{
    const QSize half(int((_width - 1.25 * finger()) / 2), int(finger()));
    const auto draw = [half](IconId icon) {
        return Faces {drawWideFace({icon, half, CallColour::answer, CallColour::answerEdge}),
            drawWideFace({icon, half, CallColour::other, CallColour::otherEdge})};
    };
    m_audioFaces = draw(IconId::IconCallsS);
    m_videoFaces = draw(IconId::CallVideoIcon);
    m_cancel->setBitmapData(drawHangUpFace(m_isIdentification ? half : QSize(int(_width - finger()), half.height())));
}

void CallScreen::placeButtons()
{
    const double faceWidth = m_audioFaces.active->width();
    const double gap = 0.33 * (_width - 2 * faceWidth);
    const double right = 2 * gap + faceWidth;
    const double second = m_isIdentification ? 0 : finger() + Config::DOUBLE_MARGIN();
    // In a low window the room below the buttons gives way: it must be seen who calls.
    const double below
        = std::clamp(_height - finger() - second - leastTexts(), double(Config::DOUBLE_MARGIN()), finger());
    const double lower = _height - below - finger();
    const double upper = lower - second;
    m_audio->setPosition(gap, upper);
    m_video->setPosition(right, upper);
    // In a wide window their pulse would make them touch.
    for (const auto& button : {m_audio, m_video})
        button->setScaleBlink(std::min(pulseScale, 1 + gap / faceWidth));
    m_cancel->setPosition(m_isIdentification ? right : gap, lower);
    placeTexts(upper);
}

// The name is as large as leaves room for a small face; the face gets the rest. Where that is next to nothing, the
// texts stand alone.
void CallScreen::placeTexts(double bottom)
{
    const CallVO& call = *CallManager::getCallVO();
    const QString kind = m_isIdentification ? "Video Identification" : call.type.mid(4) + " Call...";
    m_kind->setBitmap(TextUtils::createTextFieldData({.text = kind,
        .width = double(_width),
        .fontSize = 0.36 * finger(),
        .textColor = textColour,
        .isTransparent = true}));
    const double room = bottom - m_kind->height() - Config::MARGIN() - finger();
    m_name->setBitmap(UI::renderTextByHeightWithMinMaxFontSize(
        {.text = call.name.isNull() ? QString("") : call.name,
            .width = double(_width) - Config::DOUBLE_MARGIN(),
            .height = std::max(finger() / 2, room - 2 * finger() - Config::DOUBLE_MARGIN()),
            .autoSize = AutoSize::None,
            .fontSize = 0.8 * finger(),
            .wordWrap = true,
            .textColor = textColour,
            .isTransparent = true},
        0.27 * finger()));
    const double face = std::min(room - m_name->height() - Config::DOUBLE_MARGIN() - finger(), _width - 2 * finger());
    const int diameter = face < finger() / 2 ? 0 : int(face);
    const double texts = m_name->height() + Config::MARGIN() + m_kind->height();
    const double top = diameter > 0 ? finger() + diameter + Config::DOUBLE_MARGIN() : (bottom - texts) / 2;
    if (m_isIdentification)
        m_avatar->showIcon(IconId::IconLogoCircle, diameter);
    else
        m_avatar->load(call.avatar, diameter);
    m_avatar->setPosition((_width - diameter) / 2, finger());
    m_name->setPosition((_width - m_name->width()) / 2, top);
    m_kind->setPosition((_width - m_kind->width()) / 2, m_name->y() + m_name->height() + Config::MARGIN());
}

void CallScreen::drawView()
{
    _view->graphics().clear();
    _view->graphics().fillRect(0, 0, _width, _height, 0x000000);
    if (const QSize size(_width, _height); std::exchange(m_drawnFor, size) != size) {
        drawFaces();
        placeButtons();
    }
    const bool isAudio = m_isIdentification || CallManager::getCallVO()->mode == QLatin1String(CallManager::MODE_AUDIO);
    m_audio->setBitmapData(isAudio ? m_audioFaces.active : m_audioFaces.other);
    m_video->setBitmapData(isAudio ? m_videoFaces.other : m_videoFaces.active);
    m_audio->setIsBlinking(isAudio && !m_isIdentification);
    m_video->setIsBlinking(!isAudio);
}

void CallScreen::activateScreen()
{
    BaseScreen::activateScreen();
    for (const auto& button : {m_audio, m_video, m_cancel})
        button->activate();
    CallManager::S_CALLVO_CHANGED.add(bind<&CallScreen::drawView>(this));
    drawView();
}

void CallScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    for (const auto& button : {m_audio, m_video, m_cancel})
        button->deactivate();
    CallManager::S_CALLVO_CHANGED.remove(bind<&CallScreen::drawView>(this));
}

void CallScreen::choose(const char* mode, BitmapButton& button)
{
    if (m_isIncoming) {
        button.deactivate();
        SoundController::stopAllSounds();
        CallManager::accept(mode);
    } else if (CallManager::getCallVO()->mode != QLatin1String(mode)) {
        CallManager::changeCallMode(mode);
    }
}

void CallScreen::onAudio() { choose(CallManager::MODE_AUDIO, *m_audio); }

void CallScreen::onVideo() { choose(CallManager::MODE_VIDEO, *m_video); }

void CallScreen::onCancel()
{
    m_cancel->deactivate();
    if (m_isIncoming)
        CallManager::reject();
    else
        CallManager::cancel();
}

void CallScreen::dispose()
{
    if (_isDisposed)
        return;
    deactivateScreen();
    m_avatar->dispose();
    for (const auto& button : {m_audio, m_video, m_cancel})
        button->dispose();
    BaseScreen::dispose();
}

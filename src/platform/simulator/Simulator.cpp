/*
 * Plays a phone on a desktop. The constructor reads the command line, sets up Qt, has the device's
 * facts written and only then makes the stage, the window and the driver, since each step needs
 * what the earlier ones left. run() enters Qt's event loop, where beat() starts its own timer anew
 * after each frame: it turns the display, opens or closes the played keyboard, ticks the stage,
 * hands the painted region to the window and lets a script step. Window and driver may be null, so
 * they are tested before use.
 */
#include "platform/simulator/Simulator.h"

#include "platform/Application.h"
#include "platform/Attention.h"
#include "platform/Device.h"
#include "platform/PushClient.h"
#include "platform/ScreenTurn.h"
#include "platform/Settings.h"
#include "platform/Stage.h"
#include "platform/TextField.h"
#include "platform/simulator/Driver.h"
#include "platform/simulator/Finger.h"
#include "platform/simulator/PlayedDevices.h"
#include "platform/simulator/Window.h"

#include <QDir>
#include <QIcon>
#include <QLocale>
#include <QPainter>
#include <QScreen>
#include <QTextStream>
#include <QtWidgets/QApplication>

#include <cmath>

namespace {
constexpr double keyboardPart = 0.387; // of the longer side
constexpr double mostOfScreen = 0.5; // when the phone lies
constexpr QRgb keyboardColour = 0xFFD1D5DB;
constexpr QSizeF smallestWindow {320, 480};

// Help that was asked for goes to stdout, a complaint to stderr. Qt::endl flushes the text before
// std::exit, which unwinds no stack: a half-made Simulator is not destroyed.
[[noreturn]] void end(const QString& message, int code)
{
    QTextStream(code == 0 ? stdout : stderr) << message << Qt::endl;
    std::exit(code);
}

QStringList argumentsOf(int argc, char** argv)
{
    QStringList arguments;
    for (int i = 1; i < argc; ++i)
        arguments += QString::fromLocal8Bit(argv[i]);
    return arguments;
}

// 96 dots per inch count as 1: a screen with 144 and a pixel ratio of 1 gives 1.5, one with 72 is
// raised from 0.75 to 1.
double scaleOfScreen()
{
    const QScreen* const screen = QGuiApplication::primaryScreen();
    return screen ? std::max(1.0, screen->logicalDotsPerInch() / 96 * screen->devicePixelRatio()) : 1;
}

void callUser()
{
    if (QGuiApplication::applicationState() == Qt::ApplicationActive)
        return;
    // An alert of 0 lasts until the window becomes active, so it needs no end of its own.
    for (QWindow* const window : QGuiApplication::topLevelWindows())
        window->alert(0);
}

// With region, as phones name them; the system may name the bare language first.
QStringList languages()
{
    QStringList names = QLocale::system().uiLanguages();
    // Being stable, it keeps the user's order within both groups: de, de-DE, en, en-US becomes
    // de-DE, en-US, de, en.
    std::stable_partition(
        names.begin(), names.end(), [](const QString& name) { return name.contains(QLatin1Char('-')); });
    return names;
}
}

Simulator::Simulator(int argc, char** argv)
    : m_options(SimulatorOptions::parse(argumentsOf(argc, argv)))
{
    // A problem wins over help: "--help --foo" sets help, but the parser stops at "--foo", and the
    // exit code is 2.
    if (!m_options.problem.isEmpty())
        end(m_options.problem + QLatin1Char('\n') + SimulatorOptions::usage(), 2);
    if (m_options.help)
        end(SimulatorOptions::usage(), 0);
    for (const QString& file : m_options.settings)
        if (!Settings::load(file))
            end(QStringLiteral("\"%1\" is no JSON object").arg(file), 2);

    // A pixel of the stage is one of the screen.
    qputenv("QT_ENABLE_HIGHDPI_SCALING", "0");
    // Qt reads these variables while the application object is made, so they must be set before
    // it.
    if (m_options.headless)
        qputenv("QT_QPA_PLATFORM", "offscreen");
    // Qt knows options of the same names, and must not see these.
    static int none = 1;
    // Qt keeps a reference to the count for as long as the application lives, hence the static. A
    // count of 1 leaves it just the program's name.
    if (hasUser()) // who is offered the dialogs of his desktop
        m_application = std::make_unique<QApplication>(none, argv);
    else
        m_application = std::make_unique<QGuiApplication>(none, argv);
    QGuiApplication::setApplicationName(QStringLiteral("messenger"));
    // The window's closing is the app's exit, which comes first.
    QGuiApplication::setQuitOnLastWindowClosed(false);

    if (hasUser())
        m_options.pose.scale = scaleOfScreen();
    // The scale must be set before this call, and the stage made after it, since it fills in a
    // size that was not given. What is added to the facts below comes after it, too.
    m_options.pose.take();
    PlayedDevices::provide(m_options.headless);
    Device::Facts& facts = Device::facts();
    facts.languages = languages();
    // A relative folder is bound to the current directory here, so a later change of directory
    // does not move it.
    if (!m_options.storage.isEmpty())
        facts.storageFolder = QDir(m_options.storage).absolutePath();
#ifndef QT_NO_DEBUG
    facts.debugBuild = true;
#endif

    m_stage = make<Stage>(m_options.pose.size);
    if (!m_options.headless)
        m_window = std::make_unique<Window>(*m_stage, [this](QPainter& painter) { paintKeyboard(painter); });
    if (!m_options.drive.isEmpty())
        m_driver = std::make_unique<Driver>(*this, m_options.drive, m_options.headless);
}

Simulator::~Simulator()
{
    // The window keeps a plain reference to the stage and a function that calls this object, so it
    // goes before both. The application is a member and outlives this body, so ended objects are
    // freed while it still exists.
    m_driver.reset();
    m_window.reset();
    m_stage.reset();
    Object::freeEnded();
}

// With other windows beside this one, and on a screen that may be low.
void Simulator::fitToDesktop()
{
    const Pose& pose = m_options.pose;
    // The geometry comes in Qt's units, the pose in pixels: 1280x720 at a ratio of 1.5 is a screen
    // of 1920x1080.
    const double ratio = m_window->devicePixelRatio();
    const QSize screen = m_window->screen()->availableGeometry().size() * ratio;
    m_window->setIcon(QIcon(QStringLiteral(":/assets/pictures/logo-disc.svg")));
    // Phones and scripts need each of their pixels.
    if (Device::facts().isPhone || m_driver)
        return m_window->setZoom(pose.zoomWithin(screen));
    resize({pose.size.width(), pose.heightWithin(screen.height())});
    // The scale enlarges the limit, and the ratio brings it back to Qt's units: with a scale of
    // 1.5 and a ratio of 1 it is 480x720.
    m_window->setMinimumSize((smallestWindow * pose.scale / ratio).toSize());
    Attention::onAsked().add(&callUser);
}

int Simulator::run()
{
    if (m_window) {
        fitToDesktop();
        m_window->show();
    }
    // A script decides itself when the app goes to the background.
    if (m_window && !m_driver)
        QObject::connect(m_application.get(), &QGuiApplication::applicationStateChanged,
            [this](Qt::ApplicationState state) { setActive(state == Qt::ApplicationActive); });
    // This first activation also invokes the app. When the window's own activation is reported
    // later, changeActive() finds nothing new and the app is not invoked twice.
    setActive(true);
    m_timer.setSingleShot(true);
    m_timer.setTimerType(Qt::PreciseTimer);
    QObject::connect(&m_timer, &QTimer::timeout, [this] { beat(); });
    m_clock.start();
    m_timer.start(0);
    return QGuiApplication::exec();
}

void Simulator::beat()
{
    // A rate of 60 gives 16.7 ms. The lower bound of 1 keeps a rate of zero from dividing by it,
    // so a beat is at most a second long.
    const double period = 1000 / std::max(1.0, m_stage->frameRate());
    const auto now = [this] { return double(m_clock.nsecsElapsed()) / 1e6; };
    // After a pause the beat starts anew: lost frames are not made up for.
    m_due = std::max(m_due, now() - period);

    // Size and keyboard are settled before the tick, so that the frame is already laid out for
    // them.
    turnDisplay();
    followFocus();
    Application::guarded([this] { m_frameTimes.tick(*m_stage); });
    if (m_window)
        m_window->update(m_stage->painted());
    if (m_driver)
        m_driver->step();

    // The next beat counts from when this one was due, not from its end, so small delays don't add
    // up. Due at 100 and done at 104, the next is due at 116.7: the timer gets 13 ms. A time
    // already past gives 0.
    m_due += period;
    m_timer.start(std::max(0, int(std::lround(m_due - now()))));
}

void Simulator::followFocus()
{
    const bool isPhone = m_options.pose.platform != QLatin1String("desktop");
    const auto field = isPhone ? m_stage->focus() : nullptr;
    // A tap on the focused field brings back the keyboard that closeKeyboard() sent away; so does
    // a move of the focus to another field.
    const bool isTapped = field && m_stage->pointerIsDown() && m_stage->hit(m_stage->pointer()) == field;
    if (isTapped || field != m_withoutKeyboard.lock())
        m_withoutKeyboard.reset();
    const bool open = field && field->takesKeyboard() && field != m_withoutKeyboard.lock();
    // This must come before m_typedInto is cleared, because keepsKeyboard() asks that field.
    if (!field && keepsKeyboard())
        return;
    m_typedInto = open ? field : nullptr;
    const QSize size = m_stage->size();
    // On 720x1280 this is 1280 * 0.387, so 495 pixels. Lying at 1280x720 the same 495 would leave
    // too little, and half the height, 360, is taken.
    const double full = std::min(std::max(size.width(), size.height()) * keyboardPart, size.height() * mostOfScreen);
    const int height = open ? int(std::lround(full)) : 0;
    if (height == m_stage->keyboardHeight())
        return;
    m_stage->setKeyboardHeight(height);
    // The keyboard is painted over the stage's image, so the window has to paint anew even where
    // the stage itself did not change.
    if (m_window)
        m_window->requestUpdate();
}

// An iPhone's user may scroll what he writes about. Its keyboard goes once he has let go, or with its field.
bool Simulator::keepsKeyboard() const
{
    const auto field = m_typedInto.lock();
    return m_options.pose.platform == QLatin1String("ios") && field && field->stage() && m_stage->pointerIsDown();
}

// Only notes the field; the next followFocus() closes the keyboard.
void Simulator::closeKeyboard() { m_withoutKeyboard = m_stage->focus(); }

void Simulator::resize(QSize size)
{
    if (m_window)
        m_window->resizePixels(size);
    // The stage comes last: should the window's resize event already have given it a rounded size,
    // the exact one replaces it.
    m_stage->resize(size);
}

void Simulator::rotate()
{
    const bool upright = m_stage->orientation() == QLatin1String("default");
    m_stage->setOrientation(upright ? QStringLiteral("rotatedLeft") : QStringLiteral("default"));
    turnDisplay();
}

void Simulator::turnDisplay()
{
    // On an iPhone the app stays upright, and turns by itself what is to turn.
    const bool staysUpright = m_options.pose.platform == QLatin1String("ios")
        || (m_options.pose.platform == QLatin1String("android") && ScreenTurn::isKeptUpright());
    const bool isTurned = !staysUpright && m_stage->orientation() != QLatin1String("default");
    // Called with every beat, so only a change may swap the sides: 720x1280 becomes 1280x720 once
    // and goes back once.
    if (std::exchange(m_isDisplayTurned, isTurned) != isTurned)
        resize(m_stage->size().transposed());
}

bool Simulator::changeActive(bool active)
{
    if (active == m_active)
        return false;
    // Set before the app is called, so a handler that asks for the same state again is turned away
    // above.
    m_active = active;
    if (!active)
        Finger::take(*m_stage);
    Application::guarded([active] { (active ? Application::onActivate() : Application::onDeactivate()).call(); });
    return true;
}

void Simulator::setActive(bool active)
{
    if (changeActive(active) && active)
        Application::guarded([] { Application::onInvoke().call(QStringLiteral("standard"), {}); });
}

void Simulator::openNotification(const QJsonObject& data)
{
    // Not setActive(), which would invoke the app as "standard" before the notification does.
    changeActive(true);
    Application::guarded([&data] {
        Application::onInvoke().call(QStringLiteral("notification"), {});
        PushClient::onResumed().call(data);
    });
}

QImage Simulator::screen() const
{
    QImage image = m_stage->image();
    // QImage shares its data until written to, so this draws into a copy and leaves the stage's
    // picture without the keyboard.
    QPainter painter(&image);
    paintKeyboard(painter);
    return image;
}

// Works in pixels of the stage; a caller whose painter uses other units must scale it first.
void Simulator::paintKeyboard(QPainter& painter) const
{
    const QSize size = m_stage->size();
    const int height = m_stage->keyboardHeight();
    if (height > 0)
        painter.fillRect(0, size.height() - height, size.width(), height, QColor(keyboardColour));
}

/*
 * Plays a script of user actions against the simulator and ends the program with an error if one
 * fails. The constructor reads the script, with those it includes, into one list of checked lines.
 * step() then calls the current line's method once for each frame until it returns true, and
 * clears what that command has remembered. Commands therefore never block: they look at the stage,
 * act a little and return. fail() ends the run at the current line, but returns to its caller.
 */
#include "platform/simulator/Driver.h"

#include "platform/Application.h"
#include "platform/Reachability.h"
#include "platform/Stage.h"
#include "platform/simulator/Finger.h"
#include "platform/simulator/Keys.h"
#include "platform/simulator/PhoneMedia.h"
#include "platform/simulator/PhoneSide.h"
#include "platform/simulator/Pose.h"
#include "platform/simulator/Simulator.h"
#include "platform/simulator/TextFinder.h"
#include "utils/Json.h"

#include <QDir>
#include <QFile>
#include <QRegularExpression>
#include <QTextStream>

namespace {
constexpr double patience = 30; // seconds
constexpr double patienceWithCovers = 2;
constexpr int calmFrames = 3;
constexpr double largeChange = 0.2; // of the screen
constexpr double tapTime = 60;
constexpr double holdTime = 1200;
constexpr qint64 doubleTapTime = 320; // no tap follows another sooner, unless it is meant to
constexpr double dragTime = 300;

// Words are parted by blanks; those in quotes and JSON may hold some. "#" starts a comment.
QStringList wordsOf(const QString& line)
{
    // Tried in this order: a text in quotes, a comment, JSON up to the last brace of the line, a
    // bare word. The line tap "Log in" # now gives the words tap and Log in. A "#" inside a bare
    // word, as in a#b, belongs to the word.
    static const QRegularExpression word(R"re("((?:[^"\\]|\\.)*)"|#.*|(\{.*\}|\S+))re");
    QStringList words;
    for (auto matches = word.globalMatch(line); matches.hasNext();) {
        const QRegularExpressionMatch match = matches.next();
        if (match.captured(0).startsWith(QLatin1Char('#')))
            break;
        const bool quoted = match.captured(0).startsWith(QLatin1Char('"'));
        // Only \" and \n are resolved, and only inside quotes. JSON and bare words keep their
        // backslashes for whoever parses them.
        words += quoted ? match.captured(1).replace("\\\"", "\"").replace("\\n", "\n") : match.captured(2);
    }
    return words;
}

// For scripts that can't be read or understood. The exit code 2 sets them apart from a step that
// failed, which ends with 1.
[[noreturn]] void end(const QString& message)
{
    QTextStream(stderr) << message << Qt::endl;
    std::exit(2);
}

QTextStream& out()
{
    // Never destroyed, so nothing flushes it when the program ends; the commands that write to it
    // flush it themselves.
    static auto* stream = new QTextStream(stdout);
    return *stream;
}
}

// Each row has the name, the arguments as an error message shows them, the fewest and the most
// words, and the method. A row without a method stands for including another script.
const Driver::Command Driver::commands[] = {
    {"tap", "\"text\" | x y", 1, 2, &Driver::tap},
    {"taptwice", "\"text\" | x y", 1, 2, &Driver::tapTwice},
    {"hold", "\"text\" | x y", 1, 2, &Driver::hold},
    {"drag", "x1 y1 x2 y2 [milliseconds]", 4, 5, &Driver::drag},
    {"press", "finger x y", 3, 3, &Driver::press},
    {"move", "finger x y", 3, 3, &Driver::move},
    {"lift", "finger x y", 3, 3, &Driver::lift},
    {"take", "", 0, 0, &Driver::take},
    {"wheel", "x y lines", 3, 3, &Driver::wheel},
    {"type", "text", 1, 99, &Driver::type},
    {"hidekeyboard", "", 0, 0, &Driver::hideKeyboard},
    {"key", "back | enter | backspace | escape | left ...", 1, 1, &Driver::key},
    {"wait", "\"text\" [seconds]", 1, 2, &Driver::wait},
    {"waitgone", "\"text\" [seconds]", 1, 2, &Driver::waitGone},
    {"sleep", "seconds", 1, 1, &Driver::sleep},
    {"shot", "file.png", 1, 1, &Driver::shot},
    {"frames", "\"title\"", 1, 1, &Driver::frames},
    {"log", "", 0, 0, &Driver::log},
    {"resize", "WIDTHxHEIGHT", 1, 1, &Driver::resize},
    {"rotate", "", 0, 0, &Driver::rotate},
    {"background", "", 0, 0, &Driver::background},
    {"foreground", "", 0, 0, &Driver::foreground},
    {"network", "on | off", 1, 1, &Driver::network},
    {"allow", "microphone on | off", 2, 2, &Driver::allow},
    {"invoke", "reason [arguments]", 1, 99, &Driver::invoke},
    {"sms", "code", 1, 1, &Driver::sms},
    {"notify", "{message}", 1, 1, &Driver::notify},
    {"push", "{data}", 1, 1, &Driver::push},
    {"status", "code [level]", 1, 2, &Driver::status},
    {"bank", "order [answer]", 1, 2, &Driver::bank},
    {"quit", "", 0, 0, &Driver::quit},
    {"play", "other-script.txt", 1, 1, nullptr},
};

Driver::Driver(Simulator& simulator, const QString& file, bool quitsAtEnd)
    : m_simulator(simulator)
    , m_bank(simulator.settingsFile())
    , m_file(file)
    , m_quitsAtEnd(quitsAtEnd)
{
    // The whole script is read before the first step, so a misspelt command in its last line ends
    // the program before anything has been touched.
    read(file);
}

void Driver::read(const QString& file)
{
    QFile script(file);
    if (!script.open(QIODevice::ReadOnly))
        end(file + QStringLiteral(" can't be read"));
    const QStringList lines = QString::fromUtf8(script.readAll()).split(QLatin1Char('\n'));
    for (int i = 0; i < lines.size(); ++i) {
        QStringList words = wordsOf(lines[i]);
        if (words.isEmpty())
            continue;
        const QString name = words.takeFirst();
        const auto command = std::find_if(std::begin(commands), std::end(commands),
            [&name](const Command& row) { return name == QLatin1String(row.name); });
        const bool known = command != std::end(commands);
        const QString place = QStringLiteral("%1:%2: %3").arg(file).arg(i + 1).arg(name);
        if (!known)
            end(place + QStringLiteral(" is no command"));
        // The methods rely on this check: they use words up to the fewest without asking, and test
        // the size only for the optional ones, as drag does for its fifth.
        if (words.size() < command->fewest || words.size() > command->most)
            end(place + QStringLiteral(" takes: ") + QLatin1String(command->arguments));
        // An included script leaves no line of its own; its lines are put in its place. Its path
        // is taken from the folder of the script that names it.
        if (command->run)
            m_lines.push_back({.file = file, .number = i + 1, .command = command, .words = words});
        else
            read(QFileInfo(file).dir().filePath(words[0]));
    }
}

void Driver::step()
{
    if (m_ended)
        return;
    // Reached one step after the last command is done, also at once for an empty script. Without
    // quitsAtEnd the app simply goes on running.
    if (m_next == m_lines.size()) {
        m_ended = true;
        if (m_quitsAtEnd)
            Application::exit();
        return;
    }
    // Times are counted from a command's first frame, so each command has its full patience
    // however long those before it took.
    if (m_frame == 0)
        m_clock.start();
    const Line& line = m_lines[m_next];
    const bool done = (this->*line.command->run)(line.words);
    ++m_frame;
    // A command that failed or quit must not be passed over, even if it returns true.
    if (!done || m_ended)
        return;
    // The next command starts with clean state. Only m_released is kept, because the pause between
    // two taps has to be measured across commands.
    ++m_next;
    m_frame = 0;
    m_from.reset();
    m_lastSeen.reset();
    m_calmFrames = 0;
    m_pressed = -1;
    m_taps = 0;
}

void Driver::fail(const QString& reason)
{
    // Commands go on after a failure until they return, and may fail again on the way. Only the
    // first reason is told.
    if (m_ended)
        return;
    m_ended = true;
    const Line& line = m_lines[m_next];
    const QString picture = m_file + QStringLiteral(".failed.png");
    const bool saved = m_simulator.screen().save(picture);
    QTextStream error(stderr);
    error << line.file << ':' << line.number << ": " << line.command->name << ' ' << line.words.join(QLatin1Char(' '))
          << ": " << reason << "\nOn the screen:\n";
    // Lists the texts that are on the stage, so that a wrong or misspelt text can be recognised
    // without the picture.
    for (const TextFinder::Found& seen : TextFinder(m_simulator.stage()).texts())
        error << "  " << seen.text << '\n';
    if (saved)
        error << "Picture: " << picture << Qt::endl;
    Application::exit(1);
}

double Driver::number(const QString& word)
{
    bool valid = false;
    const double value = word.toDouble(&valid);
    if (!valid)
        fail(QStringLiteral("\"%1\" is no number").arg(word));
    // After a failure this is 0. Callers may go on with it, since the script has ended by then and
    // gesture() presses nothing any more.
    return value;
}

QJsonObject Driver::object(const QString& word)
{
    const QJsonValue value = Json::parse(word);
    if (!value.isObject())
        fail(QStringLiteral("that is no JSON object"));
    return value.toObject();
}

// Nothing is hit before the end of a slide.
bool Driver::standsStill()
{
    // Adds up the areas painted in this frame. On a stage of 400 by 800 the limit is 64000: a
    // painted box of 400 by 200 has 80000 and starts the count again, a blinking cursor does not.
    // Three calm frames in a row are enough, and after two seconds the command goes on regardless,
    // so that an endless animation can't hold it up.
    const Stage& stage = m_simulator.stage();
    double changed = 0;
    for (const QRect& box : stage.painted())
        changed += double(box.width()) * box.height();
    m_calmFrames = changed > largeChange * stage.width() * stage.height() ? 0 : m_calmFrames + 1;
    return m_calmFrames >= calmFrames || seconds() > patienceWithCovers;
}

bool Driver::locate(const QStringList& words)
{
    // The point is settled once for each command. Later frames of the gesture start from it even
    // if the text moves away.
    if (m_from)
        return true;
    // Waits until 320 milliseconds have passed since the last release, or two tap commands in a
    // row could be taken for one double tap.
    const bool isSoon = m_released.isValid() && m_released.elapsed() < doubleTapTime;
    if ((isSoon && m_taps == 0) || !standsStill())
        return false;
    // Two words are always a point, so a text with a blank needs quotes: tap Log in fails because
    // "Log" is no number.
    if (words.size() == 2) {
        m_from = {number(words[0]), number(words[1])};
        return true;
    }
    const auto found = TextFinder(m_simulator.stage()).find(words[0]);
    // Place and opacity together, so that a text that is still fading in counts as moving.
    const auto now = found ? std::optional(std::pair(found->box, found->alpha)) : std::nullopt;
    // For two seconds the text has to take the press itself. After that it is pressed at its place
    // in any case.
    const bool isFree = found && (found->takesPress() || seconds() > patienceWithCovers);
    // The text must look the same in two looks in a row. The first look never suffices, since
    // m_lastSeen is empty at the start of a command.
    if (now && now == m_lastSeen && isFree)
        m_from = now->first.center();
    else if (seconds() > patience)
        fail(now ? QStringLiteral("the text does not stand still") : QStringLiteral("there is no such text"));
    m_lastSeen = now;
    return m_from.has_value();
}

// Spreads one touch over several frames: the first call presses, the following ones move, and the
// one after the time is up releases. A drag from x 100 to 300 in 300 milliseconds is at 200 after
// 150.
bool Driver::gesture(QPointF to, double milliseconds)
{
    // A word that was no number has already ended the script, so nothing is pressed at the 0 that
    // stands in for it.
    if (m_ended)
        return true;
    Stage& stage = m_simulator.stage();
    if (m_pressed < 0) {
        m_pressed = m_clock.elapsed();
        Finger::press(stage, *m_from);
        return false;
    }
    // At least one millisecond is assumed, so that a drag with a duration of 0 does not divide by
    // zero.
    const double part = std::min(1.0, double(m_clock.elapsed() - m_pressed) / std::max(1.0, milliseconds));
    // A tap or hold stays where it is and sends no moves.
    if (to != *m_from)
        Finger::move(stage, *m_from + (to - *m_from) * part);
    if (part < 1)
        return false;
    Finger::release(stage, to);
    m_released.start();
    return true;
}

bool Driver::tap(const QStringList& words) { return locate(words) && gesture(*m_from, tapTime); }

// The second tap follows in the next frame.
bool Driver::tapTwice(const QStringList& words)
{
    if (!tap(words))
        return false;
    // Lets gesture() press anew while m_from stays, so both taps hit the same point. The first
    // round returns false with m_taps at 1, the second ends the command.
    m_pressed = -1;
    return ++m_taps == 2;
}

bool Driver::hold(const QStringList& words) { return locate(words) && gesture(*m_from, holdTime); }

bool Driver::drag(const QStringList& words)
{
    // Only the first two words go to locate(), which takes them for a point. A drag therefore
    // can't start from a text.
    return locate(words.mid(0, 2))
        && gesture({number(words[2]), number(words[3])}, words.size() > 4 ? number(words[4]) : dragTime);
}

// Several fingers, by their numbers.
bool Driver::press(const QStringList& words) { return moveFinger(words, Finger::press); }

bool Driver::move(const QStringList& words) { return moveFinger(words, Finger::move); }

bool Driver::lift(const QStringList& words) { return moveFinger(words, Finger::release); }

// The words are finger, x and y. It acts in the same frame and does not wait for the screen to
// stand still, so several fingers can be down while something moves.
bool Driver::moveFinger(const QStringList& words, void (*act)(Stage& stage, QPointF point, int number))
{
    act(m_simulator.stage(), {number(words[1]), number(words[2])}, int(number(words[0])));
    return true;
}

// The system takes them all away, as for a gesture of its own.
bool Driver::take(const QStringList&)
{
    Finger::take(m_simulator.stage());
    return true;
}

// This phone's own: nobody else's is touched.
bool Driver::network(const QStringList& words)
{
    Reachability::setNetwork(words[0] == QLatin1String("on"));
    return true;
}

// The user changes his mind in the phone's settings.
bool Driver::allow(const QStringList& words)
{
    if (words[0] == QLatin1String("microphone"))
        PhoneMedia::allowMicrophone(words[1] == QLatin1String("on"));
    else
        fail(QStringLiteral("nobody is asked for that"));
    return true;
}

bool Driver::wheel(const QStringList& words)
{
    m_simulator.stage().wheel({number(words[0]), number(words[1])}, number(words[2]));
    return true;
}

bool Driver::type(const QStringList& words)
{
    // One character for each frame, counted in code points, so that an emoji is not cut into its
    // surrogates. "hi" takes two frames, and an empty text is done in the first. Bare words are
    // joined by single blanks; more than one in a row needs quotes.
    const QList<uint> characters = words.join(QLatin1Char(' ')).toUcs4();
    if (m_frame < characters.size()) {
        const char32_t character = characters[m_frame];
        Keys::type(m_simulator.stage(), QString::fromUcs4(&character, 1));
    }
    return m_frame + 1 >= characters.size();
}

bool Driver::key(const QStringList& words)
{
    if (!Keys::press(m_simulator.stage(), words[0]))
        fail(QStringLiteral("there is no such key"));
    return true;
}

bool Driver::hideKeyboard(const QStringList&)
{
    // Asked for once; the later frames only watch the focus. If it is still there after two
    // seconds, the script goes on without a failure.
    if (m_frame == 0)
        m_simulator.closeKeyboard();
    // The app lets go of the field once the keyboard has slid away.
    return !m_simulator.stage().focus() || seconds() > patienceWithCovers;
}

bool Driver::waitUntil(bool isThere, const QStringList& words)
{
    // Looked at before the time, so a text that is already right passes even with 0 seconds.
    // Without a number the patience is 30 seconds.
    if (TextFinder(m_simulator.stage()).find(words[0]).has_value() == isThere)
        return true;
    if (seconds() > (words.size() > 1 ? number(words[1]) : patience))
        fail(isThere ? QStringLiteral("it did not come") : QStringLiteral("it did not go"));
    return false;
}

bool Driver::wait(const QStringList& words) { return waitUntil(true, words); }

bool Driver::waitGone(const QStringList& words) { return waitUntil(false, words); }

bool Driver::sleep(const QStringList& words) { return seconds() >= number(words[0]); }

bool Driver::shot(const QStringList& words)
{
    // Lives until the method returns and so spans the whole saving.
    const FrameTimes::Pause pause;
    if (!m_simulator.screen().save(words[0]))
        fail(QStringLiteral("the file can't be written"));
    return true;
}

// What the frames since the last such line have cost.
bool Driver::frames(const QStringList& words)
{
    out() << words[0] << ": " << m_simulator.frameTimes().report();
    out().flush();
    return true;
}

bool Driver::log(const QStringList&)
{
    // Prints the middle of each text in whole numbers, in the order tap takes them: the line "120
    // 300  Log in" can be used as tap 120 300.
    for (const TextFinder::Found& seen : TextFinder(m_simulator.stage()).texts())
        out() << int(seen.box.center().x()) << ' ' << int(seen.box.center().y()) << "  " << seen.text << '\n';
    out().flush();
    return true;
}

bool Driver::resize(const QStringList& words)
{
    const QSize size = Pose::parseSize(words[0]);
    // A width or height of 0 or less counts as no size too.
    if (size.isEmpty())
        fail(QStringLiteral("that is no size"));
    else
        m_simulator.resize(size);
    return true;
}

bool Driver::rotate(const QStringList&)
{
    m_simulator.rotate();
    return true;
}

bool Driver::background(const QStringList&)
{
    m_simulator.setActive(false);
    return true;
}

bool Driver::foreground(const QStringList&)
{
    m_simulator.setActive(true);
    return true;
}

bool Driver::invoke(const QStringList& words)
{
    Application::guarded([&words] { Application::onInvoke().call(words[0], words.mid(1)); });
    return true;
}

// A message with the login code.
bool Driver::sms(const QStringList& words)
{
    const auto phone = PhoneSide::current();
    // Fails on a desktop, where there is no phone, as well as on a phone that returns false.
    if (!phone || !phone->receiveSms(words[0] + " is your code for Morvane"))
        fail(QStringLiteral("this phone does not show the app its messages"));
    return true;
}

// A chat message comes as a notification.
bool Driver::notify(const QStringList& words)
{
    const QJsonObject message = object(words[0]);
    // Without a phone the message is dropped and the command still succeeds; only text that is no
    // JSON object fails.
    if (const auto phone = PhoneSide::current())
        phone->keepMessage(Json::write(message));
    return true;
}

// The user opens the app by a notification.
bool Driver::push(const QStringList& words)
{
    m_simulator.openNotification(object(words[0]));
    return true;
}

// Something happens in a view of the phone's own code.
bool Driver::status(const QStringList& words)
{
    // The second word may be missing; value() then gives an empty text.
    if (const auto phone = PhoneSide::current())
        phone->report(words[0], words.value(1));
    else
        fail(QStringLiteral("a desktop has no such views"));
    return true;
}

// An order to the bank on this machine, and what it has to answer.
bool Driver::bank(const QStringList& words)
{
    // Sent in the first frame only. The later frames look for the answer, so the app keeps running
    // while the bank works.
    if (m_frame == 0 && !m_bank.order(words[0]))
        fail(QStringLiteral("there is no bank that listens"));
    const auto answer = m_bank.answer();
    if (!answer && seconds() > patience)
        fail(QStringLiteral("the bank does not answer"));
    if (!answer)
        return false;
    // With an expected text the answer has to say it, and then even an error can be the right
    // answer. Without one, everything passes that does not begin with "error".
    if (words.size() > 1 ? !TextFinder::says(*answer, words[1]) : answer->startsWith(QLatin1String("error")))
        fail(QStringLiteral("the bank answers: ") + *answer);
    return true;
}

bool Driver::quit(const QStringList&)
{
    // Keeps step() from running the lines that follow while the app is closing. It leaves the app
    // even if the script was started without quitsAtEnd.
    m_ended = true;
    Application::exit();
    return true;
}

/*
 * Plays a random way through the app and fails where turning the phone and turning it back leaves
 * something changed. The test drives one Walk: start() opens a posture, step() lets the Hand act
 * and then checks, use() looks at everything, leave() goes back home. Look and Scene record the
 * stage before and after; the Look finds a difference, and the places of the texts decide whether
 * a list has merely scrolled. Complaints pass through complain(), which reports the same text
 * once. The posture is kept in m_isLying, which has to change with each call of lay().
 */
#include "Complaints.h"
#include "Hand.h"
#include "Look.h"

#include "MobileGui.h"
#include "langs/Lang.h"
#include "platform/Device.h"
#include "platform/Sprite.h"
#include "screens/RootScreen.h"
#include "screens/base/ScreenManager.h"
#include "sys/auth/Auth.h"
#include "sys/callManager/CallManager.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/overlays/Overlays.h"
#include "sys/softKeyboard/Keyboard.h"
#include "type/ScreenClass.h"

#include <QDir>
#include <QSet>

#include <cstdio>

// Whatever somebody does: when he turns the phone and turns it back, all is as it was.
//
// The way begins at a row of the posture test. SEED=17 plays it again, STEPS=200 makes it longer, ROW=chat says where
// it begins.

namespace {
constexpr int usualSteps = 12;
constexpr int longestText = 1000;
constexpr int longestMoment = 25; // frames in which a screen may still be on its way

// Falls back to the usual value when the variable is unset or no integer, so STEPS=abc walks 12
// steps.
int number(const char* name, int usual)
{
    bool isGiven = false;
    const int given = qEnvironmentVariableIntValue(name, &isGiven);
    return isGiven ? given : usual;
}

// --- What a list may do ---

struct Word {
    QString text;
    QRectF box;
    QRectF window; // the part of the stage in which it can be seen
    std::shared_ptr<Node> mover {}; // what moves in the window
};

struct Scene {
    explicit Scene(const Stage& stage)
    {
        for (const TextFinder::Found& text : TextFinder(stage).texts()) {
            Word word {text.text, text.whole, QRectF({}, stage.size())};
            // Climbs from the text to the root. Every clip on the way narrows the window, while
            // the mover stays the node just below the innermost clip: in a list within a list, the
            // inner one is followed.
            for (std::shared_ptr<Node> node = text.node; node->parent(); node = node->parent())
                if (const auto window = node->parent(); window->clip()) {
                    word.window &= window->stageMatrix().map(*window->clip());
                    if (!word.mover)
                        word.mover = node;
                }
            words.push_back(word);
        }
        for (const auto& child : stage.children())
            notePlaces(child);
    }

    // Keys are bare addresses. The words of a scene hold their movers, so such an address can't
    // pass to a new node while the scene lives.
    void notePlaces(const std::shared_ptr<Node>& node)
    {
        places[node.get()] = node->toStage({});
        if (const auto sprite = std::dynamic_pointer_cast<Sprite>(node))
            for (const auto& child : sprite->children())
                notePlaces(child);
    }

    // Each text still stands there, or its list has moved.
    bool isExplainedBy(const Scene& other) const
    {
        // If the mover went up by 30, the text is looked for 30 higher, and may be missing if its
        // box no longer fits wholly in the window. Without a mover, or when the other scene lacks
        // it, the shift is zero and the text has to be where it was, within 2 units across and
        // down together.
        return std::ranges::all_of(words, [&](const Word& word) {
            const auto place = other.places.find(word.mover.get());
            const QPointF moved = place == other.places.end() ? QPointF() : place->second - places.at(word.mover.get());
            const QRectF box = word.box.translated(moved);
            return (!moved.isNull() && !word.window.contains(box))
                || std::ranges::any_of(other.words, [&](const Word& one) {
                       return one.text == word.text && (one.box.center() - box.center()).manhattanLength() <= 2;
                   });
        });
    }

    std::vector<Word> words {};
    std::map<const Node*, QPointF> places {};
};

// The tabs of the payments show the chosen one again.
bool hasMovedTabs(const Scene& before, const Scene& after)
{
    // Gathers the heights of texts that have no exact twin in the other scene. Two tabs that slid
    // sideways give four entries, two before and two after, at one height. A spread of 2 or more
    // means that something else has changed, too.
    std::vector<double> places;
    const auto note = [&places](const Scene& one, const Scene& other) {
        for (const Word& word : one.words)
            if (std::ranges::none_of(
                    other.words, [&word](const Word& same) { return same.text == word.text && same.box == word.box; }))
                places.push_back(word.box.center().y());
    };
    note(before, after);
    note(after, before);
    if (places.size() < 4)
        return false;
    const auto [lowest, highest] = std::ranges::minmax(places);
    return highest - lowest < 2;
}

// A list that would have ended too early moves.
bool hasOnlyScrolled(const Scene& before, const Scene& after)
{
    // Asked both ways: the first finds texts that have vanished, the second texts that are new.
    return (before.isExplainedBy(after) && after.isExplainedBy(before)) || hasMovedTabs(before, after);
}

class Walk {
public:
    explicit Walk(int seed)
        : m_phone(Phone::current())
        , m_hand(m_phone, quint32(seed))
    {
    }

    void start()
    {
        const auto& rows = PostureTest::known();
        const Posture* row = nullptr;
        const QString wanted = qEnvironmentVariable("ROW");
        for (const Posture& one : rows)
            if (wanted == QLatin1String(one.name))
                row = &one;
        // An unknown or missing ROW leaves the choice to the seed. On a phone, a row for the
        // desktop is replaced by another draw, even if it was named.
        while (!row || (row->isDesktopOnly && Device::facts().isPhone))
            row = &rows[size_t(m_hand.chance(int(rows.size())))];
        note(QStringLiteral("open ") + row->name);
        m_phone.goHome();
        row->open(m_phone);
        settle();
        // The row's expected complaints hold for the first check. Those that turned up then stay
        // silent later, since complain() has noted them as known.
        m_wanted = row->wanted;
        check();
        m_wanted.clear();
    }

    void step()
    {
        m_deed = m_hand.act();
        note(m_deed);
        // This turn comes while the deed may still be under way, so lay() is called directly;
        // turn() would wait for rest. Draws follow the seed, so one more or less here alters the
        // way of a known SEED.
        if (m_hand.chance(2) == 0) {
            const int moment = m_hand.chance(longestMoment);
            note(QStringLiteral("turn %1 frames later").arg(moment));
            m_phone.frames(moment);
            m_isLying = !m_isLying;
            m_phone.lay(m_isLying);
        }
        settle();
        // In a call or signed out, the next deeds would play in another part of the app, so the
        // way goes on from home.
        if (CallManager::isActive() || !Auth::hasSession()) {
            note("go home");
            CallManager::cancel();
            m_phone.goHome();
        }
        check();
        if (m_hand.chance(4) == 0)
            touchInVain();
        // check() turns an even number of times, so this single turn makes the next step begin in
        // the other posture.
        if (m_hand.chance(4) == 0) {
            turn();
            note("stay so");
        }
    }

    // Everything is read, scrolled and typed into.
    void use()
    {
        note("use all");
        complain(complaints(m_phone));
        turn();
        complain(complaints(m_phone));
    }

    void leave()
    {
        if (m_isLying)
            turn();
        // The limit keeps a screen that ignores the back key from holding the test forever.
        for (int i = 0; i < 25 && !isHome(); ++i) {
            note("back from " + MobileGui::mainScreenClass()->name());
            m_phone.pressKey("back");
            m_phone.rest();
        }
        if (!isHome())
            complain({"the back key does not lead home"});
    }

private:
    static bool isHome()
    {
        return std::dynamic_pointer_cast<RootScreen>(MobileGui::centerScreen->currentScreen())
            && !MobileGui::isMainLayerCovered();
    }

    void note(const QString& what)
    {
        m_step = what;
        std::printf("%3d %s\n", ++m_steps, what.toUtf8().constData());
        std::fflush(stdout);
    }

    static bool isWanted(const QString& complaint)
    {
        // A form above a keyboard scrolls by itself.
        const bool isAboveKeyboard = complaint.contains("out of reach") && Keyboard::isOpen();
        const bool isBelowComposer = complaint.contains("written over") && Overlays::isOpen(Overlays::Composer); // dark
        const bool isLongText = complaint.contains("is cut") && complaint.size() > longestText; // comes in pieces
        const bool isStamp = complaint.startsWith('"' + Lang::textPaid.text().toUpper() + '"');
        // Takes what stands between the first two quotes: from "OK" is cut, the word OK. Text
        // without letters, such as 4711, equals its own capitals and is let through, too.
        const QString words = complaint.section('"', 1, 1);
        // Capital letters need no room below their line.
        const bool isCapitals = complaint.contains("is cut") && words == words.toUpper();
        return isLongText || isAboveKeyboard || isBelowComposer || isStamp || isCapitals;
    }

    void complain(const QStringList& complaints)
    {
        for (const QString& complaint : complaints) {
            if (m_known.contains(complaint) || isWanted(complaint))
                continue;
            // Noted before the expected ones are sorted out, so that those are not reported later,
            // when m_wanted is empty.
            m_known.insert(complaint);
            if (std::ranges::any_of(m_wanted,
                    [&](const Posture::Wanted& one) { return complaint.contains(QString::fromUtf8(one.complaint)); }))
                continue;
            const QString posture = m_isLying ? "lying" : "upright";
            std::printf("    !! %s: %s\n", posture.toUtf8().constData(), complaint.toUtf8().constData());
            ADD_FAILURE() << "step " << m_steps << ", " << m_step.toStdString() << ", " << posture.toStdString() << ": "
                          << complaint.toStdString();
            save("now", Look(m_phone.stage()));
        }
    }

    void save(const char* when, const Look& look) const
    {
        const QString folder = qEnvironmentVariable("POSTURE_PICTURES");
        // At count 7 this gives 007-now.png. m_steps counts the lines of note(), not the calls of
        // step(), and a later picture with the same count and name replaces the earlier one.
        if (!folder.isEmpty() && QDir().mkpath(folder))
            look.picture().save(QStringLiteral("%1/%2-%3.png").arg(folder).arg(m_steps, 3, 10, QChar('0')).arg(when));
    }

    // Toasts and banners have gone, too.
    void settle()
    {
        m_phone.rest(0.3);
        m_phone.seconds(6);
        m_phone.rest(0.05);
    }

    void turn()
    {
        m_isLying = !m_isLying;
        m_phone.lay(m_isLying);
        m_phone.rest(0.05);
    }

    void check()
    {
        complain(complaintsAtFirstSight(m_phone));
        // The keypad and an open menu of a row end when the phone is turned.
        if (Keyboard::kind() == Keyboard::Kind::Keypad || m_deed.startsWith("swipe")) {
            // Two turns end them and lead back to the same posture, so the comparison below starts
            // without them.
            turn();
            turn();
        }
        const Look before(m_phone.stage());
        const Scene scene(m_phone.stage());
        turn();
        complain(complaintsAtFirstSight(m_phone));
        const Look turned(m_phone.stage());
        turn();
        if (hasChanged(before, scene, "turned and back, "))
            save("turned", turned);
    }

    // Whatever the fingers lie on: the system takes them away for a gesture of its own.
    void touchInVain()
    {
        // A press beside the field sends it away.
        if (Keyboard::isOpen())
            return;
        note("two fingers are taken away");
        const Look before(m_phone.stage());
        const Scene scene(m_phone.stage());
        const QSize size = m_phone.stage().size();
        for (const int finger : {1, 2}) {
            m_phone.press(m_hand.chance(size.width()), m_hand.chance(size.height()), finger);
            m_phone.frames(m_hand.chance(longestMoment));
        }
        m_phone.takeFingers();
        settle();
        hasChanged(before, scene, "touched in vain, ");
    }

    bool hasChanged(const Look& before, const Scene& scene, const QString& deed)
    {
        const Look after(m_phone.stage());
        const QStringList differences = withoutTime(after.differencesFrom(before));
        if (differences.isEmpty())
            return false;
        // A mere scroll is printed and its pictures are kept, but it is no failure. The answer is
        // true all the same, so check() adds the picture of the turned phone.
        const bool isFair = hasOnlyScrolled(scene, Scene(m_phone.stage()));
        if (isFair)
            std::printf("    scrolled %s\n", differences.join("; ").toUtf8().constData());
        save("before", before);
        save("after", after);
        if (!isFair)
            complain({deed + differences.join("; ")});
        return true;
    }

    Phone& m_phone;
    Hand m_hand;
    bool m_isLying = false;
    int m_steps = 0;
    QString m_step {};
    QString m_deed {};
    QSet<QString> m_known {};
    std::vector<Posture::Wanted> m_wanted {}; // otherwise, where the walk begins
};
}

TEST(WalkTest, aTurnChangesNothing)
{
    Walk walk(number("SEED", 1));
    walk.start();
    for (int i = 0; i < number("STEPS", usualSteps); ++i)
        walk.step();
    walk.use();
    walk.leave();
}

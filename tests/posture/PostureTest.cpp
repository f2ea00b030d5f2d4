/*
 * Opens each row twice, once upright and once lying, and turns the phone after each opening. That
 * gives four looks, of which two end up in each position: one turned into it and one opened in it.
 * These two have to be the same, and the turned screen must give no cause for complaint either.
 * What a row declares as wanted, and what concerns the time, is taken out before judging.
 */
#include "Posture.h"

#include "Complaints.h"
#include "Look.h"
#include "platform/Clock.h"
#include "platform/Device.h"
#include "sys/callManager/CallManager.h"

#include <QDir>

namespace {
// What a row does not want otherwise.
QStringList serious(const QStringList& complaints, const Posture& row)
{
    // A wanted entry removes every complaint that contains its words, so short words may hide more
    // than they are meant to.
    QStringList left = withoutTime(complaints);
    for (const Posture::Wanted& wanted : row.wanted)
        left.removeIf(
            [&](const QString& complaint) { return complaint.contains(QString::fromUtf8(wanted.complaint)); });
    return left;
}

std::string named(const QStringList& complaints)
{
    // Of eight complaints the first six are shown, then "and 2 more".
    constexpr int most = 6;
    const QString rest
        = complaints.size() > most ? QStringLiteral("\n  and %1 more").arg(complaints.size() - most) : QString();
    return (complaints.mid(0, most).join("\n  ") + rest).toStdString();
}

// POSTURE_PICTURES names a folder for all pictures.
void save(const QString& name, const Look& look)
{
    if (const QString folder = qEnvironmentVariable("POSTURE_PICTURES"); !folder.isEmpty()) {
        EXPECT_TRUE(QDir().mkpath(folder) && look.picture().save(folder + '/' + name + ".png"));
    }
}

struct Looks {
    Look opened;
    Look turned;
    QStringList complaints;
};

Looks play(Phone& phone, const Posture& row, bool lying)
{
    // The phone is laid before the row is opened, so that the screen is built for this position
    // and not merely adapted to it.
    phone.lay(lying);
    phone.goHome();
    row.open(phone);
    QStringList complaints;
    const auto look = [&] {
        // A camera's pictures come at intervals, and a shorter moment could fall between two of
        // them and pass for rest.
        const double moment = CallManager::camera() ? 0.3 : 0.15; // its next picture fits
        // The complaint comes after three failed tries in a row; the look is taken even then.
        if (!phone.rest(moment) && !phone.rest(moment) && !phone.rest(moment)) // a busy machine takes its time
            complaints += QStringLiteral("it does not come to rest");
        return Look(phone.stage());
    };
    Look opened = look();
    phone.lay(!lying);
    Look turned = look();
    // Last, because it scrolls and types, which would change the looks. The local variable hides
    // the function's name, hence the colons.
    complaints += ::complaints(phone);
    return {std::move(opened), std::move(turned), std::move(complaints)};
}

void judge(
    const Posture& row, const char* posture, const Look& turned, const Look& opened, const QStringList& complaints)
{
    const QString name = QLatin1String(row.name) + '-' + posture;
    // The look that was opened in this position is the standard, and the turned one is measured by
    // it.
    const QStringList differences = serious(turned.differencesFrom(opened), row);
    EXPECT_TRUE(differences.isEmpty()) << posture << ", but opened otherwise: " << named(differences);
    const QStringList others = serious(complaints, row);
    EXPECT_TRUE(others.isEmpty()) << posture << ": " << named(others);
    save(name + "-turned", turned);
    save(name + "-opened", opened);
}
}

TEST_P(PostureTest, looksAndWorksTheSameHoweverThePhoneWasTurned)
{
    const Posture& row = GetParam();
    Phone& phone = Phone::current();
    if (row.isDesktopOnly && Device::facts().isPhone)
        GTEST_SKIP() << "phones do not have it";
    // Taken before playing and compared afterwards, since texts that name the day change at
    // midnight.
    const QDate day = Clock::localTime().date();
    const Looks fromUpright = play(phone, row, false);
    const Looks fromLying = play(phone, row, true);
    if (Clock::localTime().date() != day)
        GTEST_SKIP() << "midnight: what was \"15:46\" is \"Yesterday\" now";
    // What was opened upright lies after the turn, so it is compared with what was opened lying;
    // the next line does it the other way round.
    judge(row, "lying", fromUpright.turned, fromLying.opened, fromUpright.complaints);
    judge(row, "upright", fromLying.turned, fromUpright.opened, fromLying.complaints);
}

#include "sys/payments/summaryEntry.h"

#include "Config.h"
#include "langs/Lang.h"
#include "utils/isolated.h"
#include "utils/shortened.h"

namespace {
constexpr int longestName = 80;
}

// Names and messages come from the partner: as marks they could change what is confirmed.
QString summaryEntry(const QString& caption, const QString& value)
{
    return QStringLiteral("<font color=\"#999999\" size=\"%1\"><i>%2:</i></font><br><b>%3</b><br>"
                          "<font size=\"10\"><br></font>")
        .arg(QString::number(Config::FINGER_SIZE_DOT_25()), caption.toHtmlEscaped(), isolated(value).toHtmlEscaped());
}

QString payeeEntry(const QString& name)
{
    return summaryEntry(Lang::enterDestinationUser, shortened(name, longestName));
}

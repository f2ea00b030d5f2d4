/*
 * Passes each request to a set of functions that provide() replaces as a whole. Until then nothing
 * is supported. A question that cannot be passed on is answered at once, inside the call.
 */
#include "platform/PicturePicker.h"

namespace {
PicturePicker::Phone& phone()
{
    static auto* one = new PicturePicker::Phone;
    return *one;
}
}

void PicturePicker::provide(const Phone& given) { phone() = given; }

bool PicturePicker::isSupported(Source source) { return phone().isSupported && phone().isSupported(source); }

// Support is asked first: without a phone isAllowed is an empty std::function, and calling one
// throws.
bool PicturePicker::isAllowed(Source source) { return isSupported(source) && phone().isAllowed(source); }

void PicturePicker::askPermission(Source source, const Answer<QString>& answer)
{
    if (isSupported(source))
        phone().askPermission(source, answer);
    else
        answer(QStringLiteral("the phone has none"));
}

void PicturePicker::pick(Source source, const Answer<Picked>& answer)
{
    if (isAllowed(source))
        phone().pick(source, answer);
    else
        answer({.failed = true});
}

void PicturePicker::index(const QString& path)
{
    if (phone().index)
        phone().index(path);
}

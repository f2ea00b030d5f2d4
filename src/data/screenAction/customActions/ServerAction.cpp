/*
 * Gives actions that talk to the server a common way to judge replies, report results and encode
 * pictures. A subclass passes its reply through accept() and goes on only if that returns true.
 */
#include "data/screenAction/customActions/ServerAction.h"

#include "langs/Lang.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/imageManager/ImageBitmapData.h"
#include "sys/php/PHP.h"

namespace {
constexpr int jpegQuality = 87;
}

bool ServerAction::accept(const PHPRespond& respond)
{
    if (disposed)
        return false;
    // A missing connection has its own text. Other errors show the server's message only if it
    // contains a code, and a general text otherwise.
    if (respond.isUnreachable())
        fail(Lang::alertProvideInternetConnection);
    else if (respond.error)
        fail(ErrorLocalizer::hasCode(respond.errorMsg) ? Lang::textWarning + ' ' + respond.errorMsg
                                                       : Lang::TEXT_SERVER_CANNT_RESPOND.text());
    return !respond.error;
}

void ServerAction::succeedWith(const QString& result)
{
    if (result.isEmpty())
        fail(Lang::somethingWentWrong);
    else
        succeed(make<TextValue>(result));
}

std::shared_ptr<ImageBitmapData> ServerAction::picture() const
{
    const auto found = std::dynamic_pointer_cast<ImageBitmapData>(data);
    // A disposed picture counts as none, so callers need to check only for null.
    return found && !found->isDisposed() ? found : nullptr;
}

QString ServerAction::jpegUrl(const ImageBitmapData& picture)
{
    return "data:image/jpeg;base64," + QString::fromLatin1(picture.toJpeg(jpegQuality).toBase64());
}

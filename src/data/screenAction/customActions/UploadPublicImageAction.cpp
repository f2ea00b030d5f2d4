/*
 * Sends a picture to the server together with a small version of it and succeeds with the uid from
 * the reply.
 */
#include "data/screenAction/customActions/UploadPublicImageAction.h"

#include "sys/imageManager/ImageManager.h"
#include "sys/php/PHP.h"
#include "utils/Convert.h"

namespace {
constexpr int thumbSize = 100;
}

void UploadPublicImageAction::execute()
{
    const auto image = picture();
    if (!image)
        return fail();
    // A copy of its own, since the full-size picture is still encoded below and each of the two is
    // disposed.
    const auto thumb = ImageManager::resize(image, {.width = thumbSize, .height = thumbSize, .clone = true});
    const QString imageUrl = jpegUrl(*image);
    const QString thumbUrl = jpegUrl(*thumb);
    image->dispose();
    thumb->dispose();
    PHP::files_savePublicImage(answerTo<&UploadPublicImageAction::onReply>(this), imageUrl, thumbUrl);
}

void UploadPublicImageAction::onReply(const PHPRespond& respond)
{
    if (accept(respond))
        succeedWith(Convert::toText(respond.data["uid"]));
}

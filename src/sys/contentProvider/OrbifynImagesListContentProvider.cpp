/*
 * Brings a user's gallery from the nearest source that has it: the user's media object, then the
 * local store, then the server. setData picks the user and execute starts the chain, which
 * onStored and onServerResponse carry on; take turns JSON into the result and raises the
 * completion signal. A server reply is saved, and it becomes the result too unless the store had
 * an array. The callbacks do nothing once m_user is null, which is how dispose ends answers still
 * on their way.
 */
#include "sys/contentProvider/OrbifynImagesListContentProvider.h"

#include "langs/Lang.h"
#include "sys/contentProvider/OrbifynImageData.h"
#include "sys/echo/echo.h"
#include "sys/php/PHP.h"
#include "sys/store/Store.h"
#include "utils/Convert.h"
#include "vo/users/UserMediaVO.h"
#include "vo/users/UserVO.h"

namespace {
void logFailure(const QString& text) { echo("OrbifynImagesListContentProvider", "onServerResponse", text); }
}

void OrbifynImagesListContentProvider::setData(const std::shared_ptr<Object>& user)
{
    m_user = std::dynamic_pointer_cast<UserVO>(user);
    if (m_user && m_user->orbifynID() == 0)
        m_user = nullptr;
    // execute raises the error again for a null user, so a listener attached between the two calls
    // still hears of it.
    if (!m_user)
        m_error.invoke();
}

void OrbifynImagesListContentProvider::execute()
{
    if (!m_user) {
        m_error.invoke();
        return;
    }
    const auto media = m_user->media();
    if (!media || !media->orbifynGallery) {
        Store::load(storeKey(), answerTo<&OrbifynImagesListContentProvider::onStored>(this));
        return;
    }
    m_result = Images(media->orbifynGallery->begin(), media->orbifynGallery->end());
    m_complete.invoke();
    askServer();
}

void OrbifynImagesListContentProvider::onStored(const QJsonValue& value, bool error)
{
    if (!m_user)
        return;
    // An empty stored array counts as stored as well, and the server's reply then goes to the
    // store alone.
    m_hasStored = !error && value.isArray();
    if (m_hasStored)
        take(value.toArray());
    askServer();
}

void OrbifynImagesListContentProvider::askServer()
{
    // Whoever has what he needs disposes of this within the signal.
    if (m_user)
        PHP::profile_getOrbifynGallery(
            m_user->orbifynID(), answerTo<&OrbifynImagesListContentProvider::onServerResponse>(this));
}

void OrbifynImagesListContentProvider::onServerResponse(const PHPRespond& reply)
{
    if (!m_user)
        return;
    if (reply.error)
        logFailure(Lang::serverError + QLatin1Char(' ') + reply.errorMsg);
    else if (!Convert::isPresent(reply.data))
        logFailure(QStringLiteral("Server Error: Empty data"));
    if (reply.error || !reply.data.isArray()) {
        m_error.invoke();
        return;
    }
    // Saving comes before take: a listener may dispose of this within the completion signal, and
    // storeKey would then read a null user.
    Store::save(storeKey(), reply.data);
    if (!m_hasStored)
        take(reply.data.toArray());
}

void OrbifynImagesListContentProvider::take(const QJsonArray& images)
{
    std::vector<std::shared_ptr<OrbifynImageData>> gallery;
    for (const QJsonValue& image : images)
        gallery.push_back(make<OrbifynImageData>(image.toObject()));
    // Filled before the vector is moved into the media object below.
    m_result = Images(gallery.begin(), gallery.end());
    if (!m_user->media())
        m_user->setMedia(make<UserMediaVO>());
    m_user->media()->orbifynGallery = std::move(gallery);
    m_complete.invoke();
}

QString OrbifynImagesListContentProvider::storeKey() const
{
    return Store::VAR_USER_ORBIFYN_PHOTOS + QString::number(m_user->orbifynID());
}

void OrbifynImagesListContentProvider::dispose()
{
    m_complete.dispose();
    m_error.dispose();
    m_result.clear();
    m_user = nullptr;
}

/*
 * Shows a toast for a failed request, or for one that never left the device for lack of a
 * connection.
 */
#include "sys/errors/tellFailure.h"

#include "langs/Lang.h"
#include "sys/connectionManager/NetworkManager.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/php/PHP.h"
#include "sys/toastMessage/ToastMessage.h"

void tellFailure(const PHPRespond& respond)
{
    // Without an error there is no errorMsg to translate, so the connection decides the text.
    if (!respond.error)
        return tellFailure();
    ToastMessage::display(ErrorLocalizer::getText(respond.errorMsg));
}

void tellFailure()
{
    ToastMessage::display(
        NetworkManager::isConnected() ? Lang::somethingWentWrong : Lang::alertProvideInternetConnection);
}

bool tellUnlessSent(bool isSent)
{
    if (!isSent)
        ToastMessage::display(Lang::alertProvideInternetConnection);
    return isSent;
}

#include "sys/errors/tellFailure.h"

#include "langs/Lang.h"
#include "sys/errors/ErrorLocalizer.h"
#include "sys/php/PHP.h"
#include "sys/toastMessage/ToastMessage.h"

void tellFailure(const PHPRespond& respond)
{
    ToastMessage::display(respond.error ? ErrorLocalizer::getText(respond.errorMsg) : Lang::somethingWentWrong.text());
}

bool tellUnlessSent(bool isSent)
{
    if (!isSent)
        ToastMessage::display(Lang::alertProvideInternetConnection);
    return isSent;
}

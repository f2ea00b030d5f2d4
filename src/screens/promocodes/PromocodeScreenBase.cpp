/*
 * Sends the typed code to the referral programme and passes the answer on to the subclass. send()
 * locks the screen, and onResult() shows the outcome and unlocks it. Locking, activation and
 * deactivation lead to updateActivity(), which decides whether the fields may be used.
 */
#include "screens/promocodes/PromocodeScreenBase.h"

#include "gui/components/Preloader.h"
#include "gui/components/setActive.h"
#include "screens/promocodes/PromocodeFields.h"
#include "sys/promocodes/ReferralProgram.h"

void PromocodeScreenBase::createView()
{
    BaseScreen::createView();
    m_fields = createFields();
    m_spinner = make<Preloader>();
}

void PromocodeScreenBase::initScreen(const std::shared_ptr<ScreenData>& data)
{
    BaseScreen::initScreen(data);
    _params.title = QStringLiteral("Enter promocode screen");
    hear<ReferralProgram::S_CODE_SEND_RESULT>(bind<&PromocodeScreenBase::onResult>(this));
}

void PromocodeScreenBase::send()
{
    // Nobody answers once the programme is switched off.
    if (m_isAccepted || !ReferralProgram::isAvaliable()) {
        close();
        return;
    }
    if (!m_fields->isReady())
        return;
    // Locked before the request goes out, so that even an answer given at once finds the lock to
    // lift.
    setLocked(true);
    ReferralProgram::sendCode(m_fields->code());
}

void PromocodeScreenBase::onResult(bool success, const QString& error)
{
    // Once set it stays set, and it is set before the unlocking below, which would otherwise
    // switch the fields on again.
    m_isAccepted = m_isAccepted || success;
    if (success)
        showSuccess();
    else if (!error.isEmpty())
        showError(error);
    setLocked(false);
}

void PromocodeScreenBase::setLocked(bool locked)
{
    m_isLocked = locked;
    m_spinner->setShown(locked);
    updateActivity();
}

void PromocodeScreenBase::updateActivity() { setActive(takesInput() && !m_isAccepted, m_fields); }

void PromocodeScreenBase::activateScreen()
{
    BaseScreen::activateScreen();
    updateActivity();
}

void PromocodeScreenBase::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    updateActivity();
}

void PromocodeScreenBase::dispose()
{
    BaseScreen::dispose();
    m_fields->dispose();
    m_spinner->dispose();
}

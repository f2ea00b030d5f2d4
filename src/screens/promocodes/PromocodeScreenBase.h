#pragma once

#include "screens/base/BaseScreen.h"

class Preloader;
class PromocodeFields;

// Sends the code of the friend who has brought the user to the app. How it looks is the subclass's.
class PromocodeScreenBase : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    virtual std::shared_ptr<PromocodeFields> createFields() = 0;

    // Of the button that sends the code and, once that is accepted, leads away.
    void send();
    virtual void close() = 0;
    virtual void showError(const QString& error) = 0;
    virtual void showSuccess() = 0;
    // After a change of what may be used.
    virtual void updateActivity();
    bool takesInput() const { return _isActivated && !m_isLocked; }
    bool isAccepted() const { return m_isAccepted; }

    const std::shared_ptr<PromocodeFields>& fields() const { return m_fields; }
    const std::shared_ptr<Preloader>& spinner() const { return m_spinner; }

private:
    void onResult(bool success, const QString& error);
    void setLocked(bool locked);

    bool m_isLocked = false;
    bool m_isAccepted = false;
    std::shared_ptr<PromocodeFields> m_fields {};
    std::shared_ptr<Preloader> m_spinner {};
};

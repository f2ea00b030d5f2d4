#pragma once

#include "screens/base/BaseScreen.h"
#include "screens/phoneSearch/PhoneSearchData.h"

class IconButton;
class Input;
class Picture;
class Preloader;
class RoundedButton;
class ScrollPanel;
class TopBarScreen;
class UserSearchResult;
struct PHPRespond;

// Finds who has a phone number: among the user's contacts, then on the server. Shows him on a card that leads to his
// profile, or offers to invite the number. What can be done with who was found is the subclass's.
class PhoneSearchScreen : public BaseScreen {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    PhoneSearchScreen(const ScreenClass& kind, QString title)
        : m_kind(kind)
        , m_title(std::move(title))
    {
    }
    void createView() override;
    void drawView() override;

    using State = PhoneSearchState;
    State state() const { return m_state; }
    // Nothing happens in a state that is shown already.
    void setState(State state, bool animate = true);

    struct Action {
        QString label {}; // null: there is none
        Callback<> onTap {};
    };
    // For whom the card shows.
    virtual Action actionFor(State state) = 0;
    void setActionEnabled(bool enabled);
    void hideAction();

    // The card alone, right below the number; what has come of it follows.
    void raiseCard(double delay, const Callback<>& onEnd);
    void showMessageBelowCard(const QString& text, std::optional<Rgb> colour = {});

    const std::shared_ptr<UserSearchResult>& card() const { return m_card; }

private:
    void createBand();
    void fitBand();
    void createResult();
    std::shared_ptr<RoundedButton> makeButton(const QString& label, const Callback<>& onTap);
    void fitButton(RoundedButton& button);
    void fitAnew();
    int fitWidth() const;

    QString number() const; // digits; null for too few
    void search();
    void onReply(const QString& number, const PHPRespond& respond);
    std::shared_ptr<PhoneSearchData> asItStands() const;
    void restore(const PhoneSearchData& data);
    void onEdit();
    void onFocusOut();
    void invite();
    void openProfile();

    void showPerson(const std::shared_ptr<ContactVO>& contact, const QString& message, bool animate);
    void showInvitation(bool animate);
    void showMessage(const QString& text, double y, std::optional<Rgb> colour, bool animate);
    void clearResult();
    void setSpinner(bool shown);
    void updateActivity();

    const ScreenClass& m_kind;
    const QString m_title;
    State m_state = State::None;
    std::shared_ptr<ContactVO> m_found {};
    QString m_lastNumber {}; // as the field held it last
    bool m_isActionEnabled = true;

    std::shared_ptr<TopBarScreen> m_topBar {};
    std::shared_ptr<ScrollPanel> m_panel {};
    std::shared_ptr<Input> m_input {};
    std::shared_ptr<IconButton> m_magnifier {};
    std::shared_ptr<Preloader> m_spinner {};
    std::shared_ptr<RoundedButton> m_continue {};
    std::shared_ptr<RoundedButton> m_action {}; // null when there is none
    std::shared_ptr<RoundedButton> m_invite {};
    std::shared_ptr<Picture> m_message {};
    std::shared_ptr<UserSearchResult> m_card {};
    int m_bandHeight = 0;
    int m_fittedWidth = 0;
};

/*
 * Lets the user edit two name fields and sends them to Auth. Each name exists in three forms: the
 * text in the field, the value accepted last, and the value last filled in from the profile.
 * Comparing the field with the last tells whether the user has typed, so news of the profile
 * doesn't wipe out his text. save sends the accepted values under a random request id, and the
 * screen stays locked until onChanged sees that id again. On disposal the unsaved text goes into
 * the screen's data, from where initScreen takes it back.
 */
#include "screens/userProfile/EditUserInfoScreen.h"

#include "Config.h"
#include "MobileGui.h"
#include "gui/button/RoundedButton.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/setActive.h"
#include "gui/homeMarkRoom.h"
#include "gui/input/Input.h"
#include "gui/lightbox/UI.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "platform/Nodes.h"
#include "platform/Picture.h"
#include "platform/Stage.h"
#include "sys/auth/Auth.h"
#include "sys/softKeyboard/Keyboard.h"
#include "sys/theme/AppTheme.h"
#include "type/Screens.h"
#include "type/UserType.h"
#include "utils/TextUtils.h"

#include <QRegularExpression>

namespace {
constexpr int lineHeight = 2;
constexpr int requestIdLength = 32;

int margin() { return 2 * Config::MARGIN(); }
int headingSize() { return Config::fingers(0.26); }

// What the user typed, without the line ends that come with a pasted name.
QString cleaned(const Input& field)
{
    // Trimming takes care of the ends, this expression of line breaks and backspaces inside the
    // text. They are removed, not replaced by a space: a break between Anna and Maria gives
    // AnnaMaria.
    static const QRegularExpression controls(QStringLiteral("[\\r\\n\\x08]"));
    return field.value().trimmed().remove(controls);
}

// Accounts of another type may leave the surname empty.
bool needsBothNames() { return Auth::type() == QLatin1String(UserType::USER); }
}

void EditUserInfoScreen::createView()
{
    BaseScreen::createView();
    m_panel = make<ScrollPanel>();
    m_topBar = make<TopBarScreen>();
    m_heading = make<Picture>();
    m_nameField = makeField(Lang::firstName);
    m_surnameField = makeField(Lang::secondName);
    // On leaving a field its text is accepted, or the last accepted name is put back if it was
    // emptied.
    m_nameField->S_FOCUS_OUT.add(bind<&EditUserInfoScreen::takeName>(this));
    m_surnameField->S_FOCUS_OUT.add(bind<&EditUserInfoScreen::takeSurname>(this));
    m_lines = make<Sprite>();
    m_button = make<RoundedButton>(
        RoundedLook {.label = Lang::saveChanges, .topColor = AppTheme::RED_MEDIUM, .bottomColor = AppTheme::RED_DARK});
    m_button->setStandartButtonParams(BitmapButton::Press::Darkens);
    m_button->scrollAlong();
    m_button->tapCallback = bind<&EditUserInfoScreen::save>(this);
    m_spinner = make<Preloader>();
    m_panel->addObject(m_heading);
    m_panel->addObject(m_nameField);
    m_panel->addObject(m_surnameField);
    m_panel->addObject(m_lines);
    for (const auto& part : Nodes {m_panel->view(), m_topBar, m_button, m_spinner})
        _view->addChild(part);
}

std::shared_ptr<Input> EditUserInfoScreen::makeField(const QString& label)
{
    const auto field = make<Input>();
    field->setParams(label);
    field->setTextColor(AppTheme::GREY_MEDIUM);
    field->setBorderVisibility(false);
    field->setRoundBG(false);
    field->setRoundRectangleRadius(0);
    return field;
}

void EditUserInfoScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    // _data must not be null: its additionalData is read below and written by keepTyped.
    BaseScreen::initScreen(data ? data : make<ScreenData>());
    _params.title = QStringLiteral("Edit user info screen");
    m_topBar->setData(Lang::textEdit);
    // Before the typed text is put back, so that the filled values come from the profile and the
    // restored text counts as typed.
    fillNames();
    // The cast gives null when nothing was kept or the data holds something else; then the names
    // of the profile stay.
    if (const auto typed = std::dynamic_pointer_cast<Typed>(_data->additionalData)) {
        if (!typed->name.isEmpty())
            m_nameField->setValue(typed->name);
        if (!typed->surname.isEmpty())
            m_surnameField->setValue(typed->surname);
    }
    // Listening starts before the refresh, so its news can't be missed.
    hear<Auth::AUTH_DATA_UPDATED>(bind<&EditUserInfoScreen::fillNames>(this));
    Auth::refresh();
}

// What the user has typed stays.
void EditUserInfoScreen::fillNames()
{
    // Replaces a name just when the profile has a new one and the field still shows the old one.
    // With Ann filled in and Anna arriving, an untouched field becomes Anna, while one where the
    // user typed Anne stays as it is.
    const auto fill = [](Input& field, QString& name, QString& filled, const QString& now) {
        if (now == filled || cleaned(field) != filled)
            return;
        // Accepted and filled values move together with the field; otherwise the next call would
        // take the new text for something typed.
        name = filled = now;
        field.setValue(now);
    };
    fill(*m_nameField, m_name, m_filledName, Auth::getFirstName());
    fill(*m_surnameField, m_surname, m_filledSurname, Auth::getLastName());
}

// Keeps a field just when it differs from what the profile filled in. An empty string in Typed
// stands for nothing to restore, so an untouched field follows the profile next time.
void EditUserInfoScreen::keepTyped()
{
    const auto typed = make<Typed>();
    if (cleaned(*m_nameField) != m_filledName)
        typed->name = m_nameField->value();
    if (cleaned(*m_surnameField) != m_filledSurname)
        typed->surname = m_surnameField->value();
    _data->additionalData = typed;
}

void EditUserInfoScreen::drawView()
{
    const int width = _width - 2 * margin();
    _view->graphics().clear();
    _view->graphics().fillRect(0, 0, _width, _height, AppTheme::WHITE);
    m_topBar->drawView(_width);
    m_button->setSizeLimits(Config::fingers(3.5), width);
    m_button->draw();
    // The larger of the two distances counts, not their sum. With a height of 1000, a margin of
    // 40, a smaller home mark room and a button of 80 the button stands at 880.
    const int buttonY = _height - std::max(margin(), homeMarkRoom()) - m_button->getHeight();
    m_button->setPosition(int((_width - m_button->getWidth()) / 2), buttonY);
    m_spinner->setPosition(_width / 2, _height / 2);
    drawFields(width);

    const int top = TopBarScreen::trueHeight();
    m_panel->view()->setY(top);
    // The distance is measured from the bottom of the screen to a margin above the button: 1000 -
    // 880 + 40 = 160 in the same example.
    m_panel->setSizeAbove(*m_button, _height - buttonY + margin(), _width, _height - top);
}

void EditUserInfoScreen::drawFields(int width)
{
    UI::replaceBitmap(*m_heading,
        TextUtils::createTextFieldData({
            .text = Lang::pleaseEnterName,
            .width = double(width),
            .multiline = false,
            .align = Align::Left,
            .fontSize = double(headingSize()),
            .textColor = AppTheme::GREY_MEDIUM,
            .truncate = true,
        }));
    m_heading->setPosition(margin(), Config::DOUBLE_MARGIN());
    // The lines are drawn anew at each layout; without clearing, those of the former size would
    // remain.
    m_lines->graphics().clear();
    int y = int(m_heading->y() + m_heading->height());
    // y runs down the column. From a heading that ends at 100, with a margin of 20 and a field 60
    // high, the field lies at 120, its line at 180 and the next field at 202.
    for (const auto& field : {m_nameField, m_surnameField}) {
        y += Config::MARGIN();
        field->view()->setPosition(margin(), y);
        field->setWidth(width);
        y += field->height();
        m_lines->graphics().fillRect(margin(), y, width, lineHeight, AppTheme::GREY_MEDIUM);
        y += lineHeight;
    }
}

// --- The names ---

void EditUserInfoScreen::takeName()
{
    // m_name never becomes empty here: an emptied field gets the last accepted name back, if there
    // is one.
    if (const QString typed = cleaned(*m_nameField); !typed.isEmpty())
        m_name = typed;
    else if (!m_name.isEmpty())
        m_nameField->setValue(m_name);
}

void EditUserInfoScreen::takeSurname()
{
    const QString typed = cleaned(*m_surnameField);
    // An empty surname is a valid answer where one name is enough, so it replaces the old one.
    if (!typed.isEmpty() || !needsBothNames())
        m_surname = typed;
    else if (!m_surname.isEmpty())
        m_surnameField->setValue(m_surname);
}

void EditUserInfoScreen::save()
{
    // The names are taken once more, so that saving doesn't depend on the fields having lost the
    // focus before the tap.
    takeName();
    takeSurname();
    Keyboard::close();
    // Where both names are needed and none was ever accepted, the standard words of the language
    // fill the gap.
    if (needsBothNames()) {
        if (m_name.isEmpty())
            m_name = Lang::textName;
        if (m_surname.isEmpty())
            m_surname = Lang::textSurname;
    }
    // The id comes first: updateActivity locks the screen because it is set, and onChanged
    // compares the answer with it.
    m_requestId = TextUtils::generateRandomString(requestIdLength);
    updateActivity();
    m_spinner->show();
    // Added before the request goes out, so that the answer finds its listener.
    Auth::S_PROFILE_CHANGE.add(bind<&EditUserInfoScreen::onChanged>(this));
    Auth::changeUsername(m_name, m_surname, m_requestId);
}

void EditUserInfoScreen::onChanged(const OwnProfile::ProfileChange& change)
{
    // The signal also reports other changes of the profile, such as a new avatar, which carry
    // other ids.
    if (change.requestId != m_requestId)
        return;
    Auth::S_PROFILE_CHANGE.remove(bind<&EditUserInfoScreen::onChanged>(this));
    // Has to be a null string, as updateActivity asks for isNull. After a failure the screen stays
    // open with the fields usable again.
    m_requestId = QString();
    m_spinner->hide();
    updateActivity();
    if (change.success)
        onBack();
}

void EditUserInfoScreen::onBack() { MobileGui::changeMainScreen(Screens::RootScreen, nullptr, 1); }

// --- Life ---

void EditUserInfoScreen::updateActivity()
{
    // Input is possible while the screen is active and no change is on its way.
    const bool isOn = _isActivated && m_requestId.isNull();
    setActive(isOn, m_topBar, m_button, m_nameField, m_surnameField);
    isOn ? m_panel->enable() : m_panel->disable();
}

void EditUserInfoScreen::activateScreen()
{
    BaseScreen::activateScreen();
    updateActivity();
}

void EditUserInfoScreen::deactivateScreen()
{
    BaseScreen::deactivateScreen();
    updateActivity();
}

void EditUserInfoScreen::dispose()
{
    if (_isDisposing)
        return;
    // Reads the fields and writes to _data, so it has to come before the base class and the fields
    // are disposed.
    keepTyped();
    BaseScreen::dispose();
    // The user can leave while a change is still on its way; its answer must not reach a disposed
    // screen.
    Auth::S_PROFILE_CHANGE.remove(bind<&EditUserInfoScreen::onChanged>(this));
    m_nameField->dispose();
    m_surnameField->dispose();
    m_button->dispose();
    m_spinner->dispose();
    m_topBar->dispose();
    UI::replaceBitmap(*m_heading, nullptr);
    m_panel->dispose();
}

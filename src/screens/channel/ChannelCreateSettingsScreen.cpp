/*
 * Fills the form for a new channel from a Form kept in the screen's data and sends it to the
 * ChannelsManager. Description and mode go into the Form as they change, while the title and the
 * chosen chips stay in their controls until keepForm() collects them on disposal. The buttons are
 * made in createView(), before initScreen() labels them. Categories may arrive later than the
 * screen, so their chips are filled again when the signal comes.
 */
#include "screens/channel/ChannelCreateSettingsScreen.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/SettingsColumn.h"
#include "gui/components/selector/MultiSelector.h"
#include "gui/components/setActive.h"
#include "gui/components/textEditors/TitleTextEditor.h"
#include "gui/topBar/TopBarScreen.h"
#include "langs/Lang.h"
#include "screens/channel/StepButtons.h"
#include "sys/categories/CategoryManager.h"
#include "sys/channelsManager/ChannelsManager.h"
#include "sys/crypter/Base64Modified.h"
#include "utils/Convert.h"

namespace {
int gapBelowChips() { return Config::MARGIN(); }

// Joins one field of each selected item with commas, so ids 3 and 8 become "3,8". With nothing
// selected the result is empty, and setUnlessEmpty() then leaves the key out.
QString chosen(const MultiSelector& chips, const char* field)
{
    QStringList values;
    for (const auto& item : chips.getSelectedDataVector())
        values += Convert::toText(item->data.toObject()[QLatin1String(field)]);
    return values.join(',');
}

void setUnlessEmpty(QJsonObject& settings, const char* key, const QString& value)
{
    if (!value.isEmpty())
        settings[QLatin1String(key)] = value;
}
}

// --- Building ---

void ChannelCreateSettingsScreen::createView()
{
    ChannelFormScreen::createView();
    m_buttons = make<StepButtons>(bind<&ChannelCreateSettingsScreen::proceed>(this));
    _view->addChild(m_buttons);
}

void ChannelCreateSettingsScreen::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ChannelFormScreen::initScreen(data);
    _params.title = QStringLiteral("Channel create settings screen");
    // Missing data, or data holding some other object, gives null here, and the screen starts with
    // a blank form.
    m_form = data ? std::dynamic_pointer_cast<Form>(data->additionalData) : nullptr;
    if (!m_form)
        m_form = make<Form>();
    // The data and the screen share one Form, so what is written to it later is found by the next
    // screen opened with the same data.
    if (data)
        data->additionalData = m_form;
    topBar()->setData(Lang::channelSettings);
    addTitle()->setPrompt(Lang::enterChannelTitle);
    title()->setValue(m_form->title);
    addDescription();
    addMode();
    column()->addLine();
    m_categories = addChips(Lang::pleaseSelectCategoryChannel, m_form->categories);
    column()->addLine();
    m_languages = addChips(Lang::pleaseSelectLanguageChannel, m_form->languages);
    m_languages->setDataProvider(CategoryManager::getLanguagesArrayFiltered());
    m_buttons->setNext(Lang::textProceed);
    hear<CategoryManager::S_CATEGORIES_LOADED>(bind<&ChannelCreateSettingsScreen::onCategories>(this));
    // Shows what is already loaded; the signal calls this again after loading. Both chip groups
    // must exist by now, since layOut() goes through the two of them.
    onCategories();
    CategoryManager::loadAllCategories();
}

std::shared_ptr<MultiSelector> ChannelCreateSettingsScreen::addChips(
    const QString& heading, const std::vector<int>& chosen)
{
    column()->addCaption(heading);
    const auto chips = make<MultiSelector>();
    chips->setGap(Config::fingers(0.15));
    chips->setSelectedIndexes(chosen);
    column()->add(chips);
    column()->addSpace(gapBelowChips());
    return chips;
}

void ChannelCreateSettingsScreen::onCategories()
{
    m_categories->setDataProvider(CategoryManager::getCategoriesArrayFiltered());
    // Without a width there is nothing to lay out yet. Later the new chips may need more or fewer
    // rows, so the column is laid out again.
    if (contentWidth() > 0)
        layOut();
}

void ChannelCreateSettingsScreen::sizePanel(ScrollPanel& panel, int height)
{
    // The scrolling part ends where the buttons begin, the same line at which drawView() puts
    // them.
    panel.setSizeAbove(*m_buttons, StepButtons::fullHeight(), _width, height);
}

void ChannelCreateSettingsScreen::drawView()
{
    ChannelFormScreen::drawView();
    m_buttons->setY(_height - StepButtons::fullHeight());
    m_buttons->setWidth(_width);
}

void ChannelCreateSettingsScreen::layOut()
{
    // The chips get their place and greatest width before the base class lays out the column.
    for (const auto& chips : {m_categories, m_languages}) {
        chips->setX(Config::DOUBLE_MARGIN());
        chips->setMaxWidth(contentWidth());
    }
    ChannelFormScreen::layOut();
}

// --- Starting the channel ---

void ChannelCreateSettingsScreen::onMode(const QString& mode)
{
    m_form->mode = mode;
    showMode();
}

void ChannelCreateSettingsScreen::proceed()
{
    QJsonObject settings;
    setUnlessEmpty(settings, "categories", chosen(*m_categories, "id"));
    setUnlessEmpty(settings, "languages", chosen(*m_languages, "name"));
    setUnlessEmpty(settings, "info", Base64Modified::encode(m_form->description.toUtf8()));
    // Switched off before the request goes out, so that a second tap can't start a second channel.
    m_buttons->setNextIsEnabled(false);
    // The title is read from its field, because the Form gets it only in keepForm().
    ChannelsManager::startNewChannel(Base64Modified::encode(title()->value().toUtf8()), m_form->mode, settings,
        answerTo<&ChannelCreateSettingsScreen::onStarted>(this));
}

// The manager shows the new channel, or why there is none.
void ChannelCreateSettingsScreen::onStarted(bool success)
{
    // After a success the button stays off. An answer may also come when the screen is gone, and
    // its buttons must not be touched then.
    if (!success && !_isDisposed)
        m_buttons->setNextIsEnabled(true);
}

// --- Life ---

void ChannelCreateSettingsScreen::updateActivity(bool isOn)
{
    ChannelFormScreen::updateActivity(isOn);
    setActive(isOn, m_buttons, m_categories, m_languages);
}

void ChannelCreateSettingsScreen::keepForm()
{
    // Ends the editing first, so that the value read next is the finished one.
    title()->finishEditing();
    m_form->title = title()->value();
    m_form->categories = m_categories->selectedIndexes();
    m_form->languages = m_languages->selectedIndexes();
}

void ChannelCreateSettingsScreen::clearView()
{
    m_categories->dispose();
    m_languages->dispose();
    m_buttons->dispose();
    ChannelFormScreen::clearView();
}

void ChannelCreateSettingsScreen::dispose()
{
    if (_isDisposing)
        return;
    // Must come before the base class disposes of the screen, while the title and chips can still
    // be read.
    keepForm();
    ChannelFormScreen::dispose();
}

/*
 * Lets the user pick several languages for a question. initScreen() offers the filtered list and
 * marks the languages that QuestionsManager already holds; the OK tap saves the new selection
 * there. Label and selector lie in the base class's scroll panel, where drawView() puts the
 * selector below the label.
 */
#include "screens/dialogs/questions/ScreenLanguagesPopup.h"

#include "Config.h"
#include "gui/components/ScrollPanel.h"
#include "gui/components/selector/MultiSelector.h"
#include "gui/lightbox/UI.h"
#include "langs/Lang.h"
#include "platform/Picture.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/categories/CategoryManager.h"
#include "sys/questionsManager/QuestionsManager.h"
#include "sys/theme/AppTheme.h"

#include <algorithm>

void ScreenLanguagesPopup::createView()
{
    ConfirmDialogBase::createView();
    m_label = make<Picture>(UI::renderText({.text = Lang::selectCategories,
        .width = double(Config::fingers(4)),
        .multiline = false,
        .fontSize = 0.21 * Config::FINGER_SIZE(),
        .textColor = AppTheme::GREY_MEDIUM,
        .isTransparent = true}));
    m_selector = make<MultiSelector>();
    m_selector->setGap(Config::fingers(0.15));
    scrollPanel->addObject(m_label);
    scrollPanel->addObject(m_selector);
}

void ScreenLanguagesPopup::initScreen(const std::shared_ptr<ScreenData>& data)
{
    ConfirmDialogBase::initScreen(data);
    const auto all = CategoryManager::getLanguagesArrayFiltered();
    const auto chosen = QuestionsManager::getQuestionLanguages();
    std::vector<int> indexes;
    // The selector wants positions and not values: with all = {en, de, fr} and chosen = {fr, en}
    // the indexes are 0 and 2. A chosen language that is not in the list gets no mark.
    for (size_t i = 0; i < all.size(); ++i)
        if (std::ranges::find(chosen, all[i]) != chosen.end())
            indexes.push_back(int(i));
    // The list goes in before the indexes, because they refer to it.
    m_selector->setDataProvider(all);
    m_selector->setSelectedIndexes(indexes);
}

void ScreenLanguagesPopup::drawView()
{
    if (_isDisposed)
        return;
    // Width and position are set before updateObjects(), so that the panel takes in the new layout
    // before the base class draws.
    m_selector->setMaxWidth(componentsWidth());
    m_selector->setY(int(m_label->height()) + Config::MARGIN());
    scrollPanel->updateObjects();
    ConfirmDialogBase::drawView();
}

void ScreenLanguagesPopup::onOkTap()
{
    // Saving is handed over as a function, which reads the selection when it runs.
    reportAndClose(*this, [this] { QuestionsManager::saveLanguages(m_selector->getSelectedDataVector()); });
}

void ScreenLanguagesPopup::activateScreen()
{
    ConfirmDialogBase::activateScreen();
    // Checked after the base call, so the selector is left alone if the popup has been disposed.
    if (!_isDisposed)
        m_selector->activate();
}

void ScreenLanguagesPopup::deactivateScreen()
{
    ConfirmDialogBase::deactivateScreen();
    if (!_isDisposed)
        m_selector->deactivate();
}

void ScreenLanguagesPopup::dispose()
{
    if (_isDisposed)
        return;
    ConfirmDialogBase::dispose();
    m_selector->dispose();
    UI::destroy(m_label);
}

/*
 * Filters the phone's address book by name and number and reports the number of the tapped entry.
 * search() is where the list gets its rows, at the start as well as for typed text, and it shows
 * m_nothing when there are none.
 */
#include "screens/dialogs/ScreenPhonePicker.h"

#include "Config.h"
#include "gui/lightbox/UIFactory.h"
#include "gui/list/List.h"
#include "gui/list/renderers/ListPhonebook.h"
#include "langs/Lang.h"
#include "screens/dialogs/reportAndClose.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/phonebookManager/PhonebookManager.h"
#include "vo/users/ContactSearchVO.h"
#include "vo/users/PhonebookUserVO.h"

namespace {
// Rows come as ContactSearchVO or as PhonebookUserVO, and the number is read from either; another
// type gives an empty string.
QString phoneOf(const std::shared_ptr<Object>& row)
{
    if (const auto hit = std::dynamic_pointer_cast<ContactSearchVO>(row))
        return hit->phone();
    const auto entry = std::dynamic_pointer_cast<PhonebookUserVO>(row);
    return entry ? entry->phone() : QString();
}
}

void ScreenPhonePicker::createView()
{
    SearchPickerBase::createView();
    m_nothing = UIFactory::createParagraph(0.3, AppTheme::GREY_DARK);
    m_nothing->setText(Lang::phoneNotFound);
    _view->addChild(m_nothing);
}

void ScreenPhonePicker::initScreen(const std::shared_ptr<ScreenData>& data)
{
    SearchPickerBase::initScreen(data);
    // An empty text gives the rows to start with. search() also sets m_nothing, so createView()
    // must have run before.
    search(QString());
}

void ScreenPhonePicker::drawView()
{
    SearchPickerBase::drawView();
    const int margin = 2 * Config::DOUBLE_MARGIN();
    m_nothing->setWidth(_width - 2 * margin);
    // Drawn after the base class, so that listArea() fits the current size.
    m_nothing->setPosition(margin, listArea().y() + margin);
}

QString ScreenPhonePicker::title() const { return Lang::selectPhone; }

QString ScreenPhonePicker::searchLabel() const { return Lang::textSearch + QStringLiteral("..."); }

void ScreenPhonePicker::search(const QString& text)
{
    const auto hits = PhonebookManager::filterBy(PhonebookManager::getMyPhones(), text, {"name", "phone"});
    list->setData(hits, rendererOf<ListPhonebook>);
    m_nothing->setVisible(hits.empty());
}

void ScreenPhonePicker::onItemTap(const std::shared_ptr<Object>& row)
{
    reportAndClose(*this, [&] {
        // The plus is put before the number here, so phone() has to come without one: 49123 is
        // reported as +49123.
        if (const auto picker = dataAs<PhonePickerData>())
            picker->onPhoneSelected(QLatin1Char('+') + phoneOf(row));
    });
}

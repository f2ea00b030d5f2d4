/*
 * Shows a question above a field that opens the list of its possible answers. A tap leads to
 * choose(), and the dialog's result comes back to onChosen(), which stores it and shows its label
 * in the field. draw() also works out the height by which the owner stacks the questions, so it
 * has to run before height() is read.
 */
#include "screens/payments/questionnaire/QBoxItem.h"

#include "Config.h"
#include "gui/button/DDFieldButton.h"
#include "gui/lightbox/UIFactory.h"
#include "platform/TextField.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/dialogManager/PickerData.h"
#include "sys/theme/AppTheme.h"
#include "type/Screens.h"

namespace {
constexpr double questionSize = 0.21;
constexpr double questionAlpha = 0.55;
constexpr double questionLineAlpha = 0.1;
}

void QBoxItem::construct()
{
    Sprite::construct();
    m_label = UIFactory::createParagraph(questionSize, AppTheme::BLACK, Align::Left);
    m_label->setAlpha(questionAlpha);
    m_label->setText(m_question.label);
    m_field = make<DDFieldButton>(bind<&QBoxItem::choose>(this));
    addChild(m_label);
    addChild(m_field);
}

void QBoxItem::choose()
{
    DialogManager::showDialog(Screens::DialogDropDown,
        pickerData<SelectorItemData>({
            .title = m_question.shortLabel,
            .rows = m_question.answers,
            .callback = answerTo<&QBoxItem::onChosen>(this),
        }));
}

void QBoxItem::onChosen(const std::shared_ptr<SelectorItemData>& answer)
{
    // Without a choice the earlier answer and the field's text stay as they were.
    if (!answer)
        return;
    m_answer = answer;
    m_field->setValue(answer->label);
}

void QBoxItem::draw(int screenWidth, int left, bool isLast)
{
    const int width = screenWidth - left;
    m_label->setWidth(std::max(1, width - Config::MARGIN()));
    m_field->setSize(screenWidth / 2, Config::fingers(0.8));
    m_field->setY(int(m_label->height()) + Config::fingers(0.1));
    const double end = m_field->y() + m_field->height();
    // The line lies in the middle of the space below the field: with an end of 100 and a
    // DOUBLE_MARGIN of 10 it is at 110 and the height is 120. The last item keeps the space but
    // has no line.
    m_height = end + 2 * Config::DOUBLE_MARGIN();
    graphics().clear();
    if (!isLast)
        graphics().fillRect(0, end + Config::DOUBLE_MARGIN(), width, 1, AppTheme::BLACK, questionLineAlpha);
}

void QBoxItem::activate() { m_field->activate(); }

void QBoxItem::deactivate() { m_field->deactivate(); }

void QBoxItem::dispose() { m_field->dispose(); }

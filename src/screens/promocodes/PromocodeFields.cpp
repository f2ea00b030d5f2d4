/*
 * Takes a short code in two input fields side by side, with a dash between them, and joins what
 * they hold into one string. construct() makes both fields through makeField() and has to run
 * before the rest is used. An edit in either goes out through onEdit, and code() and isReady()
 * read the groups through groupIn().
 */
#include "screens/promocodes/PromocodeFields.h"

#include "Config.h"
#include "gui/input/Input.h"

namespace {
constexpr int groupLength = 3;
const QString letters = QStringLiteral("A-HJ-NP-Z2-9"); // without those that look alike

int fieldWidth() { return Config::fingers(1.5); }
int gap() { return 3 * Config::MARGIN(); }
int lineThickness() { return std::max(2, Config::fingers(0.02)); }
int textSize() { return Config::fingers(0.45); }

// A field with nothing typed can give its prompt back as its value, so that is taken for nothing.
QString groupIn(const Input& field)
{
    return field.value() == PromocodeFields::prompt() ? QStringLiteral("") : field.value();
}
}

QString PromocodeFields::prompt() { return QString(groupLength, 'X'); }

void PromocodeFields::construct()
{
    Sprite::construct();
    m_first = makeField(0);
    m_second = makeField(fieldWidth() + gap());
    m_first->S_CHANGED.add(bind<&PromocodeFields::onFirstEdit>(this));
    m_second->S_CHANGED.add(bind<&PromocodeFields::onSecondEdit>(this));
    // With a margin of 10 the gap is 30 wide: 7 are left free on either side, and the dash takes
    // the 16 between.
    const int dashMargin = int(0.7 * Config::MARGIN());
    graphics().fillRect(
        fieldWidth() + dashMargin, m_first->height() / 2, gap() - 2 * dashMargin, lineThickness(), m_look.line);
}

std::shared_ptr<Input> PromocodeFields::makeField(double x)
{
    const auto field = make<Input>();
    field->setParams(prompt());
    field->setBorderVisibility(false);
    field->setBackgroundAlpha(0);
    field->updateTextFormat({.size = double(textSize()), .colour = m_look.text, .align = Align::Center});
    field->setLabelText(prompt(), m_look.placeholder);
    // Changes a copy of the field's settings and sets it back, so those not named here stay as
    // they were.
    TextField::Editing editing = field->getTextField()->editing();
    editing.maxChars = groupLength;
    editing.allowed = letters;
    editing.toCapitals = true;
    field->getTextField()->setEditing(editing);
    field->setWidth(fieldWidth());
    field->view()->setX(x);
    addChild(field->view());
    graphics().fillRect(x, field->height(), fieldWidth(), lineThickness(), m_look.line);
    return field;
}

double PromocodeFields::width() const { return 2 * fieldWidth() + gap(); }

double PromocodeFields::height() const { return m_first->height() + lineThickness(); }

QString PromocodeFields::code() const { return groupIn(*m_first) + groupIn(*m_second); }

bool PromocodeFields::isReady() const { return !groupIn(*m_first).isEmpty() && !groupIn(*m_second).isEmpty(); }

// The owner hears of the edit before the focus moves on. "AB" leaves the focus here, "ABC" passes
// it to the second field.
void PromocodeFields::onFirstEdit()
{
    onEdit();
    if (m_first->value().size() >= groupLength)
        m_second->setFocus();
}

void PromocodeFields::activate()
{
    m_first->activate();
    m_second->activate();
}

void PromocodeFields::deactivate()
{
    m_first->deactivate();
    m_second->deactivate();
}

void PromocodeFields::dispose()
{
    m_first->dispose();
    m_second->dispose();
}

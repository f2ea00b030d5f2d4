/*
 * Finds the visible texts and their places in two ways: a script that runs inside the page and
 * returns a list, and a walk through the labels and buttons of a question's widget. Both give
 * places in the pixels of the view, so a receiver need not tell them apart.
 */
#include "Texts.h"

#include <QAbstractButton>
#include <QLabel>

QString Texts::script()
{
    // An inline element whose parent has text of its own is skipped, as the parent's text already
    // holds it: a bold word in a paragraph is not listed twice. Links, buttons and labels are
    // listed all the same. A password gives one dot for each character. Boxes are multiplied by
    // the pixel ratio: at 2, a left edge of 10 becomes 20.
    return QStringLiteral(R"js((() => {
    const found = [];
    const add = (text, box) => {
        if (text.trim() && box.width > 0 && box.height > 0 && box.bottom > 0 && box.top < innerHeight)
            found.push([text.trim(), ...[box.left, box.top, box.width, box.height].map(n => n * devicePixelRatio)]);
    };
    const hasText = element => [...element.childNodes].some(node => node.nodeType == 3 && node.data.trim());
    const fieldText = field => {
        if (field.type == 'password' && field.value)
            return '\u2022'.repeat(field.value.length);
        return field.selectedOptions ? field.selectedOptions[0]?.text ?? '' : field.value || field.placeholder || '';
    };
    for (const element of document.body?.querySelectorAll('*') ?? []) {
        if (element.matches('input, select, textarea')) {
            if (!element.matches('[type=checkbox], [type=radio], [type=hidden]'))
                add(fieldText(element), element.getBoundingClientRect());
            continue;
        }
        if (!hasText(element) || element.matches('script, style, option, noscript'))
            continue;
        const style = getComputedStyle(element);
        const isPart = style.display == 'inline' && !element.matches('a, button, label') && hasText(element.parentNode);
        if (isPart || style.visibility == 'hidden')
            continue;
        const range = document.createRange();
        range.selectNodeContents(element);
        add(element.innerText, range.getBoundingClientRect());
    }
    return found;
})())js");
}

QJsonArray Texts::of(const QWidget& question, QPoint place)
{
    QJsonArray texts;
    const auto add = [&](const QWidget& widget, QString text) {
        // A button at 20, 60 in a question that stands at 100, 50 is given as 120, 110.
        const QPoint at = place + widget.mapTo(&question, QPoint());
        if (widget.isVisible() && !text.isEmpty())
            texts.append(QJsonArray {text.remove('&'), at.x(), at.y(), widget.width(), widget.height()});
    };
    for (const QLabel* label : question.findChildren<QLabel*>())
        add(*label, label->text());
    for (const QAbstractButton* button : question.findChildren<QAbstractButton*>())
        add(*button, button->text());
    return texts;
}

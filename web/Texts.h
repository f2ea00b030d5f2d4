#pragma once

#include <QJsonArray>
#include <QPoint>
#include <QString>

class QWidget;

// The texts that can be seen, each as [text, x, y, width, height]: the app's screen readers, scripts and tests look
// for them.
class Texts {
public:
    // A script that gives those of a page, from bottom to top.
    static QString script();
    // Those of a question that stands at this place over the page.
    static QJsonArray of(const QWidget& question, QPoint place);
};

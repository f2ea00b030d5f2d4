#pragma once

#include "platform/Object.h"

#include <QString>

#include <vector>

// An address found in a text: only web pages and mail addresses, so that a tap can open nothing else.
class LinkVO : public Object {
public:
    LinkVO(QString text, QString shortLink)
        : text(std::move(text))
        , shortLink(std::move(shortLink))
    {
    }

    const QString text; // as it was written
    const QString shortLink; // what to open
    QString fullLink() const; // markup for lists

    static std::vector<std::shared_ptr<LinkVO>> find(const QString& text);
};

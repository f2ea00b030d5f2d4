#pragma once

#include "platform/Object.h"

#include <QString>

#include <vector>

// An address found in a text: only web pages and mail addresses, so that a tap can open nothing else.
class LinkVO : public Object {
public:
    LinkVO(QString fullLink, QString shortLink)
        : fullLink(std::move(fullLink))
        , shortLink(std::move(shortLink))
    {
    }

    const QString fullLink; // markup for lists, the text as it was written
    const QString shortLink; // what to open

    static std::vector<std::shared_ptr<LinkVO>> find(const QString& text);
};

#pragma once

#include <QString>

#include <memory>
#include <vector>

class LinkVO;

// The links in a text.
class MessageLinks {
public:
    static void open(const QString& link); // in the app itself where it can show the page
    static void open(const std::vector<std::shared_ptr<LinkVO>>& links); // of several the user chooses one
};

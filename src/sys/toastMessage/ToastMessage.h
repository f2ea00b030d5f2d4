#pragma once

#include <QString>

// A short notice over any screen; a new one replaces the one on show.
class ToastMessage {
public:
    static void display(const QString& text);
};

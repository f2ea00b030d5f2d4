#pragma once

#include <QString>

class Stage;

// A short notice over any screen; a new one replaces the one on show. See src/gui/toastMessage.
class ToastMessage {
public:
    static void setStage(Stage* stage);
    static void setSize(int width, int height);
    static void display(const QString& text);
};

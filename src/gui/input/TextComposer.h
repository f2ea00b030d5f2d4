#pragma once

#include "gui/components/Overlay.h"

class BitmapButton;
class ImageBitmapData;
class Picture;
class ScreenData;
class TextField;

// The full-screen editor for a longer text, on top of the stage. Its owner closes it when it answers:
//
//     m_composer->show(bind<&GiftScreen::onComposed>(this), Lang::TEXT_COMPOSE_MESSAGE, m_comment);
//     ...
//     void GiftScreen::onComposed(bool ok, const QString& text) { m_composer->hide(ok); ... }
//
// When a call takes the screen, OK is told, so that the form below keeps what was written.
class TextComposer : public Overlay {
public:
    TextComposer();

    // Gets true for OK, false for Cancel, and the text.
    using Composed = Callback<bool, QString>;
    void show(const Composed& callback, const QString& title = {}, const QString& text = {});
    void hide(bool ok = false);
    // Where OK would send the text, a call cancels. The next show() for the same screen goes on with what was written.
    void setScreen(const std::shared_ptr<ScreenData>& screen) { m_screen = screen; }
    static bool isUnfinished(const std::shared_ptr<ScreenData>& screen);

    // Wider than high: the buttons stand beside the text.
    bool horizontalLayout() const { return m_viewWidth > m_viewHeight; }

    int MAX_CHARS() const { return m_maxChars; }
    void setMaxChars(int count);

    void dispose();

protected:
    void construct() override;
    void layOut(QSize stage) override;

private:
    std::shared_ptr<BitmapButton> makeButton(int frame, const char* name);
    std::shared_ptr<ImageBitmapData> renderTitle() const;
    void drawTitle();
    void onOpened();
    void removeField();
    static void cancelOpen(); // as if its user had
    static void leaveOpen();
    void forgetOpen();
    void showButtons();
    void place();
    void placeSoon();
    int keyboardHeight() const;
    double freeHeight() const;

    void onFocusIn();
    void onFocusOut();
    void onOk();
    void onCancel();
    void onClosed();

    int m_viewWidth = 1;
    int m_viewHeight = 1;
    int m_maxChars = 205;
    std::shared_ptr<Picture> m_overlay {};
    std::shared_ptr<Picture> m_title {};
    std::shared_ptr<Picture> m_separator {};
    std::shared_ptr<BitmapButton> m_ok {};
    std::shared_ptr<BitmapButton> m_cancel {};
    std::shared_ptr<TextField> m_field {}; // while open
    Composed m_callback {};
    std::shared_ptr<ScreenData> m_screen {};
    QString m_titleText {};
    QString m_text {};
    bool m_isShown = false;
    bool m_isDisposed = false;
};

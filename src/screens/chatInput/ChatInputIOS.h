#pragma once

#include "screens/chatInput/IChatInput.h"
#include "screens/chatInput/TypingNotice.h"

#include <optional>

class Picture;
class QJsonObject;
struct StatusEvent;

// The composer of an iPhone: the phone's own view above everything that the app draws. While the view is hidden, its
// picture stands here in its place.
class ChatInputIOS : public IChatInput {
public:
    explicit ChatInputIOS(QString placeholder = {}, QString snapshotType = {})
        : m_placeholder(std::move(placeholder))
        , m_snapshotType(std::move(snapshotType))
    {
    }

    void setBarWidth(int) override {}
    void setMaxTopY(int y) override;
    void moveTo(int) override {}
    int barHeight() const override { return m_height; }
    int getStartHeight() const override;

    void activate() override;
    void deactivate() override;
    void dispose() override;
    void setCallBack(OnSend onSend) override { m_onSend = std::move(onSend); }

    void show(const QString& placeholder = {}) override;
    void hide() override;
    bool isShown() const override { return m_isShown; }
    QString value() const override;
    void setValue(const QString& text) override;
    void restore(const QString& text) override;
    void showBG() override;
    void hideBackground() override;

    void initButtons(bool showPayButtons = false) override;
    void blockStickers(bool block = true) override { m_takesStickers = !block; }
    void blockExtraFunctions() override;

protected:
    void construct() override;

private:
    void setUpView();
    void showView();
    void hideView();
    void editText();
    void paintGround();

    void onStatus(const StatusEvent& event);
    void onViewStatus(const StatusEvent& event, const QJsonObject& level);
    void onMoving(const QJsonObject& place);
    void onMoved(const QJsonObject& place);
    void glideTo(const QJsonObject& place, double frames);
    void glide();
    void onText(const QString& text);
    void onVoice(const QJsonObject& voice);
    void onSticker(const QString& level);
    void onAttach(const QString& entry);

    QString m_placeholder;
    QString m_snapshotType;
    OnSend m_onSend {};
    TypingNotice m_notice {};
    std::shared_ptr<Picture> m_snapshot {};
    QString m_text {}; // while the view is hidden
    std::optional<QString> m_editedText {}; // on its way into the view
    int m_height = 0; // as the view told it last
    double m_goal = 0; // where it is to stand, after so many frames
    double m_framesToGoal = 0;
    int m_highestY = 0;
    bool m_isShown = false;
    bool m_isDisposed = false;
    bool m_takesStickers = true;
    bool m_hasAttachments = true;
    bool m_hasPayButton = true;
};

#pragma once

#include "gui/components/Overlay.h"
#include "gui/puzzle/PuzzleBoard.h"
#include "sys/imageManager/ImageUse.h"

class BitmapButton;
class LightboxHeader;
class Picture;
class Preloader;

// The whole view of a puzzle: the board or the picture, a header, and a button that buys. What the user has opened is
// kept for the next time.
class PuzzleGame : public Overlay {
public:
    Callback<> backButtonCallback {};
    Callback<> buyButtonCallback {};
    Callback<> dialogCallback {}; // a tap on the board, when no more may be opened

    void setSize(int width, int height);
    void setTitle(const QString& title);

    void show();
    void hide();
    void activate();
    void deactivate();
    void showPreloader();
    void hidePrelaoder();

    // The id names the picture in the store.
    void setupGame(const QString& pictureId, ImageUse picture, const PuzzleBoard::Shape& shape);
    // The picture as it is, without a game.
    void setupPreview(ImageUse picture);
    void clearGame();

protected:
    void construct() override;
    void layOut(QSize stage) override { setSize(stage.width(), stage.height()); }

private:
    void offerPicture();
    void setContent(const std::shared_ptr<Node>& content);
    void onStored(const QString& key, const QJsonValue& record);
    void placeParts();
    void placeContent();
    void listenToTaps();
    void onTap(PointerEvent& event);
    void flash(const QRect& cell);
    void showHint();
    void hideHint(bool atOnce);
    void onHintGone();
    void onBuyTap() { buyButtonCallback(); }
    void onBackTap() { backButtonCallback(); }

    QSize m_size {};
    bool m_isActive = false;
    bool m_isRead = false; // what the store has of this picture
    QString m_storeKey {};
    ImageUse m_picture {};

    std::shared_ptr<Sprite> m_window {};
    std::shared_ptr<Node> m_content {}; // the board, or the picture
    std::shared_ptr<PuzzleBoard> m_board {}; // null in a preview
    std::shared_ptr<Sprite> m_flash {};
    std::shared_ptr<Sprite> m_statusBand {};
    std::shared_ptr<Picture> m_hint {};
    std::shared_ptr<BitmapButton> m_buy {};
    std::shared_ptr<LightboxHeader> m_header {};
    std::shared_ptr<Preloader> m_preloader {};
};

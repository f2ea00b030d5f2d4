/*
 * Declares the price dialog that also asks for a picture: the overrides add the picture to the
 * layout and to the conditions for sending, and the private part fetches and shows it.
 */
#pragma once

#include "screens/dialogs/PriceDialog.h"

class IconButton;
class ImageBitmapData;

// Composes a picture that others must pay for. Shown with a PuzzleDialogData.
class ScreenAddPuzzleDialog : public PriceDialog {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;
    void activateScreen() override;
    void deactivateScreen() override;
    void dispose() override;

protected:
    void createView() override;
    double recreateDetails(double y) override;
    bool isValid(const QString& amount) const override;
    bool isComplete() const override;
    void send() override;
    Reopen reopen() const override;

private:
    std::shared_ptr<IconButton> makePickButton(IconId icon, const Callback<QString>& onTap) const;
    void onPicture(bool, const std::shared_ptr<ImageBitmapData>& picture, const QString& titleOrProblem);
    void showPicture();

    // The very object given to initScreen(), so a picture picked here is seen by its other holders
    // too.
    std::shared_ptr<PuzzleDialogData> m_puzzle {};
    std::shared_ptr<Picture> m_preview {};
    // Stands in the preview until isComplete() holds.
    std::shared_ptr<ImageBitmapData> m_noPicture {};
    std::shared_ptr<IconButton> m_camera {};
    std::shared_ptr<IconButton> m_gallery {};
};

#pragma once

#include "screens/dialogs/PriceDialog.h"

// Promises extra tips for the question that is being written. Shown with an ExtraTipsDialogData.
class ScreenExtraTipsPopup : public PriceDialog {
public:
    void initScreen(const std::shared_ptr<ScreenData>& data) override;

protected:
    double recreateDetails(double y) override { return y; }
    bool isValid(const QString& amount) const override;
    void send() override;
    Reopen reopen() const override;

private:
    std::shared_ptr<ExtraTipsDialogData> m_tips {};
};

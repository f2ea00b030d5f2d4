#pragma once

#include "gui/button/BitmapButton.h"

// The on/off switch of the whole app: a track, which is its face and takes the colour of the state, with a knob.
// Only the user's taps and drags call back; a callback may veto by writing the old state.
class BitmapToggleSwitch : public BitmapButton {
public:
    // Others than the usual pictures. They are the switch's own if disposeBitmapOnDestroy is set.
    void setDesignBitmapDatas(const std::shared_ptr<Pixels>& track, const std::shared_ptr<Pixels>& knob,
        bool disposePrevious = false, bool autoHitzone = true);

    bool isSelected() const { return m_isSelected; }
    void setIsSelected(bool selected) { setSelectionState(selected); }
    void toggleSwitch(bool selected) { setSelectionState(selected, true); }
    void setSelectionState(bool selected, bool useAnimation = false);

    void dispose() override;

protected:
    void createView() override;

    void pressed() override;
    void held(QPointF way) override;
    bool followsFinger() const override { return true; }
    void released(bool inside) override;
    void cancelled() override;

private:
    void updateSelectionState(bool useAnimation);

    std::shared_ptr<Picture> m_knob {};
    bool m_isSelected = false;
    bool m_wasMoved = false; // the press has become a drag
    bool m_wasSelected = false; // before it
};

/*
 * Adds a sliding knob to the button and tints the track by state. updateSelectionState() derives
 * colour and knob position from m_isSelected, so changes of state end there. A drag already
 * switches the state while the finger moves, but tapCallback waits for the release; a cancelled
 * drag goes back to the state before it. The pressed() here replaces the base's, so the track
 * changes colour without growing.
 */
#include "gui/button/BitmapToggleSwitch.h"

#include "Config.h"
#include "gui/lightbox/UI.h"
#include "platform/Picture.h"
#include "platform/Tween.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"

namespace {
constexpr double slideTime = 0.2;

struct StateColours {
    Rgb released;
    Rgb pressed;
};
constexpr StateColours on {AppTheme::GREEN_MEDIUM, AppTheme::GREEN_DARK};
constexpr StateColours off {0x6E92AF, AppTheme::GREY_DARK};
}

void BitmapToggleSwitch::createView()
{
    // The base adds its pictures first, so the knob added below lies above the track.
    BitmapButton::createView();
    m_knob = make<Picture>(nullptr, true);
    addChild(m_knob);
    disposeBitmapOnDestroy = false; // everybody shares the icons
    setDesignBitmapDatas(makeIcon(IconId::ToggleTrack, Config::fingers(0.96), Config::fingers(0.96)),
        makeIcon(IconId::ToggleKnob, Config::fingers(0.36), Config::fingers(0.36)));
}

void BitmapToggleSwitch::setDesignBitmapDatas(
    const std::shared_ptr<Pixels>& track, const std::shared_ptr<Pixels>& knob, bool disposePrevious, bool autoHitzone)
{
    setBitmapData(track, disposePrevious, autoHitzone);
    if (disposePrevious && m_knob->bitmap() != knob)
        UI::disposeBMD(m_knob->bitmap());
    m_knob->setBitmap(knob);
    // Needs the new track for height(), and must come before updateSelectionState(), which takes
    // the inset from this y.
    m_knob->setY((height() - m_knob->height()) / 2);
    updateSelectionState(false);
}

void BitmapToggleSwitch::setSelectionState(bool selected, bool useAnimation)
{
    if (selected == m_isSelected)
        return;
    m_isSelected = selected;
    updateSelectionState(useAnimation);
}

void BitmapToggleSwitch::updateSelectionState(bool useAnimation)
{
    const StateColours& colours = m_isSelected ? on : off;
    // Takes effect at once, even when the knob slides.
    setRestTint(isPressed() ? colours.pressed : colours.released, 1);

    // As far from the track's end as from its long sides.
    const int inset = int(m_knob->y());
    Tween::stop(m_knob.get());
    // With a track of 100 x 40 and a knob of 20 x 20 the inset is 10, so the knob stands at x 10
    // when off and at 70 when on.
    Tween::to(m_knob,
        {
            .time = useAnimation ? slideTime : 0,
            .ease = Ease::QuintOut,
            .x = m_isSelected ? width() - m_knob->width() - inset : inset,
        });
}

void BitmapToggleSwitch::pressed()
{
    m_wasMoved = false;
    updateSelectionState(true);
}

void BitmapToggleSwitch::held(QPointF way)
{
    if (abs(way.x()) < Config::FINGER_SIZE_DOT_25())
        return;
    // Only the first step of a drag saves the state, before the line below can change it.
    if (!std::exchange(m_wasMoved, true))
        m_wasSelected = m_isSelected;
    // The side counts, not the distance: right of the starting point is on, left is off.
    setSelectionState(way.x() > 0, true);
}

void BitmapToggleSwitch::released(bool inside)
{
    updateSelectionState(true);
    // Toggled before the callback, so that the callback reads the new state and can write the old
    // one back.
    if (inside && !m_wasMoved)
        toggleSwitch(!m_isSelected);
    // A drag counts even if it ends outside; a plain tap must end inside.
    if (inside || m_wasMoved)
        tapCallback(callbackParam);
}

// Nobody was told of the drag.
void BitmapToggleSwitch::cancelled()
{
    if (m_wasMoved)
        m_isSelected = m_wasSelected;
    updateSelectionState(false);
}

void BitmapToggleSwitch::dispose()
{
    // Checked here too, as the base's own check would end only the base's part.
    if (isDisposed())
        return;
    BitmapButton::dispose();
    Tween::stop(m_knob.get());
    // Takes a shared icon out first, so that destroying the picture leaves it alone.
    if (!disposeBitmapOnDestroy)
        m_knob->setBitmap(nullptr);
    UI::destroy(m_knob);
}

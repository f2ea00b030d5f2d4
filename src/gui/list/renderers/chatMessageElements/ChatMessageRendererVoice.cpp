/*
 * Draws a voice message as one bar: play button, time and speaker switch, over a lighter part for
 * what has been played. The size depends on neither the message nor the width on offer, so a
 * measuring pass ends before any message data is read. A message without voice data still gets the
 * empty bar.
 */
#include "gui/list/renderers/chatMessageElements/ChatMessageRendererVoice.h"

#include "Config.h"
#include "platform/TextField.h"
#include "shapes/RoundedFill.h"
#include "sys/theme/AppTheme.h"
#include "type/HitZoneType.h"
#include "vo/ChatMessageVO.h"
#include "vo/ChatSystemMsgVO.h"
#include "vo/chat/VoiceMessageVO.h"

namespace {
constexpr Rgb timeColour = 0x92A2AE;
constexpr Rgb playedColour = 0x505C70;
constexpr double timeSize = 0.3; // fingers

int buttonSide() { return Config::fingers(0.65); }
double corner() { return 2 * std::ceil(0.25 * Config::FINGER_SIZE()); } // the whole ellipse
int barHeight() { return buttonSide() + 2 * Config::MARGIN(); }

QString minutesAndSeconds(int seconds)
{
    // A negative time shows as 0:00. Minutes are not turned into hours: 125 seconds give 2:05, and
    // 3700 give 61:40.
    seconds = std::max(0, seconds);
    return QStringLiteral("%1:%2").arg(seconds / 60).arg(seconds % 60, 2, 10, QLatin1Char('0'));
}

IconId buttonOf(const VoiceMessageVO& voice)
{
    // Loading comes first, so it hides whether the voice is playing.
    if (voice.isLoading)
        return IconId::LoadingButtonIcon;
    return voice.isPlaying ? IconId::StopButtonIcon : IconId::assetsPlayButtonIcon;
}
}

QSize ChatMessageRendererVoice::layOut(const Message& message, int, ListItem*)
{
    const int margin = Config::MARGIN();
    const int timeWidth = int(std::ceil(makeLine({.text = "1:00", .size = timeSize})->width())) + margin;
    // With a margin of 10, buttons of 65 and a sample text of 40 the bar is 235 wide: the time
    // stands from 90 to 130 and the speaker button begins at 160.
    const QSize bar(int(timeWidth + 5.5 * margin) + 2 * buttonSide(), barHeight());
    if (!paints())
        return bar;
    const QRectF whole({}, QSizeF(bar));
    setBubbleColour(AppTheme::GREY_DARK);
    addBox({.place = whole, .colour = getBackColor(), .corner = corner()});
    const auto voice = message->systemMessageVO() ? message->systemMessageVO()->voiceVO() : nullptr;
    if (!voice)
        return bar;

    // The current time counts down, so 15 left of 20 means a quarter is played. At 0 or at the
    // full duration there is no part to show, and a duration of 0 must not be divided by.
    if (voice->currentTime != 0 && voice->duration > 0 && voice->currentTime != voice->duration) {
        const double played = std::clamp(double(voice->duration - voice->currentTime) / voice->duration, 0.0, 1.0);
        const auto part = make<Sprite>();
        part->graphics().fillRect(0, 0, played * bar.width(), bar.height(), playedColour);
        const auto overlay = make<Sprite>();
        // The played part has a straight edge; painting it through the rounded shape keeps it
        // inside the bar's corners.
        RoundedFill::content(overlay->graphics(), *part, whole, corner());
        add(overlay, {});
    }
    const int speakerX = bar.width() - buttonSide() - margin;
    const bool isEarpiece = voice->speakerMode == QLatin1String(VoiceMessageVO::SPEAKER_VOICE);
    addIcon({buttonOf(*voice), buttonSide()}, QPointF(margin, margin));
    addIcon(
        {isEarpiece ? IconId::SoundSwitchIcon2 : IconId::SoundSwitchIcon1, buttonSide()}, QPointF(speakerX, margin));
    // A voice stopped midway still shows what is left; one that has not begun shows its whole
    // length.
    const bool isUnderWay = voice->isPlaying || voice->currentTime != 0;
    const auto time = makeLine({.text = minutesAndSeconds(isUnderWay ? voice->currentTime : voice->duration),
        .size = timeSize,
        .colour = timeColour});
    add(time, QPointF(int(2.5 * margin) + buttonSide(), int((bar.height() - time->height()) / 2)));

    const QSize button(barHeight(), barHeight()); // with the margins around it
    addZone(zone(HitZoneType::PLAY_SOUND, QRectF({}, button)));
    // Starting a margin before the button, this square ends exactly at the bar's right edge.
    addZone(zone(HitZoneType::SWITCH_SOUND_SPEAKER, QRectF(QPointF(speakerX - margin, 0), button)));
    return bar;
}

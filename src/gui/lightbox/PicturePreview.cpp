/*
 * Shows a copy of a picture in the viewer and passes on whether the user accepts it. The copy and
 * the answer lie in one state shared by all calls, so a new question takes the place of the last.
 */
#include "sys/photoGaleryManager/PicturePreview.h"

#include "gui/lightbox/LightBox.h"

namespace {
struct PreviewState {
    std::shared_ptr<ImageBitmapData> shown {}; // the viewer's copy, until it has faded out
    Answer<bool> answer {};
};

PreviewState& state()
{
    static auto* one = new PreviewState;
    return *one;
}

void onAccepted()
{
    LightBox::close();
    state().answer(true);
}

void onDeclined()
{
    LightBox::close();
    state().answer(false);
}

// The back key closes the viewer without an answer.
void onClosed()
{
    // Takes itself off, so that later closings of the viewer for other pictures do not come here.
    LightBox::S_LIGHTBOX_CLOSED.remove(&onClosed);
    if (const auto shown = std::exchange(state().shown, nullptr))
        shown->dispose();
    state().answer(false);
}
}

void PicturePreview::ask(const std::shared_ptr<ImageBitmapData>& picture, const Answer<bool>& answer)
{
    const auto copy = make<ImageBitmapData>("PicturePreview.copy", picture->width(), picture->height());
    copy->copyPixels(*picture, picture->rect(), {});
    state().answer = answer;
    LightBox::previewBitmap(copy, &onAccepted, &onDeclined);
    // The former copy is freed only after the viewer has been given the new one.
    if (const auto former = std::exchange(state().shown, copy))
        former->dispose();
    LightBox::S_LIGHTBOX_CLOSED.add(&onClosed);
}

/*
 * Shows inputs, the composer, scrolled panels, spinners, page dots, stacked boxes and toasts in
 * chosen states. The helpers addInput() and addPanel() build a control, put its view on the board
 * and return it, so that the caller can set its state afterwards. Some samples work through the
 * current stage, which they share: the pulled panel sends it a press and moves, and the toasts are
 * displayed on it.
 */
#include "Config.h"
#include "Gallery.h"
#include "gui/components/Layout.h"
#include "gui/components/PageSelector.h"
#include "gui/components/Preloader.h"
#include "gui/components/ScrollPanel.h"
#include "gui/input/Input.h"
#include "gui/input/TextComposer.h"
#include "platform/Stage.h"
#include "sys/toastMessage/ToastMessage.h"

namespace {
constexpr const char* sentence = "The bank keeps what is said and written here for as long as the law asks for it.";

// The board gets the object through keep() as well as its view, so a caller that needs no further
// change may drop the returned pointer.
std::shared_ptr<Input> addInput(GalleryBoard& board, const char* label, const char* mode = Input::MODE_INPUT)
{
    const auto input = make<Input>();
    input->setParams(say(label), mode);
    input->setWidth(board.column() / 2 - Config::MARGIN());
    input->activate();
    board.keep(input);
    board.add(input->view());
    return input;
}

void inputs(GalleryBoard& board)
{
    board.row("Label, coloured label, text, long text");
    addInput(board, "First name");
    addInput(board, "First name")->setLabelText(say("First name"), AppTheme::GREY_MEDIUM);
    addInput(board, "First name")->setValue(say("Anna"));
    addInput(board, "First name")->setValue(say("Maria Magdalena von Habsburg"));

    board.row("Password, amount, above its limit, with the cursor");
    addInput(board, "Password", Input::MODE_PASSWORD)->setValue("secret");
    addInput(board, "Amount", Input::MODE_DIGIT_DECIMAL)->setValue("99.50");
    const auto amount = addInput(board, "Amount", Input::MODE_DIGIT_DECIMAL);
    // The limit is set before the value, 250 against 100, and the mark for a wrong input is set by
    // hand after both.
    amount->setMaxValue(100);
    amount->setValue("250");
    amount->setIncorrect(true);
    const auto focused = addInput(board, "First name");
    focused->setValue(say("Anna"));
    // No later sample on this page calls setFocus(), so the cursor is left in this input.
    focused->setFocus();

    board.row("Rounded, bottom line, without a frame, with a tag");
    addInput(board, "First name")->setRoundBG(true);
    const auto line = addInput(board, "First name");
    line->setDownBorder(true);
    line->setRoundBG(false);
    const auto bare = addInput(board, "First name");
    bare->setBorderVisibility(false);
    bare->setRoundBG(false);
    addInput(board, "Phone number", Input::MODE_PHONE)->setInfoBox({.text = "+41"});
}

void composer(GalleryBoard& board)
{
    const auto composer = make<TextComposer>();
    // Nothing is added to the board here, so show() has to bring the composer onto the screen by
    // itself.
    composer->show({}, say("Compose message"), say(sentence));
    board.keep(composer);
}

// --- Panels ---

std::shared_ptr<ScrollPanel> addPanel(GalleryBoard& board, int count)
{
    // The inputs stand one finger apart in a window 2.5 fingers high. With 8 of them the last
    // begins at 7 fingers, so there is something to scroll; with 2 it begins at 1.
    const auto panel = make<ScrollPanel>();
    panel->setBackgroundColor(AppTheme::GREY_LIGHT);
    for (int i = 0; i < count; ++i) {
        const auto input = make<Input>();
        input->setParams(QString::number(i + 1));
        input->setWidth(Config::fingers(1.2));
        input->view()->setPosition(Config::MARGIN(), i * Config::fingers(1));
        input->activate();
        panel->addObject(input);
        board.keep(input);
    }
    panel->setWidthAndHeight(Config::fingers(1.9), Config::fingers(2.5));
    panel->enable();
    board.keep(panel);
    board.add(panel->view(), panel->getWidth(), panel->getHeight());
    return panel;
}

void panels(GalleryBoard& board)
{
    board.row("Scrolled: not at all, half, to the end, at rest there; nothing to scroll; pulled down");
    addPanel(board, 8);
    addPanel(board, 8)->scrollToPosition(Config::fingers(2));
    // Nine fingers lie past the last input, so this asks for more than there is and shows where
    // the panel stops.
    addPanel(board, 8)->scrollToPosition(Config::fingers(9));
    addPanel(board, 8)->scrollToBottom();
    addPanel(board, 2);
    const auto pulled = addPanel(board, 8);
    pulled->update();
    const QPointF from = pulled->view()->toStage({5, 5});
    Stage::current()->press(from);
    Stage::current()->move(from + QPointF(0, Config::fingers(0.9)));
    // Both moves are measured from the point of the press, so the pull is 1.9 fingers in the end,
    // not 2.8. The press is not released, which keeps the panel pulled down; samples that use the
    // pointer must not follow.
    Stage::current()->move(from + QPointF(0, Config::fingers(1.9)));
}

void spinners(GalleryBoard& board)
{
    board.row("Spinner: turning, small, standing still, going away");
    const auto add = [&board](int size = -1) {
        const auto spinner = make<Preloader>(size);
        const auto place = make<Sprite>();
        spinner->setPosition(Config::fingers(0.5), Config::fingers(0.5));
        place->addChild(spinner);
        board.add(place, Config::fingers(1), Config::fingers(1));
        return spinner;
    };
    add()->show();
    add(Config::fingers(0.4))->show();
    add()->show(true, false);
    const auto leaving = add();
    leaving->show(true, false);
    leaving->hide(false, {}, 4);

    board.row("Page dots: of a tutorial, of the introduction");
    for (const auto& dots :
        {make<PageSelector>(), make<PageSelector>(std::optional<Rgb>(0xE22027), std::optional<Rgb>(0xAAAAA9), 1.0)}) {
        dots->setData({"a", "b", "c"});
        dots->select("b");
        board.add(dots);
    }
}

void layouts(GalleryBoard& board)
{
    board.row("Stacked: downwards and beside each other, at the start, in the middle, at the end");
    for (const char* type : {Layout::UP_DOWN, Layout::LEFT_RIGHT}) {
        for (const auto alignment : {Layout::ALIGN_LEFT_OR_TOP, Layout::ALIGN_CENTER, Layout::ALIGN_RIGHT_OR_BOTTOM}) {
            const auto container = make<Sprite>();
            const auto layout = make<Layout>(container, type, Config::MARGIN(), alignment);
            for (const double size : {0.3, 0.5, 0.2}) {
                const auto box = make<Sprite>();
                box->graphics().beginFill(AppTheme::GREY_MEDIUM);
                box->graphics().drawRect(0, 0, Config::fingers(size), Config::fingers(size));
                layout->add(box);
            }
            // Called once the last box is in. The layout itself is not kept, as the container
            // alone goes on the board.
            layout->update();
            board.add(container);
        }
    }
}

void toast(const QString& text)
{
    ToastMessage::setStage(Stage::current());
    ToastMessage::display(text);
}

const GalleryPage inputsPage {"inputs", &inputs};
const GalleryPage composerPage {"composer", &composer};
// The call of panels() comes last because it leaves the pointer pressed on the stage.
const GalleryPage panelsPage {"panels", [](GalleryBoard& board) {
                                  spinners(board);
                                  layouts(board);
                                  panels(board);
                              }};
const GalleryPage shortToastPage {"short-toast", [](GalleryBoard&) { toast(say("Copy")); }};
const GalleryPage toastPage {"toast", [](GalleryBoard&) { toast(say(sentence)); }};
// The list holds 20 copies of the sentence, joined by spaces into one long text.
const GalleryPage longToastPage {"long-toast", [](GalleryBoard&) { toast(QStringList(20, say(sentence)).join(' ')); }};
}

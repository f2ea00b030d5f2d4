#include "Config.h"
#include "Gallery.h"
#include "data/screenAction/ScreenAction.h"
#include "gui/button/ActionButton.h"
#include "gui/button/BitmapButtonWithText.h"
#include "gui/button/BitmapToggleSwitch.h"
#include "gui/button/DDAccountButton.h"
#include "gui/button/DDButton.h"
#include "gui/button/DDCardButton.h"
#include "gui/button/DDFieldButton.h"
#include "gui/button/HidableButton.h"
#include "gui/button/InfoButtonPanel.h"
#include "gui/button/InviteContactButton.h"
#include "gui/button/OptionSwitcher.h"
#include "gui/button/RectangleButton.h"
#include "gui/button/RoundedButton.h"
#include "gui/components/PayMessagePreviewBox.h"
#include "gui/components/groupList/GroupListComponent.h"
#include "gui/lightbox/UI.h"
#include "sys/assets/makeIcon.h"
#include "sys/theme/AppTheme.h"

namespace {
int fingers(double count) { return int(count * Config::FINGER_SIZE()); }
int column(const GalleryBoard& board) { return board.viewWidth() - 2 * Config::MARGIN(); }

class InfoAction : public ScreenAction {
public:
    void execute() override {}
};

std::shared_ptr<BitmapButton> sample()
{
    auto button = make<BitmapButton>();
    button->setBitmapData(UI::renderButton({
        .text = "Button",
        .width = double(fingers(1.8)),
        .height = double(fingers(0.8)),
        .textColor = AppTheme::WHITE,
        .fillColor = AppTheme::GREEN_MEDIUM,
        .sideColor = AppTheme::GREEN_DARK,
        .borderRadius = 0.2 * Config::FINGER_SIZE(),
    }));
    button->activate();
    return button;
}

void bitmapButtons(GalleryBoard& board)
{
    board.row("Bitmap button: plain, grey, blinking, growing in");
    board.add(sample());
    const auto grey = sample();
    grey->setDesatureted(true);
    board.add(grey);
    const auto blinking = sample();
    blinking->setIsBlinking(true);
    board.add(blinking);
    const auto shown = sample();
    shown->hide();
    shown->show(2);
    board.add(shown);
}

void roundedButtons(GalleryBoard& board)
{
    board.row("Rounded button: plain, with an icon, cropped, flat");
    const RoundedLook look {
        .label = "Continue",
        .topColor = AppTheme::GREEN_MEDIUM,
        .bottomColor = AppTheme::GREEN_DARK,
    };
    const auto add = [&board](const RoundedLook& one, int minimum = 0, int maximum = 0) {
        const auto button = make<RoundedButton>(one);
        button->setSizeLimits(minimum, maximum);
        button->draw();
        button->activate();
        board.add(button);
    };
    add(look);
    RoundedLook iconLook = look;
    iconLook.icon = IconId::IconSend;
    add(iconLook);
    add(iconLook, fingers(1.5), fingers(1.5));
    RoundedLook flat = look;
    flat.shadowHeight = 0;
    add(flat, fingers(3), fingers(3));
}

void textButtons(GalleryBoard& board)
{
    board.row("Buttons with a text: at the left, the right, the middle");
    for (const Align align : {Align::Left, Align::Right, Align::Center}) {
        const auto button = make<BitmapButtonWithText>(TextButtonLook {
            .width = fingers(2.4),
            .height = fingers(0.7),
            .label = "Close",
            .icon = align == Align::Center ? nullptr : BitmapButtonWithText::closeButtonIcon(),
            .align = align,
            .colour = 0xFFA12D31,
        });
        button->activate();
        board.add(button);
    }
    const auto invite = make<InviteContactButton>(nullptr);
    invite->draw();
    invite->activate();
    board.add(invite);

    const auto bar = make<RectangleButton>(
        "A bar that takes two lines when its text is as long as this one", AppTheme::RED_MEDIUM);
    bar->setWidth(column(board));
    bar->activate();
    board.add(bar);
}

void dropDowns(GalleryBoard& board)
{
    board.row("Drop-down fields: filter, text, card, own card, account, underlined account");
    const int width = std::min(fingers(5), column(board));
    const auto add = [&](const auto& field) {
        field->setSize(width, fingers(0.8));
        field->activate();
        board.add(field);
    };
    add(make<DDButton>(nullptr));
    add(make<DDFieldButton>(nullptr, "EUR"));
    const QJsonObject prepaid {{"number", "5412345678901234"}, {"available", "1250.50"}, {"currency", "EUR"}};
    add(make<DDCardButton>(nullptr, prepaid));
    add(make<DDCardButton>(nullptr, QJsonObject {{"masked", "541234XXXXXX1234"}, {"ccy", "CHF"}}));
    const QJsonObject account {{"ACCOUNT_NUMBER", "1234567890123"}, {"BALANCE", "93250.75"}, {"CURRENCY", "CHF"}};
    add(make<DDAccountButton>(nullptr, account));
    add(make<DDAccountButton>(nullptr, account, DDAccountButton::STYLE_1));
}

void switches(GalleryBoard& board)
{
    board.row("Option rows: on, off, switch beside the label");
    for (const auto& [label, selected, expand] : {
             std::tuple {"Notifications", true, true},
             std::tuple {"Message sounds", false, true},
             std::tuple {"Do not show again", false, false},
         }) {
        const auto row = make<OptionSwitcher>();
        row->create({
            .width = column(board),
            .icon = makeIcon(IconId::LockIcon, fingers(0.4), fingers(0.4)),
            .label = label,
            .selected = selected,
            .expand = expand,
        });
        row->activate();
        board.add(row, column(board));
    }
}

void groupLists(GalleryBoard& board)
{
    board.row("Group list");
    const auto list = make<GroupListComponent>();
    const auto row = [](IconId icon, const char* label, const char* type) {
        return make<ItemGroupList>(ItemGroupList::Content {.icon = icon, .label = label, .id = label, .type = type});
    };
    list->add("SECURITY",
        {
            row(IconId::LockIcon, "Change password", ItemGroupList::TYPE_ARRAW),
            row(IconId::None, "Add a card", ItemGroupList::TYPE_PLUS),
            row(IconId::IconPerson, "Fingerprint", ItemGroupList::TYPE_SWITCH),
        });
    list->setWidthAndHeight(column(board));
    list->changeState(ItemGroupList::TYPE_SWITCH, "Fingerprint", true);
    board.add(list);
}

void panels(GalleryBoard& board)
{
    board.row("Info button panel");
    const auto panel = make<InfoButtonPanel>();
    panel->setViewWidth(column(board));
    panel->setText("Ask a question and get an answer.<br>Read the rules");
    panel->activate();
    panel->show();
    board.add(panel);

    board.row("Payment message: empty, short, long");
    const char* longOne = "A message that is so long that it takes more than the three lines which the preview has "
                          "room for, so that it has to be cut after the second one, and on a wide screen as well";
    for (const char* text : {"", "Rent for May", longOne}) {
        const auto box = make<PayMessagePreviewBox>();
        box->setEmptyLabelText("Add your description...");
        box->setTextValue(text);
        box->setViewWidth(column(board));
        board.add(box);
    }
}

void floating(GalleryBoard& board)
{
    board.row("Floating button, parked; action buttons on the bar");
    const auto button = make<HidableButton>();
    button->setPosition(board.viewWidth() - Config::FINGER_SIZE() - Config::DOUBLE_MARGIN());
    button->activate();
    button->startWiggle();
    board.add(button);
    const auto bar = make<Sprite>();
    bar->graphics().beginFill(AppTheme::RED_MEDIUM);
    bar->graphics().drawRect(0, 0, fingers(3), Config::TOP_BAR_HEIGHT());
    double x = 0;
    for (const IconId icon : {IconId::SearchButtonIconWhite, IconId::IconInfoClip, IconId::PaymentsRefreshIcon}) {
        const auto action = make<InfoAction>();
        action->setIconClass(icon);
        const auto one = make<ActionButton>(action);
        one->build(Config::FINGER_SIZE(), Config::TOP_BAR_HEIGHT());
        one->activate();
        one->setPosition(x + one->LEFT_OVERFLOW, one->TOP_OVERFLOW);
        x += one->fullWidth();
        bar->addChild(one);
    }
    board.add(bar);
}

const GalleryPage buttons {"buttons", [](GalleryBoard& board) {
                               bitmapButtons(board);
                               roundedButtons(board);
                               textButtons(board);
                               floating(board);
                           }};
const GalleryPage fields {"fields", [](GalleryBoard& board) {
                              dropDowns(board);
                              panels(board);
                          }};
const GalleryPage rows {"rows", [](GalleryBoard& board) {
                            switches(board);
                            groupLists(board);
                        }};
}

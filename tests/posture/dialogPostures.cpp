#include "Posture.h"

#include "langs/Lang.h"
#include "screens/base/FullscreenTextEditor.h"
#include "sys/dialogManager/DialogManager.h"
#include "sys/serviceScreenManager/ServiceScreenManager.h"
#include "type/Screens.h"

namespace {
// Stays as long as the process.
void compose(Phone&)
{
    static const auto editor = make<FullscreenTextEditor>();
    editor->editText("Dear Ann", nullptr);
}

const Posture rows[] = {
    {"alert",
        [](Phone&) { DialogManager::alert({.title = Lang::textWarning, .text = Lang::areYouSureQuitApplication}); }},
    {"addInvoice", [](Phone&) { DialogManager::showAddInvoice(nullptr); }},
    {"enterPromocode",
        [](Phone&) {
            ServiceScreenManager::showScreen(ServiceScreenManager::TYPE_SCREEN, Screens::EnterPromocodePopup);
        }},
    {"composer", &compose},
};
}

INSTANTIATE_TEST_SUITE_P(dialog, PostureTest, testing::ValuesIn(rows), &PostureTest::nameOf);

#pragma once

#include "screens/dialogs/PopupDialogBase.h"

// A title and a close button alone.
class ScreenAlertTextDialog : public PopupDialogBase {};

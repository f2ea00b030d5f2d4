#include "sys/settings/IdleManager.h"

#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"

void IdleManager::keepAwake(bool on)
{
    // Elsewhere the calls see to it themselves, or there is nothing to keep awake.
    if (MobileGui::mte)
        MobileGui::mte->setKeepAwake(on);
}

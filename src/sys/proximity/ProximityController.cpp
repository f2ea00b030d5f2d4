/*
 * Passes both requests on to the app's native extension, and does nothing where there is none.
 */
#include "sys/proximity/ProximityController.h"

#include "MobileGui.h"
#include "bridges/MorvaneExtension.h"

void ProximityController::start()
{
    if (MobileGui::mte)
        MobileGui::mte->startProximityObserving();
}

void ProximityController::stop()
{
    if (MobileGui::mte)
        MobileGui::mte->stopProximityObserving();
}

/*
 * Selects the main payment API before it starts the sending of money, with a log entry before and
 * after.
 */
#include "data/screenAction/customActions/SendMoneyAction.h"

#include "sys/Gifts.h"
#include "sys/echo/echo.h"
#include "sys/payments/PayAPIManager.h"

void SendMoneyAction::execute()
{
    echo("SendMoneyAction", "execute", "start");
    PayAPIManager::selectMainAPI();
    Gifts::startSendMoney();
    echo("SendMoneyAction", "execute", "end");
}

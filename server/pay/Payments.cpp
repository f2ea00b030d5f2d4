#include "pay/Payments.h"

#include "Bank.h"

namespace {
const PayHouse swissHouse {
    .name = "swiss", .paymentLimit = 100, .dayLimit = 500, .wallets = {"EUR", "CHF"}, .iban = true, .oneClick = false};
const PayHouse europeHouse {
    .name = "europe", .paymentLimit = 30, .dayLimit = 150, .wallets = {"EUR", "USD", "GBP"}, .oneClick = true};
}

Payments::Payments(Bank& bank)
    : swiss(bank, swissHouse, bank.options.swissKeys)
    , europe(bank, europeHouse, bank.options.europeKeys)
{
}

std::optional<HttpReply> Payments::answer(const HttpRequest& request)
{
    for (PayServer* server : {&swiss, &europe})
        if (const QString path = '/' + server->books.house.name + '/'; request.path.startsWith(path))
            return server->answer(request, request.path.mid(path.size()));
    return {};
}

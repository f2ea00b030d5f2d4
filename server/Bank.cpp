/*
 * Loads the journal, founds a world that has no users, then opens the journal.
 */
#include "Bank.h"

#include "world/Seed.h"

Bank::Bank(const Options& options)
    : options(options)
{
    journal.load();
    if (world.users.empty())
        Seed(world).found();
    paidBans.found();
    journal.open();
}

/*
 * Keeps a Main on the simulator's stage while the simulator runs.
 */
#include "Main.h"
#include "platform/Stage.h"
#include "platform/simulator/Simulator.h"

int main(int argc, char** argv)
{
    Simulator simulator(argc, argv);
    const auto root = make<Main>(&simulator.stage());
    return simulator.run();
}

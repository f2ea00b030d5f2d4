#pragma once

// Now by the server's clock, in Unix seconds; by the device's until the server has answered once.
double serverTime();

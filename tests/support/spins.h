#pragma once

class Node;

// A spinner turns somewhere in it.
bool spins(const Node& node);

#pragma once

// Finds who allocates in frames that shouldn't.
namespace Allocators {

// Those of this thread.
size_t Count();

// By call stack, the busiest first; empty when nothing is allocated. Without debug information it tells only names.
std::string In(const std::function<void()>& work);

}

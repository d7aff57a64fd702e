#pragma once

// Finds who allocates in frames that shouldn't.
namespace Allocators {

// Those of this thread.
size_t Count();

// What all threads hold at present.
int64_t Held();

// By call stack, the busiest first; empty when nothing is allocated. Without debug information it tells only names.
std::string In(const std::function<void()>& work);
// The same for what is still held at its end, a list's new place included.
std::string KeptBy(const std::function<void()>& work);

}

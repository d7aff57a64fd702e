#pragma once

#include "engine/object/Task.h"

// Texts and whole numbers by key that outlast the program, each in a file of its own in the save folder.
// A key holds one or the other: asked for the other kind, it gives the fallback.
namespace Engine::Preferences {

bool Has(std::string_view key);
std::string GetText(std::string_view key, std::string_view fallback = "");
int GetInt(std::string_view key, int fallback = 0);
void SetText(std::string_view key, std::string_view text);
void SetInt(std::string_view key, int number);
void Delete(std::string_view key);
// All but the installation's id: with a new one, servers would know nothing of this device's profiles. What was set
// aside stays too.
void DeleteAll();
inline constexpr std::string_view InstallationIdKey = "installation_id";

// For a stored value that makes no sense to its reader: it is kept like a file that could not be read.
void MarkUnread(std::string_view key);
// The last that was kept of it in that way, for whoever can repair it; empty without any.
std::string GetUnread(std::string_view key);

// Writes what has changed, in the order of the changes; false when any of it failed. That stays whole as it was stored,
// and is tried again next time; the others are written all the same, but no deletion overtakes a failed one.
// What could not be read is neither written over nor deleted, but renamed to NAME.unread, NAME.unread2 and so on.
// Pausing and quitting save too.
bool Save();
// The same while frames go on, with all that has changed by now. A Save meanwhile waits for it.
Task<> SaveInBackground();
// No change of it waits to be written.
bool IsSaved(std::string_view key);
// Forgets what is not saved, as a new start of the program would.
void Reload();

}

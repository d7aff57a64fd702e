/*
 * Runs a Python server as a child process and talks to it over a socket pair that serves as the
 * child's input and output. Each message is one line of JSON, and each order waits for its answer,
 * so the two take strict turns. The first line is a greeting with the address and secrets, which
 * the destructor withdraws before it ends the process.
 */
#include "online/network/StandInServer.h"

#include "online/network/ServerAddresses.h"
#include "state/profile/Secrets.h"

#include <csignal>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

StandInServer::StandInServer(const Disk::Path& folder) {
    int ends[2];
    // Both ends close in the child at exec, except for the copies made by dup2. If the child kept
    // the game's end, it would never see its input end.
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
        throw std::runtime_error(Format("Can't start the stand-in server: {0}", std::strerror(errno)));
    channel = ends[0];

    Disk::Path program = Disk::GameFolder() / "tools/server", state = absolute(folder);
    const char* arguments[] = {"python3", "-BS", program.c_str(), state.c_str(), nullptr};
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    for (int stream : {STDIN_FILENO, STDOUT_FILENO}) posix_spawn_file_actions_adddup2(&files, ends[1], stream);
    int error = posix_spawnp(&process, arguments[0], &files, nullptr, const_cast<char**>(arguments), environ);
    posix_spawn_file_actions_destroy(&files);
    // With this copy left open, a read would not notice that the child has gone.
    close(ends[1]);

    // A constructor that throws gets no destructor call, so the channel and the process are
    // cleaned up here.
    try {
        if (error) throw std::runtime_error(Format("Can't start python3: {0}", std::strerror(error)));
        JsonValue greeting = ReadAnswer();
        address = greeting["address"].AsText();
        Secrets::LayOver(greeting["secrets"].AsObject());
        ServerAddresses::PointAllAt(address);
    } catch (...) {
        Close();
        throw;
    }
}

StandInServer::~StandInServer() {
    ServerAddresses::PointAllAt("");
    Secrets::LayOver(nullptr);
    Close();
}

// The end of its input is the server's sign to leave.
void StandInServer::Close() {
    // Closing comes first, since the wait lasts until the server has left. The exchanged values
    // let the destructor call this again after Kill without waiting for a process twice.
    close(std::exchange(channel, -1));
    if (process) waitpid(std::exchange(process, 0), nullptr, 0);
}

void StandInServer::Kill() {
    if (process) kill(process, SIGKILL);
    Close();
}

JsonValue StandInServer::Tell(const JsonObject& order) {
    std::string line = order.ToJson() + '\n';
    for (std::string_view rest = line; !rest.empty();) {
        // A send may take only part of the line, hence the loop. MSG_NOSIGNAL turns a vanished
        // server into an error instead of a SIGPIPE that would end the game.
        if (ssize_t count = send(channel, rest.data(), rest.size(), MSG_NOSIGNAL); count >= 0)
            rest.remove_prefix(size_t(count));
        else if (errno != EINTR) break;  // reading tells of it
    }
    return ReadAnswer();
}

JsonValue StandInServer::ReadAnswer() {
    std::string line;
    // A long answer arrives in several blocks, so reading goes on until the newline.
    for (char block[1 << 14]; !line.ends_with('\n');) {
        if (ssize_t count = read(channel, block, sizeof block); count > 0) line.append(block, size_t(count));
        else if (count == 0 || errno != EINTR) throw std::runtime_error("The stand-in server is not running");
    }
    JsonObject answer = JsonObject::FromJson(line);
    if (!answer.Has("answer"))
        throw std::runtime_error("The stand-in server refuses: " + answer.Get("error", "its answer is unreadable"));
    return answer["answer"];
}

#pragma once

#include "engine/object/Callback.h"
#include "quests/orders/QuestInfo.h"
#include "state/items/ProcessMethod.h"

class Player;
namespace Engine {
class SceneObject;
}

namespace QuestHelper {

// The stacks themselves, the last one first, without those that are none.
ItemList ToItems(const std::vector<QuestTask>& tasks);
ItemList ToItems(const std::vector<QuestReward>& rewards);

// Takes the order's tasks, offering to buy what is missing, and gives its rewards; the answer may come frames later.
// A player who holds everything is refused when the rewards don't fit under the method: the caller tells him why, and
// on success completes the order in the book. Without a player it is the local one.
void TryExchangeItems(const QuestInfo& order, Callback<> onSuccess, Player* player, SceneObject* target,
                      ProcessMethod method, Callback<> onReject = {});

}

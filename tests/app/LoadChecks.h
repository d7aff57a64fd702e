#pragma once

#include "app/Holdings.h"

// A load must give the player back what he had: at the way home from a friend's, and when the game begins anew.
namespace LoadChecks {

// From now on each way home is looked at.
void Begin();
// He may have been given something that the farm he left doesn't tell of.
void ForgetFarmLeft();

// The game ends, and the next one begins:
//
//   LoadChecks::Restart restart(isKilled, secondsClosed);
//   … it ends …
//   restart.ReadSaved();
//   … and the farm is loaded …
//   restart.Expect();
class Restart {
public:
    Restart(bool isKilled, double secondsClosed);
    void ReadSaved();
    void Expect() const;

private:
    bool isSaved, beginsAtOnce, workGoesOn, savedGoesOn = false;
    Holdings::Lines goods = Holdings::Goods(), buildings = Holdings::Buildings(), work = Holdings::Work();
    ProfileDictionary saved;
};

}

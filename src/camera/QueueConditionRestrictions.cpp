/*
 * Ties a queue's condition to the UI flag: it holds while that flag is off, and while subscribed
 * it is notified at each recomputation of the restrictions.
 */
#include "camera/QueueConditionRestrictions.h"

#include "camera/InputRestrictions.h"

bool QueueConditionRestrictions::IsValid() const {
    return !InputRestrictions::IsRestricted(InputRestrictions::Restrictions::UI);
}

void QueueConditionRestrictions::Subscribe() {
    InputRestrictions::OnUpdateRestrictions.Add<&QueueConditionRestrictions::CallConditionModified>(this);
}

void QueueConditionRestrictions::Unsubscribe() {
    InputRestrictions::OnUpdateRestrictions.Remove<&QueueConditionRestrictions::CallConditionModified>(this);
}

#pragma once

class EntityBase;
class EntityBuilder;

// After a job was finished at once: which entity to offer next, so that the player needn't search the map.
// Each gives none when no entity fits. Asked for one without a job, they give the first such.
namespace ComponentJobQueueDataHelper {

// For a construction site another site; else another of its category that makes products with a tag of this one's.
// Among animals, only those of the same yard count.
EntityBase* GetNextByCategory(const EntityBase& entity, bool mustHaveJob, int productId);

EntityBase* GetNext(const std::vector<EntityBuilder*>& sites, bool mustHaveJob);
// The first that is making that product, else the next product by id, going round.
EntityBase* GetNext(const std::vector<EntityBase*>& entities, bool mustHaveJob, int productId);

}

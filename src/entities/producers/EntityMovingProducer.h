#pragma once

#include "entities/producers/EntityProducer.h"

// A producer that roams the map. Its recipe's components buy not one product but a number of charges, each of which is
// a run of the first recipe; the next one starts when the last product was collected.
class EntityMovingProducer : public EntityProducer {
    OBJECT(EntityMovingProducer, EntityProducer)
public:
    // The charges have changed.
    Event<> OnUpdate;

    int Charges() const { return charges; }
    void SetCharges(int value);
    int ChargesMax() const { return chargesMax; }
    void SetChargesMax(int value) { chargesMax = value; }
    bool IsHungry() const { return charges == 0 && IsIdle(); }
    // What it is fed with; null for a kind without a recipe.
    Item Request() const;

    using EntityProducer::StartJob;
    // False while it runs. Without a charge the recipe is paid first, and its first run ends after a few seconds.
    bool StartJob(const ItemCraftData* recipe) override;
    // For what is dropped on it: false unless it eats that.
    bool StartJob(const ItemData* food) override;

    JsonObject Serialize() override;
    void Deserialize(const JsonObject& json) override;
    void OnBuild() override;

protected:
    void PlayerOnLoaded() override;

private:
    const ItemCraftData* FirstRecipe() const;
    bool StartRun(const ItemCraftData& recipe);
    void StartPaidRun(const ItemCraftData& recipe);
    void StartNextRun();
    bool CollectOnTap(bool isCurrentPlayer);
    void UpdateFocus();

    int chargesMax = 20;
    int charges = 0;
};

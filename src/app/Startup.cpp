/*
 * Connects the engine and the game's parts in two passes, around the moment when main brings up
 * the first scene. The first pass hangs the work of each frame on the frame loop and installs what
 * must be ready before a scene is there; the second adds subscriptions and bubble rules. Main runs
 * both while it builds its session, before it runs any frames, and does so alike for a window and
 * for a picture. The order of the calls is part of the code: move one only after looking at what
 * it and its neighbours use.
 */
#include "app/Startup.h"

#include "camera/QueueConditionRestrictions.h"
#include "camera/sound/Sound.h"
#include "core/CoreServices.h"
#include "core/platform/CurrentBundle.h"
#include "economy/boosters/VIP.h"
#include "economy/experience/PlayerExperience.h"
#include "economy/production/ComponentJobQueue.h"
#include "economy/upgrades/UpgradeEvents.h"
#include "engine/draw/Drawing.h"
#include "engine/scene/FrameLoop.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Layout.h"
#include "entities/characters/EntityCitizen.h"
#include "entities/producers/EntityAnimal.h"
#include "entities/repair/Repairs.h"
#include "game_economy/customers/EntityCustomer.h"
#include "online/legacy/ProfileUploader.h"
#include "online/profiles/SaveWrapper.h"
#include "online/remote/Remote.h"
#include "presentation/effects/EffectsImplementation.h"
#include "quests/orders/TaskData.h"
#include "quests/orders/Tasks.h"
#include "services/ads/AdEvents.h"
#include "services/bank/BillingEvents.h"
#include "services/statistics/GDC.h"
#include "services/statistics/Statistics.h"
#include "services/store/IAPEngineWrapper.h"
#include "side_features/daily/EntityDailyDefault.h"
#include "side_features/interiors/AdEvents.h"
#include "state/conditions/ExQueueConditions.h"
#include "state/player/PlayerEvents.h"
#include "tourists/clickers/ClickerSavedata.h"
#include "tourists/clickers/ItemObject.h"
#include "ui/pointers/FloatingGUI.h"
#include "ui/windows/QueueConditionWindows.h"
#include "ui_widgets/bubbles/rules/AreaBubbleCreator.h"
#include "ui_widgets/bubbles/rules/CustomerBubbleCreator.h"
#include "ui_widgets/bubbles/rules/FactoryBubbleCreator.h"
#include "ui_widgets/dialogs/StorageUpgradeOffer.h"
#include "windows/shop/ShopItem.h"
#include "world/areas/Area.h"
#include "world/areas/AreaSavedata.h"
#include "world/areas/AreaSelectionGUI.h"
#include "world/checkers/SafetyZones.h"
#include "world/map/QueueConditionMap.h"

void Startup::BeforeFirstScene() {
    // The engine
    Drawing::Install();
    // A run for a picture drives FrameLoop directly, without Application::Run, so what each frame
    // needs must hang on these events.
    FrameLoop::OnInput.AddOnce<&EventSystem::Update>();
    // These three are added in the order in which they should run: frames get their places,
    // floating ones follow their targets, and the canvases come last, after both have moved.
    FrameLoop::OnLayout.AddOnce<&Layout::Update>();
    FrameLoop::OnLayout.AddOnce<&FloatingGUI::FollowAll>();  // the game's own, between the two
    FrameLoop::OnLayout.AddOnce<&Canvas::UpdateAll>();

    // The game, from the ground up
    CurrentBundle::ModifyPlatform.AddOnce<&IAPEngineWrapper::ModifyPlatform>();  // before anybody asks for it
    // Stands after the platform hook above, which has to be there before the platform is asked
    // for, and before the game's own parts.
    CoreServices::Start();
    ComponentJobQueue::Install();
    VIP::Install();
    PlayerExperience::Install();
    EntityAnimal::Install();
    EffectsImplementation::Init();
    Sound::Install();
    SafetyZones::Init();
    Area::Install();
    AreaSavedata::Install();
    AreaSelectionGUI::Init();
    // These three conditions are registered under state/, but what answers them belongs to the
    // map, the camera code and the windows. Joining them here spares the state code from including
    // those.
    ExQueueConditions::Register(QueueConditions::NoDragging, std::make_shared<QueueConditionMap>());
    ExQueueConditions::Register(QueueConditions::UIClickable, std::make_shared<QueueConditionRestrictions>());
    ExQueueConditions::Register(QueueConditions::Windows, std::make_shared<QueueConditionWindows>());
    StorageUpgradeOffer::Install();
    TaskData::Install();
    Tasks::Install();
    EntityCitizen::Install();
    EntityCustomer::Install();
    Repairs::Install();
    ShopItem::Install();
    Remote::UpdateIDsOnLoad();
    ClickerSavedata::Install();
    EntityDailyDefault::Install();
}

// Also runs after a template is shown alone, when no scene has been loaded, so nothing here may
// count on the loading screen.
void Startup::AfterFirstScene() {
    // The game, from the ground up
    Statistics::SubscribeHandle();
    BillingEvents::SubscribeEvents();
    // Two classes are called AdEvents, one in ads and one in interiors; both are subscribed, and
    // the namespace tells them apart.
    ads::AdEvents::SubscribeEvents();
    PlayerEvents::Init();
    FactoryBubbleCreator::Init();
    CustomerBubbleCreator::Init();
    AreaBubbleCreator::Init();
    UpgradeEvents::Init();
    ItemObject::InitSave();
    interiors::AdEvents::SubscribeEvents();
    ProfileUploader::Init();
    SaveWrapper::Subscribe();
    GDC::CreateCheckObject();
}

/*
 * Defines the bubble types, each as a name with a number; Bubbles finds templates by them, and
 * BubbleKey makes group keys of them.
 */
#include "camera/bubbles/BubbleType.h"

const BubbleType BubbleType::Icon = Define("Icon", 0);
const BubbleType BubbleType::Button = Define("Button", 1);
const BubbleType BubbleType::Zzz = Define("Zzz", 2);
const BubbleType BubbleType::Smile = Define("Smile", 3);
const BubbleType BubbleType::Drop = Define("Drop", 4);
const BubbleType BubbleType::Clock = Define("Clock", 5);
const BubbleType BubbleType::Animal = Define("Animal", 6);
const BubbleType BubbleType::QuestNote = Define("QuestNote", 7);

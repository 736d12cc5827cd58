#pragma once

#include <cstdint>
#include <string>

namespace quav {

class EntityStatic;
class Layout;
class QuestGoal;
class QuestStatic;
class Template;
struct QuestLog;

// What the player reads about quests. A log says how far they have come; without one everything is done.

std::string titleOf(const QuestStatic& quest);
// The first thing that a goal asks for, if it is something to look at.
const EntityStatic* subjectOf(const QuestGoal& goal);

struct GoalProgress {
  std::int64_t reached = 0, wanted = 1;
};
// A goal that only wraps another one has come as far as that.
GoalProgress progressOf(const QuestGoal& goal, const QuestLog* log);

// Lists what the quest asks for, a line for each part; where there is little room, parts that must happen
// together share one, and what has to be built for the others is left out. Where lines have a box, it is
// ticked when the part is done.
enum class JoinedParts { shareALine, standAlone };
void showObjectives(Layout& list, const Template& line, const QuestStatic& quest, const QuestLog* log,
                    JoinedParts joined = JoinedParts::shareALine);

}  // namespace quav

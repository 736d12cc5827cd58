#pragma once

#include <string>

namespace quav {

// The people who help players. All of it works on the load screen too.

std::string supportId();        // the account as they know it, to be told by the player
void showQuestions();           // that many have asked, with their answers
void showQuestion(int number);  // that one alone, counted from 1; all when there is none
void writeToSupport();          // opens a letter to them

}  // namespace quav

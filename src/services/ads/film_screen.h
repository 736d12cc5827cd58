#pragma once

#include "ui/core/menu_script.h"

namespace quav {

class ProgressBar;
struct AdReport;

// In place of a film: something to look at until its time is over. Nothing closes it before.
class FilmScreen final : public MenuScript {
 public:
  static void describe(TypeBuilder<FilmScreen>& type);
  static void show(const AdReport& film);

  void OnFrame() override;

 private:
  double begin_ = 0, seconds_ = 1;
  Ref<ProgressBar> progress_;
};

}  // namespace quav

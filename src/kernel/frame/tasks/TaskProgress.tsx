/*
 * Draws the title and progress bar inside a running task's notification. It reads the task from
 * the store by id, so each polled answer updates a notification that is already showing.
 */
import { useTranslation } from "react-i18next";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { useAppSelector } from "../../store/store";
import { taskTitleKey } from "./task";
import { selectTaskTracker } from "./task-tracker-state";

/** A running task in its notification. */
export function TaskProgress({ taskId }: { taskId: string }) {
  const { t } = useTranslation("events");
  // Undefined until the first answer is stored; the default title and a bar at 0 stand in.
  const task = useAppSelector((state) => selectTaskTracker(state).tasksById[taskId]);
  return (
    <div className="tw:grid tw:min-w-36 tw:gap-1.5">
      {t(taskTitleKey(task))}
      <ProgressBar size="thin" animated value={task?.progress ?? 0} ariaLabel={t("taskTracker.contentLabel")} />
    </div>
  );
}

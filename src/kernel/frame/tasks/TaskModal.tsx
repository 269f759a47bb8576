/*
 * Shows one background task in a dialog: a progress bar while it runs, a callout with the outcome
 * once it has ended. It keeps no state of its own: the task comes in as a prop, and closing or
 * retrying goes out through the callbacks. The outcome also picks the buttons, with a retry after
 * a failure and links to the event after a success.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { hasEnded, hasFailed, taskTitleKey, type Task, type TaskAction } from "./task";

interface TaskModalProps {
  isOpen: boolean;
  /** Missing until the server has first answered. */
  task: Task | undefined;
  onClose: () => void;
  onAction: (action: TaskAction) => void;
  /**
   * True while an action's request is pending; it disables the retry button, so a second click
   * can't send the action twice.
   */
  actionInFlight: boolean;
}

export function TaskModal({ isOpen, task, onClose, onAction, actionInFlight }: TaskModalProps) {
  const { t } = useTranslation(["events", "common"]);
  // A missing task counts as still running, so the loading text and a bar at 0 show until the
  // first answer.
  const isOver = hasEnded(task);
  const isFailure = hasFailed(task);
  // A failed task that lists no action of type "retry" leaves only the close button.
  const retry = isFailure && task?.actions?.find(({ type }) => type === "retry");
  // Falsy unless the task ended without failing and names its event; both links depend on it.
  const eventPath = isOver && !isFailure && task?.eventId && `/event/${task.eventId}/details`;

  // Closing doesn't stop a running task, hence the other label for it. The link that opens a new
  // tab leaves the dialog open, while the one in this tab closes it.
  const actions = (
    <>
      <Button variant="tertiary" onClick={onClose}>
        {t(isOver ? "taskTracker.button.close" : "taskTracker.button.moveToBackground")}
      </Button>
      {retry && (
        <Button data-confirms disabled={actionInFlight} onClick={() => onAction(retry)}>
          {t(actionInFlight ? "taskTracker.button.working" : "taskTracker.button.retry")}
        </Button>
      )}
      {eventPath && (
        <>
          <Button as={Link} to={eventPath} target="_blank" variant="tertiary">
            {t("taskTracker.button.openInNewTab")}
          </Button>
          <Button as={Link} to={eventPath} onClick={onClose}>
            {t("taskTracker.button.goToEvent")}
          </Button>
        </>
      )}
    </>
  );
  return (
    <BaseModal
      size="sm"
      destroyOnClose
      isOpen={isOpen}
      onClose={onClose}
      title={t(taskTitleKey(task))}
      contentLabel={t("taskTracker.contentLabel")}
      actions={actions}
    >
      <div className="tw:grid tw:gap-3">
        {isOver ? (
          <Callout role={isFailure ? "alert" : "status"} iconName={isFailure ? "error-circle" : "tick-circle"}>
            <b className="tw:block tw:font-semibold">{t(isFailure ? "common:failed" : "common:completed")}</b>
            {task?.message}
          </Callout>
        ) : (
          <>
            <output>{task ? task.message || t("common:processing") : t("taskTracker.loading")}</output>
            <ProgressBar animated value={task?.progress ?? 0} ariaLabel={t("taskTracker.contentLabel")} />
            <p className="tw:text-sm tw:text-ink-soft">{t("taskTracker.backgroundHint")}</p>
          </>
        )}
        {task && (
          <p className="tw:text-xs tw:text-ink-faint">
            {t("taskTracker.taskId")} {task.id}
          </p>
        )}
      </div>
    </BaseModal>
  );
}

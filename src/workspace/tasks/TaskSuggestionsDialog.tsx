/*
 * Lists suggested tasks in a dialog, where each can be accepted or skipped by itself. Suggestions
 * and actions come in as props and the dialog keeps no state, so an entry goes away when the
 * caller passes a shorter list. Once the list is empty, title, closing button and body all change
 * to the wording for having caught up. `busyId` names the task being worked on, and only the
 * buttons of that entry react to it.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import type { IconName } from "@/kit/icons/Icon";
import { NamedItem } from "@/kit/layout/NamedItem";
import { EmptyState } from "@/kit/status/EmptyState";
import { taskSuggestionsWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { useTaskSuggestions } from "../task-suggestions";
import type { EmTask } from "../tasks";
import { PriorityBadge } from "./PriorityBadge";

/**
 * Icon and colour for each kind of source. `Partial` makes the lookup possibly undefined for the
 * type checker, so a kind without an entry has to be dealt with, as `SourceBadge` does. A new kind
 * needs an entry here and a translation under the same name.
 */
const SOURCES: Partial<Record<string, [IconName, BadgeVariant]>> = {
  email: ["messaging", "orin"],
  meeting: ["phone-call", "pending"],
  document: ["details", "success"],
};

/**
 * Picked from the hook's return type, so `TasksSection` can spread what it got from the hook and
 * the types here follow any change to it.
 */
interface TaskSuggestionsDialogProps extends Pick<
  ReturnType<typeof useTaskSuggestions>,
  "acceptTaskSuggestion" | "dismissTaskSuggestion" | "busyId"
> {
  isOpen: boolean;
  suggestions: EmTask[];
  /**
   * Without a subject, the line under the title uses the `forEvent` wording in place of `for`.
   */
  subjectOf: (task: EmTask) => string | undefined;
  onClose: () => void;
}

/** What Orin would put on the list, for somebody to decide. */
export function TaskSuggestionsDialog(props: TaskSuggestionsDialogProps) {
  const { isOpen, suggestions, subjectOf, onClose } = props;
  const { acceptTaskSuggestion, dismissTaskSuggestion, busyId } = props;
  const { t } = useTranslation("eventManagement");
  const format = useFormat();
  // Shortens keys, so `say("skip")` reads `tasks.suggestions.skip`. Plain `t` is still needed for
  // module names, which stand outside that branch.
  const say = (key: string, values?: object) => t(`tasks.suggestions.${key}`, { ...values });
  const isWaiting = suggestions.length > 0;
  // The walkthrough's `list` and `source` anchors are rendered only when there is a suggestion, so
  // it waits until the dialog is open and has at least one; before that it would have nothing to
  // point at.
  useWalkthrough(taskSuggestionsWalkthrough, { enabled: isOpen && isWaiting });

  // While one entry is busy, its skip button is disabled and its accept button shows that it is
  // loading, which keeps the two decisions from being started side by side; the other entries stay
  // usable. The source line names where the task came from if a label is known, and otherwise
  // gives just the time.
  return (
    <BaseModal
      destroyOnClose
      isOpen={isOpen}
      size="lg"
      title={isWaiting ? say("waiting", { count: suggestions.length }) : say("caughtUp")}
      onClose={onClose}
      actions={
        <Button variant={isWaiting ? "tertiary" : "primary"} onClick={onClose}>
          {say(isWaiting ? "close" : "doneButton")}
        </Button>
      }
    >
      {isWaiting ? (
        <>
          <p className="tw:mb-4 tw:text-ink-soft">{say("intro")}</p>
          <ul data-walkthrough={taskSuggestionsWalkthrough.anchors.list} className="tw:flex tw:flex-col tw:gap-3">
            {suggestions.map((task) => (
              <NamedItem
                key={task.id}
                as="li"
                aria-label={task.title}
                className="tw:rounded-card tw:border tw:border-line tw:p-4"
              >
                <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
                  <h3 className="tw:text-base tw:font-semibold tw:wrap-anywhere">{task.title}</h3>
                  <PriorityBadge isSpeltOut task={task} />
                </div>
                <p className="tw:mt-1 tw:text-sm tw:text-ink-soft">
                  {say(subjectOf(task) ? "for" : "forEvent", {
                    module: t(`modules.${task.module}`),
                    subject: subjectOf(task),
                  })}
                </p>
                <p
                  data-walkthrough={taskSuggestionsWalkthrough.anchors.source}
                  className="tw:mt-2 tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft"
                >
                  <SourceBadge kind={task.sourceKind} />
                  {task.sourceEntityLabel
                    ? say("from", { source: task.sourceEntityLabel, time: format.relative(task.createdAt) })
                    : say("at", { time: format.relative(task.createdAt) })}
                </p>
                {task.description && (
                  <p className="tw:mt-2 tw:text-sm tw:wrap-anywhere tw:whitespace-pre-line">{task.description}</p>
                )}
                <div className="tw:mt-3 tw:flex tw:justify-end tw:gap-2">
                  <Button
                    size="sm"
                    variant="tertiary"
                    data-confirms
                    disabled={busyId === task.id}
                    onClick={() => dismissTaskSuggestion.start(task)}
                  >
                    {say("skip")}
                  </Button>
                  <Button
                    size="sm"
                    data-confirms
                    isLoading={busyId === task.id}
                    onClick={() => void acceptTaskSuggestion(task)}
                  >
                    {say("accept")}
                  </Button>
                </div>
              </NamedItem>
            ))}
          </ul>
        </>
      ) : (
        <EmptyState iconName="tick-circle" title={say("caughtUp")} description={say("nothing")} />
      )}
    </BaseModal>
  );
}

/**
 * Shows where a suggestion came from. `meeting` gets the phone icon and its own word, while a kind
 * that `SOURCES` doesn't list, say `chat`, gets the sparkle and the word for `manual`.
 */
function SourceBadge({ kind }: { kind: string }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "tasks.suggestions.sources" });
  // The same lookup decides the icon here and the word below, so an unlisted kind is not used as a
  // translation key that might not exist.
  const [iconName, variant] = SOURCES[kind] ?? ["sparkle", "silver"];
  return <Badge size="small" iconName={iconName} variant={variant} text={t(SOURCES[kind] ? kind : "manual")} />;
}

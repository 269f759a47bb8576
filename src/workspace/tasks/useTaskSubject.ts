import { useCallback } from "react";
import { subjectText } from "../task-words";
import type { EmTask } from "../tasks";
import { useSubjectNames } from "../useSubjectNames";

/** What the tasks are about; nothing for the event as a whole, and for a record that is gone. */
export function useTaskSubject(tasks: readonly EmTask[]) {
  const { lookups, nameOf } = useSubjectNames(tasks.map(({ subject }) => subject.type));
  return useCallback(
    ({ subject }: Pick<EmTask, "subject">) =>
      subject.type === "production" || subject.type === "global" ? subjectText(subject) : nameOf(subject),
    // oxlint-disable-next-line react/exhaustive-deps -- `nameOf` reads the lookups only
    [lookups],
  );
}

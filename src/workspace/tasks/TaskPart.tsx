/*
 * Gives the lists that hang on a task a common frame and common writes. `TaskPart` takes a query
 * result, lets `LoadState` choose between skeleton, empty text and list, and calls `children` for
 * each entry. `useTaskEntries` supplies the matching add and remove, both of which refresh the
 * path they write to.
 */
import type { UseQueryResult } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import type { ConfirmRequest } from "@/kit/dialogs/useConfirm";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { LoadState } from "@/kit/status/LoadState";
import { Skeleton } from "@/kit/status/Skeleton";
import { describeEventManagementFailure } from "../describe-failure";

interface TaskPartProps<Entry> {
  title: string;
  action?: ReactNode;
  /**
   * The whole query result and not just its data, because `LoadState` has to tell loading from
   * empty.
   */
  of: UseQueryResult<Entry[]>;
  none: string;
  children: (entry: Entry) => ReactNode;
}

/** A list that belongs to a task, such as its comments. */
export function TaskPart<Entry extends { id: string }>({ title, action, of, none, children }: TaskPartProps<Entry>) {
  return (
    <section aria-label={title} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2">
      <SectionHeader level={3} title={title} actions={action} />
      <LoadState of={of} loading={<Skeleton className="tw:h-11" />} empty={<Quiet>{none}</Quiet>}>
        {(entries) => (
          <ul className="tw:divide-y tw:divide-line tw:rounded-card tw:border tw:border-line tw:*:flex tw:*:items-start tw:*:gap-3 tw:*:px-3.5 tw:*:py-2.5">
            {entries.map((entry) => (
              <li key={entry.id}>{children(entry)}</li>
            ))}
          </ul>
        )}
      </LoadState>
    </section>
  );
}

export const Quiet = ({ children }: { children: ReactNode }) => (
  <p className="tw:text-sm tw:text-ink-soft">{children}</p>
);

/** The writes to one of a task's lists. */
export function useTaskEntries(taskId: string, part: string) {
  // Posted to for adding, put before the entry's id for deleting, and named as what to refresh.
  // For the comments of task 12 in event 5 it is `event/5/tasks/12/comments`.
  const path = `event/${useOpenEvent().id}/tasks/${taskId}/${part}`;
  const failure = (refusal: unknown) => describeEventManagementFailure(refusal);
  const add = useWrite({
    write: (values: object, attempt) => apiClient.post(path, values, attempt),
    refreshes: { path },
    failure,
  });
  const remove = useWrite({
    // `question` travels with the id although the request ignores it: `confirm` reads it, so each
    // list can ask in its own words.
    write: ({ id }: { id: string; question: ConfirmRequest }) => apiClient.delete(`${path}/${id}`),
    refreshes: { path },
    // The spread comes last, so a question with a `tone` of its own would replace `danger`.
    confirm: ({ question }) => ({ tone: "danger", ...question }),
    failure,
  });
  return { add, remove };
}

/*
 * Defines how work items and their totals are read from the server, and where an item is dealt
 * with. `WorkItem` is the shape that list and changes share, and the queries build on
 * `workItemsPath`, so the summary's key begins with that of the list's path. `workItemDestination`
 * combines the role rules with the addresses of the kinds. The summary takes the server's totals,
 * or counts the first open items where the server has no such address.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { toFiniteNumber } from "@/kernel/api/loose-values";
import {
  dictionary,
  field,
  flag,
  id,
  list,
  number,
  oneOf,
  optional,
  readAnswer,
  record,
  text,
  UnreadableAnswer,
  type Infer,
} from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { Assignee } from "./work-assignees";
import { canActOnWorkItem, WORK_ITEM_KINDS, workItemBlockedReason, type WorkItemKind } from "./work-access";

/**
 * The order in which the priority filter offers them.
 */
export const WORK_ITEM_PRIORITIES = ["urgent", "high", "normal", "low"] as const;
export type WorkItemPriority = (typeof WORK_ITEM_PRIORITIES)[number];

/** Something on the brand's social accounts that a person should deal with. */
export const WorkItem = record({
  id,
  /** One of `WORK_ITEM_KINDS`, or one that is newer than this page. */
  kind: text,
  status: text,
  priority: oneOf("normal", "urgent", "high", "low"),
  title: text,
  accountId: number,
  /** The comment, the mention, the post that waits for approval, or the campaign. */
  subjectId: number,
  subjectType: text,
  supportThreadId: number,
  eventId: optional(number),
  prioritySignals: record({ sentiment: text, highValue: flag, eventWithinHours: optional(number) }),
  /** What the fan has spent with the brand. */
  valueAmount: number,
  currency: text,
  assigneeCustomerId: optional(number),
  assignee: Assignee,
  assignedAt: text,
  doneByCustomerId: optional(number),
  doneBy: Assignee,
  doneAt: text,
  snoozedUntil: text,
  dueAt: text,
  createdAt: text,
  availableActions: list(text),
  lockVersion: number,
});
export type WorkItem = Infer<typeof WorkItem>;

export const workItemsPath = (brandId: string) => `brand/${brandId}/social/work-items`;

/** In the filter by assignee: nobody has been given it. */
export const UNASSIGNED = "__unassigned__";

export const workItemsQuery = (brandId: string) =>
  pagedQuery({
    path: workItemsPath(brandId),
    of: WorkItem,
    paging: "cursor",
    // `UNASSIGNED` is a value of this page only, so it is turned into a parameter of its own and
    // isn't sent as a person's id.
    toParams: ({ assignee, ...usual }) =>
      assignee === UNASSIGNED ? { ...usual, unassigned: "1" } : { ...usual, assignee_customer_id: assignee },
  });

/**
 * The query names come from renaming in the parameters. An entry gives false when an id that it
 * needs isn't positive, which keeps links such as `comment_id=0` from being built.
 */
const ADDRESSES: Record<WorkItemKind, (item: WorkItem) => [section: string, query: object] | false> = {
  comment: ({ accountId: account_id, subjectId: comment_id }) =>
    account_id > 0 && comment_id > 0 && ["comments", { account_id, comment_id }],
  dm: ({ supportThreadId: thread_id }) => thread_id > 0 && ["inbox", { thread_id }],
  mention: ({ accountId: account_id, subjectType: subject_type, subjectId: subject_id }) =>
    account_id > 0 && subject_id > 0 && !!subject_type && ["activity", { account_id, subject_type, subject_id }],
  approval: ({ subjectId: item_id }) => item_id > 0 && ["publish", { item_id }],
  campaign_alert: ({ subjectId: campaign_id }) => campaign_id > 0 && ["campaigns", { campaign_id }],
};

/**
 * `hasOwn` rather than `in`, since a kind such as "toString" would otherwise be found on the
 * prototype.
 */
export const isKnownKind = (kind: string): kind is WorkItemKind => Object.hasOwn(ADDRESSES, kind);

/** Where this user deals with an item, or why they can't. */
export function workItemDestination(
  item: WorkItem,
  brandId: string,
  role?: string,
  isStaff?: boolean,
): { to: string } | { reason: ReturnType<typeof workItemBlockedReason> } {
  // This test has to come first: a kind without an entry in `ADDRESSES` would fail at the lookup
  // below.
  if (!isKnownKind(item.kind)) return { reason: "unavailable" };
  // The role is judged before the ids, so a curator gets "needsSupport" for a direct message even
  // if its thread is missing.
  if (!canActOnWorkItem(item.kind, role, isStaff)) return { reason: workItemBlockedReason(item.kind, role) };
  const found = ADDRESSES[item.kind](item);
  if (!found) return { reason: "unavailable" };
  const [section, query] = found;
  // The cast is for the type only: `URLSearchParams` turns the numbers into text, as in
  // `/brand/10/social/comments?account_id=2&comment_id=3`.
  return { to: `/brand/${brandId}/social/${section}?${new URLSearchParams(query as Record<string, string>)}` };
}

/**
 * Makes a whole number of at least 0 out of what was sent: 3.9 becomes 3, -2 becomes 0, and a
 * value without a finite number becomes 0.
 */
const count = field((value) => Math.max(0, Math.trunc(toFiniteNumber(value) ?? 0)));
const SentSummary = record({
  isCurrent: flag,
  updatedAt: text,
  openTotal: count,
  snoozedTotal: count,
  overdueOpen: count,
  byPriority: dictionary(count),
  byKind: dictionary(count),
  oldestOpenAt: text,
});

/**
 * The two totals are replaced to allow null, which means not counted and must not be read as 0.
 */
export interface WorkQueueSummary extends Omit<Infer<typeof SentSummary>, "snoozedTotal" | "overdueOpen"> {
  /** Counted by the server; else from the first open items. */
  isExact: boolean;
  hasMoreOpen: boolean;
  snoozedTotal: number | null;
  overdueOpen: number | null;
}

/**
 * The result has exactly the given names: a missing one becomes 0, and one that this page doesn't
 * know is dropped.
 */
const countsOf = (names: readonly string[], countOf: (name: string) => number | undefined) =>
  Object.fromEntries(names.map((name) => [name, countOf(name) ?? 0]));
const totalOf = (counts: Record<string, number>) => Object.values(counts).reduce((total, each) => total + each, 0);

export function readSummary(answer: { data: unknown }): WorkQueueSummary {
  const sent = readAnswer(SentSummary, answer);
  const byPriority = countsOf(WORK_ITEM_PRIORITIES, (name) => sent.byPriority[name]);
  const byKind = countsOf(WORK_ITEM_KINDS, (name) => sent.byKind[name]);
  // Parts can't exceed the whole. Less is allowed, because priorities or kinds unknown here were
  // dropped above: 2 by priority out of 3 open passes, 4 overdue out of 3 throws.
  if (Math.max(sent.overdueOpen, totalOf(byPriority), totalOf(byKind)) > sent.openTotal)
    throw new UnreadableAnswer("Invalid work queue summary response");
  return { ...sent, byPriority, byKind, isExact: true, hasMoreOpen: false };
}

const COUNTED = 50;

/**
 * Stands in for the server's totals with one page of at most the requested 50 items. `hasMoreOpen`
 * then marks `openTotal` as a lower bound, and `isCurrent` is true so that `WorkSummary` neither
 * polls nor shows its updating note.
 */
async function countOpenItems(brandId: string, signal: AbortSignal): Promise<WorkQueueSummary> {
  const request = { page: 1, pageSize: COUNTED, filters: { status: "open" } };
  const { rows, hasMore } = await workItemsQuery(brandId).fetchPage(request, signal);
  return {
    isExact: false,
    isCurrent: true,
    updatedAt: "",
    hasMoreOpen: hasMore,
    openTotal: rows.length,
    snoozedTotal: null,
    overdueOpen: null,
    byPriority: countsOf(WORK_ITEM_PRIORITIES, (name) => rows.filter(({ priority }) => priority === name).length),
    byKind: countsOf(WORK_ITEM_KINDS, (name) => rows.filter(({ kind }) => kind === name).length),
    oldestOpenAt: "",
  };
}

/** The totals of the open work. A server that keeps none has its first items counted. */
export const workSummaryQuery = (brandId: string) =>
  queryOptions({
    queryKey: [...keyOfPath(workItemsPath(brandId)), "summary"],
    // `readSummary` and the failure handler are given to the same `then`, so totals that
    // `readSummary` refuses aren't caught here and don't lead to counting; they fail the query.
    queryFn: ({ signal }) =>
      apiClient.get(`${workItemsPath(brandId)}/summary`, { signal }).then(readSummary, (failure: unknown) => {
        // Only a 404 means that there are no totals to be had. Other failures are passed on, so
        // that a passing error isn't hidden behind a partial count.
        if (failureStatus(failure) !== 404) throw failure;
        return countOpenItems(brandId, signal);
      }),
  });

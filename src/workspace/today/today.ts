/*
 * Reads an event's Today page from the server: the overview, the full list of proposals, a single
 * proposal and the last visit all hang under the path that pathOf builds. Screens take the query
 * builders, while refreshToday names the paths to read again once something has changed.
 */
import { queryOptions } from "@tanstack/react-query";
import { listOrNone } from "@/kernel/api/fallback-fields";
import { flag, id, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { approvalsSummaryQuery } from "../approvals/approvals";
import { TodayProposal } from "../proposals";

export const pathOf = (eventId: string) => `event/${eventId}/today`;

/** Whatever a decision changes: the page's own queries, and the section tiles with what Orin suggests there. */
export const todayPaths = (eventId: string): string[] => [pathOf(eventId), `event/${eventId}/workspace`];

const TodayOverview = record({
  /** Null for those who don't see how sales go. */
  sales: optional(record({ ticketsSold: number, sold_last_7_days: number, sold_previous_7_days: number })),
  proposals: record({
    open: record({ total: number, high: number, medium: number, low: number }),
    /** The most urgent ones. */
    top: listOrNone(TodayProposal),
  }),
  tasks: record({ overdueCount: number, dueSoonCount: number }),
  activity: listOrNone(record({ id, message: text, createdAt: text })),
  lastScannedAt: optional(text),
  hoursSaved: optional(number),
});
/**
 * Only the type is exported. It may share the record's name because TypeScript keeps types and
 * values apart.
 */
export type TodayOverview = Infer<typeof TodayOverview>;

export const todayQuery = (eventId: string) =>
  queryOptions({
    ...recordQuery({ path: pathOf(eventId), of: TodayOverview }),
    meta: { follows: ["proposal", "task"] },
  });

export async function prefetchToday(eventId: string): Promise<void> {
  // Started but not awaited, so the caller waits for the overview alone. prefetchQuery swallows a
  // failed read, so neither call rejects for it.
  void queryClient.prefetchQuery(approvalsSummaryQuery(eventId));
  await queryClient.prefetchQuery(todayQuery(eventId));
}

/** Everything that is open. */
export const allProposalsQuery = (eventId: string) =>
  pagedQuery({
    path: `${pathOf(eventId)}/proposals`,
    of: TodayProposal,
    paging: "offset",
    meta: { follows: ["proposal"] },
  });

/**
 * Needs a real id, as the id becomes the last part of the path. A caller that has none yet must
 * keep the query disabled, as useOpenedProposal does.
 */
export const proposalQuery = (eventId: string, proposalId: string) =>
  queryOptions({
    ...recordQuery({ path: `${pathOf(eventId)}/proposals/${proposalId}`, of: TodayProposal }),
    meta: { follows: ["proposal"] },
  });

const Visit = record({
  /** When the user was last here; null on their first visit. */
  since: optional(text),
  entries: listOrNone(record({ id, message: text, actorName: optional(text), createdAt: text })),
  hasMore: flag,
});

/**
 * Sets no follows of its own, unlike the other queries here.
 */
export const visitQuery = (eventId: string) => recordQuery({ path: `${pathOf(eventId)}/visit`, of: Visit });

export const refreshToday = (eventId: string): Promise<void> => refresh({ path: todayPaths(eventId) });

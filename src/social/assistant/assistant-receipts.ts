/*
 * Sends decisions about suggestions to the server and keeps cached lists in step with them. The
 * service only makes the requests and reads the answers; the resulting rows reach the cache
 * through `recordDecidedSuggestions`. That function stores them as decisions for a limited time
 * and patches the lists already held, while `mergeAssistantReceipts` applies the same decisions to
 * pages that arrive later. Both rely on `lockVersion` to tell which copy of a suggestion is newer.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readRecord, readList, readText, unwrapData } from "@/kernel/api/loose-values";
import { parse, readAnswer } from "@/kernel/api/record";
import { patchQuery } from "@/kernel/cache/patch";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import type { Attempt } from "@/kernel/form/useWrite";
import {
  assistantPath,
  AssistantSettings,
  AssistantSuggestion,
  suggestionEditsBody,
  suggestionQuery,
  suggestionsPath,
  type RunMode,
  type SuggestionEdits,
} from "./assistant-suggestion";
import { editList, filtersOf } from "../change-at-once";

type Versioned = Pick<AssistantSuggestion, "id" | "lockVersion">;
export type BulkAction = "approve" | "dismiss";

/**
 * Shared by approve, dismiss and undo: posts to the suggestion's own path with the version the
 * caller saw, and reads the answer as the updated suggestion.
 */
const act = async (
  brandId: string,
  { id, lockVersion }: Versioned,
  action: string,
  more: object,
  attempt: Attempt,
): Promise<AssistantSuggestion> => {
  const body = { lock_version: lockVersion, ...more };
  return readAnswer(
    AssistantSuggestion,
    await apiClient.post(`${suggestionsPath(brandId)}/${id}/${action}`, body, attempt),
  );
};

export const AssistantSuggestionsService = {
  approve(brandId: string, suggestion: Versioned, edits: SuggestionEdits, attempt: Attempt) {
    // `edits` is left out of the body when nothing was changed.
    const changed = suggestionEditsBody(edits);
    return act(brandId, suggestion, "approve", Object.keys(changed).length ? { edits: changed } : {}, attempt);
  },
  dismiss: (brandId: string, suggestion: Versioned, reason: string, attempt: Attempt) =>
    act(brandId, suggestion, "dismiss", reason.trim() ? { reason: reason.trim() } : {}, attempt),
  undo: (brandId: string, suggestion: Versioned, attempt: Attempt) => act(brandId, suggestion, "undo", {}, attempt),
  async bulk(brandId: string, action: BulkAction, suggestions: readonly Versioned[], attempt: Attempt) {
    // Every item carries its own version, since the suggestions change independently of each
    // other.
    const items = suggestions.map(({ id, lockVersion }) => ({ id, lock_version: lockVersion }));
    const { data } = await apiClient.post(`${suggestionsPath(brandId)}/bulk`, { action, items }, attempt);
    const answer = unwrapData(data);
    // Takes the list from `results`, or the answer itself if it has no such field.
    return readList(readRecord(answer).results ?? answer).map((each) => {
      // An entry without an item gives null, and only a literal true counts as not attempted;
      // callers have to allow for both.
      const { id, outcome, item, not_attempted } = readRecord(each);
      return {
        id: Number(id),
        /** "done" when it was carried out. */
        outcome: readText(outcome) ?? "",
        item: item ? parse(AssistantSuggestion, item) : null,
        notAttempted: not_attempted === true,
      };
    });
  },
  async updateSettings(brandId: string, modes: Record<string, RunMode>, lockVersion: number, attempt: Attempt) {
    // Turns { a: m } into { a: { mode: m } }; only the jobs passed in are sent.
    const jobs = Object.fromEntries(Object.entries(modes).map(([job, mode]) => [job, { mode }]));
    const body = { jobs, lock_version: lockVersion };
    return readAnswer(AssistantSettings, await apiClient.patch(`${assistantPath(brandId)}/settings`, body, attempt));
  },
  /** Lets one of the assistant's jobs look for work now. */
  runJob: (brandId: string, job: string, attempt: Attempt) =>
    apiClient.post(`${assistantPath(brandId)}/run`, { job }, attempt),
};

/** How long a list that the server made before a decision may still arrive. */
const LIFETIME_MS = 120_000;

interface Decision {
  row: AssistantSuggestion;
  until: number;
}

/** In the cache, so that they go with it when somebody else signs in. */
const decisionsKey = (brandId: string) => ["decided-suggestions", brandId];

/**
 * Expired decisions are skipped on reading; they leave the cache when the next decision is
 * recorded.
 */
const decisionsOf = (brandId: string): Decision[] =>
  (queryClient.getQueryData<Decision[]>(decisionsKey(brandId)) ?? []).filter(({ until }) => until > Date.now());

/** Whether a suggestion belongs in a list with these filters. */
function isAskedFor(row: AssistantSuggestion, filters: Record<string, unknown>): boolean {
  // Compares the raw status and kind, so that a value this program reads as "unknown" still
  // matches the filter it was asked for by.
  const own = { status: row.rawStatus, kind: row.rawKind, event_id: row.eventId, account_id: row.accountId };
  return Object.entries(own).every(([name, value]) => {
    // A missing filter lets everything through, and a list matches any of its parts:
    // "pending,applied" fits a row with either status.
    const asked = readText(filters[name]);
    return !asked || asked.split(",").includes(String(value));
  });
}

/**
 * Replaces each row by its decided copy, or drops it if that copy no longer fits the filters. Rows
 * are never added, so a list that a suggestion now belongs to doesn't gain it here.
 */
const settle = (rows: AssistantSuggestion[], decided: AssistantSuggestion[], filters: Record<string, unknown>) =>
  rows.flatMap((row) => {
    const own = decided.find(({ id }) => id === row.id);
    // At equal versions the decided copy wins; only a row with a higher version stands against it.
    if (!own || own.lockVersion < row.lockVersion) return [row];
    return isAskedFor(own, filters) ? [own] : [];
  });

/** A page as it is after the latest decisions, of which the server may not have known. */
export const mergeAssistantReceipts = <Page extends { rows: AssistantSuggestion[] }>(
  brandId: string,
  page: Page,
  filters: Record<string, unknown> = {},
): Page => ({
  ...page,
  rows: settle(
    page.rows,
    decisionsOf(brandId).map(({ row }) => row),
    filters,
  ),
});

/** Takes what decisions have made of suggestions into all lists, also those that are on their way. */
export function recordDecidedSuggestions(brandId: string, rows: readonly AssistantSuggestion[]): void {
  const held = new Map(decisionsOf(brandId).map((decision) => [decision.row.id, decision]));
  const until = Date.now() + LIFETIME_MS;
  const kept = rows.filter((row) => {
    // An older copy is ignored: with version 4 held, version 3 changes nothing. An equal version
    // is taken and extends the lifetime.
    const isNews = (held.get(row.id)?.row.lockVersion ?? 0) <= row.lockVersion;
    if (isNews) held.set(row.id, { row, until });
    return isNews;
  });
  if (!kept.length) return;
  // Stored as well as patched, because a request still under way would otherwise put the old rows
  // back when it arrives.
  queryClient.setQueryData(decisionsKey(brandId), [...held.values()]);
  const lists = keyOfPath(suggestionsPath(brandId));
  for (const { queryKey } of queryClient.getQueryCache().findAll({ queryKey: lists }))
    patchQuery(queryKey, (data) =>
      editList<AssistantSuggestion>(data, (own) => settle(own, kept, filtersOf(queryKey))),
    );
  // Returning undefined leaves the cache untouched, so only a suggestion that is already held is
  // replaced and no entry is created.
  for (const row of kept) queryClient.setQueryData(suggestionQuery(brandId, row.id).queryKey, (shown) => shown && row);
  // A list that a row has moved to shows it when it is opened.
  void queryClient.invalidateQueries({ queryKey: lists, refetchType: "none" });
}

/*
 * Reads a brand's external sources, their events and their crawled pages, and offers the writes
 * that a row needs. Answers pass through record parsers before components see them. Paths are
 * built on sourcesPath, which also gives the cache keys and tells the writes what to refresh, so
 * these have to stay in step for a change to show up in the lists. The queries for sources and for
 * pages poll while their latest answer reports work under way.
 */
import { queryOptions, skipToken, useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord } from "@/kernel/api/loose-values";
import { readPage } from "@/kernel/api/page";
import { field, flag, id, list, moment, number, oneOf, optional, parse, record, text } from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";

const POLL_MS = 4000;

/** A page outside the platform that is read for a brand: a listing of events, a reference page or a whole website. */
export const ExternalSourceRecord = record({
  id,
  url: text,
  sourceKind: oneOf("events", "knowledge", "website"),
  sourceType: oneOf("listing", "event"),
  label: text,
  platformName: text,
  widgetId: text,
  eventId: text,
  enabled: flag,
  maxPages: number,
  crawlDepth: number,
  refreshIntervalMinutes: number,
  lastStatus: oneOf("pending", "ok", "unchanged", "partial", "error"),
  lastError: text,
  consecutiveFailures: number,
  lastCheckedAt: moment,
  activeEventCount: number,
  cachedContent: text,
  crawlInProgress: flag,
  pageCount: number,
  usefulPageCount: number,
});
/**
 * Shares its name with the parser above, so that one import serves as both the value and the type.
 */
export type ExternalSourceRecord = Infer<typeof ExternalSourceRecord>;
export type SourceKind = ExternalSourceRecord["sourceKind"];

/**
 * Both fields may be missing from the answer; listSources then settles the first to true and
 * passes the summary on as undefined.
 */
const SourcesMeta = record({
  referenceFullTextEnabled: optional(flag),
  summary: optional(
    record({
      health: oneOf("ok", "degraded", "failing"),
      activeSources: number,
      failingSources: number,
      activeEvents: number,
    }),
  ),
});

export const sourcesPath = (brandId: string): string => `brands/${brandId}/concierge-external-sources`;

/**
 * A paused source doesn't count even if its status is still pending; otherwise it alone would keep
 * the list polling.
 */
const isBeingRead = (source: ExternalSourceRecord) =>
  source.enabled && (source.lastStatus === "pending" || source.crawlInProgress);

/**
 * The signal comes from the query, so a request that nobody waits for any longer can be aborted.
 */
async function listSources(brandId: string, signal: AbortSignal) {
  const { rows, meta } = readPage(ExternalSourceRecord, (await apiClient.get(sourcesPath(brandId), { signal })).data);
  const { referenceFullTextEnabled, summary } = parse(SourcesMeta, meta);
  return { sources: rows, referenceFullTextEnabled: referenceFullTextEnabled ?? true, summary };
}

/** Idle without a brand; keeps itself current while a source waits to be read. */
export const sourcesQuery = (brandId: string) =>
  queryOptions({
    queryKey: [...keyOfPath(sourcesPath(brandId)), { kind: "sources" }],
    queryFn: brandId ? ({ signal }) => listSources(brandId, signal) : skipToken,
    // What looksAgainAfter returns goes first if it is truthy. Otherwise one source that is being
    // read is enough for another look after 4000 ms, and false ends the polling; before the first
    // answer there are no sources to ask about.
    refetchInterval: (query) =>
      looksAgainAfter(query) || (query.state.data?.sources.some(isBeingRead) ? POLL_MS : false),
  });

/** Whether the concierge may quote a reference page, beyond the summary that it always carries. */
export const useMayQuote = (brandId: string): boolean =>
  useQuery(sourcesQuery(brandId)).data?.referenceFullTextEnabled ?? true;

export const ExternalEvent = record({
  id,
  title: text,
  soldOut: flag,
  isActive: flag,
  platform: text,
  startsAt: moment,
  priceText: text,
  ticketTypes: list(record({ name: text })),
  url: text,
  offDomain: flag,
  ticketUrl: text,
  ticketOffDomain: flag,
});
export type ExternalEvent = Infer<typeof ExternalEvent>;

/**
 * The parameter is left out unless inactive events are wanted, whereas crawledPagesQuery sends 0
 * or 1.
 */
export const sourceEventsQuery = (brandId: string, sourceId: string, includeInactive: boolean) =>
  listQuery({
    path: `${sourcesPath(brandId)}/${sourceId}/events`,
    params: includeInactive ? { include_inactive: 1 } : undefined,
    of: ExternalEvent,
  });

/**
 * The categories that are passed on by name. In aiCategory "faq" stays "faq", a word that isn't
 * listed, such as "parking", becomes "other", and an empty value stays empty, so that an unsorted
 * page can be told from one of an unknown category.
 */
const CATEGORIES = ["faq", "policies", "venue", "travel", "lineup", "schedule", "tickets", "about", "contact"];

export const CrawledPage = record({
  id,
  url: text,
  title: text,
  aiCategory: field((value) => (value ? (CATEGORIES.find((known) => known === value) ?? "other") : "")),
  aiReason: text,
  effectiveUseful: flag,
  hasContent: flag,
  cachedContent: text,
  status: text,
  isActive: flag,
  operatorDecision: oneOf("auto", "include", "exclude"),
});
export type CrawledPage = Infer<typeof CrawledPage>;
export type PageDecision = CrawledPage["operatorDecision"];

const PagesMeta = record({
  crawlPhase: text,
  crawlInProgress: flag,
  count: optional(number),
  usefulCount: optional(number),
});

/** Keeps itself current while the site is being read, and while its pages are being chosen. */
export function crawledPagesQuery(brandId: string, sourceId: string, includeInactive: boolean) {
  const path = `${sourcesPath(brandId)}/${sourceId}/pages`;
  const params = { include_inactive: includeInactive ? 1 : 0 };
  // The parameters are part of the key, so the lists with and without inactive pages are cached
  // apart.
  return queryOptions({
    queryKey: [...keyOfPath(path), params],
    async queryFn({ signal }) {
      const { rows, meta } = readPage(CrawledPage, (await apiClient.get(path, { params, signal })).data);
      const { crawlPhase, crawlInProgress, count, usefulCount } = parse(PagesMeta, meta);
      // Counts sent by the server win, even when they are 0. Without them the rows at hand are
      // counted: three pages of which two are useful give a total of 3 and 2 kept.
      return {
        pages: rows,
        total: count ?? rows.length,
        kept: usefulCount ?? rows.filter((page) => page.effectiveUseful).length,
        isSelecting: crawlPhase === "selecting",
        isActive: crawlInProgress || ["crawling", "selecting"].includes(crawlPhase),
      };
    },
    staleTime: 0,
    refetchInterval: (query) => looksAgainAfter(query) || (query.state.data?.isActive ? POLL_MS : false),
  });
}

/** What a list's rows can do to their sources; several rows may be busy at once. */
export function useExternalSourceMutations(brandId: string) {
  const { t } = useTranslation("concierge");
  const path = sourcesPath(brandId);
  // Holds the ids of the sources with a write under way. A single id wouldn't do, because a second
  // row may start before the first is done.
  const [busy, setBusy] = useState<string[]>([]);
  const disable = useWrite({
    write: (sourceId: string, attempt) => apiClient.delete(`${path}/${sourceId}`, attempt),
    refreshes: { path },
    success: t("toastSourceDisabled"),
    failure: t("toastSourceDisableError"),
  });
  const scrape = useWrite({
    write: (sourceId: string, attempt) => apiClient.post(`${path}/${sourceId}/scrape`, undefined, attempt),
    refreshes: { path },
    // The server's own message is preferred; a missing one, or one that is no string, gives way to
    // the standard text.
    success({ data }) {
      const { message } = readRecord(data);
      return typeof message === "string" ? message : t("toastRefreshScheduled");
    },
    failure: t("toastSourceRefreshError"),
  });

  // Wraps a write so that its row is busy from the call until the promise settles. Both updates
  // work from the current ids rather than from those of the render that started the write, so
  // overlapping writes don't undo each other's marks.
  const onRow = (write: (sourceId: string) => Promise<unknown>) => (sourceId: string) => {
    const release = () => setBusy((ids) => ids.filter((other) => other !== sourceId));
    setBusy((ids) => [...ids, sourceId]);
    // The same function handles success and failure, so a failed write frees its row too and
    // leaves no unhandled rejection.
    void write(sourceId).then(release, release);
  };
  return {
    disableSource: onRow(disable),
    scrapeSource: onRow(scrape),
    isRowBusy: (sourceId: string) => busy.includes(sourceId),
  };
}

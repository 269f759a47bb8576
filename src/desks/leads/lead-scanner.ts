/*
 * Reads and changes the leads of one scanner link, and checks the shape of each answer before it
 * is used. The page's query and the sending functions share one query key, so a lead that comes
 * back from a capture or a change goes straight into the cached page. A sync returns its results
 * by request key and leaves the cache alone, so its caller has to refresh the page.
 */
import { queryOptions } from "@tanstack/react-query";
import { id, list, number, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { holdsSecret } from "@/kernel/cache/query-options";
import { queryClient } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import { Lead } from "@/site/leads";
import { deskClient, linkDoor } from "../transport/desk-door";
import type { LeadCapture, LeadDetails } from "./lead-capture-store";

const ScannerPage = record({
  exhibitor: record({ name: text, ratings: list(text) }),
  questionVersion: number,
  /** Whom this member of the booth staff has scanned, the latest first. */
  leads: list(Lead),
});
export type ScannerPage = Infer<typeof ScannerPage>;

const SyncAnswer = record({
  results: list(record({ requestKey: text, status: text, code: text, leadId: optional(id) })),
});

/**
 * A field that is missing stays as the server has it, while null clears a rating or a note.
 */
export interface LeadChanges {
  rating?: string | null;
  notes?: string | null;
  contact?: string;
  locale?: string;
}

/**
 * The details are passed separately from the capture, so its own rating, notes and contact don't
 * go out unless the caller hands them over.
 */
const sentOf = ({ capture_uuid, code, at, locale, question_version }: LeadCapture, details: LeadDetails) => ({
  request_key: capture_uuid,
  code,
  at,
  locale,
  question_version,
  ...details,
});

export const scannerLeads = (token: string) =>
  queryOptions({
    queryKey: keyOfPath(`${linkDoor(token).path}/lead-scanner`),
    queryFn: async ({ signal }) =>
      readAnswer(ScannerPage, await deskClient(linkDoor(token)).get("lead-scanner", { signal })),
    refetchOnWindowFocus: false,
    ...holdsSecret,
  });

/** What the scanner of one member of an exhibitor's booth staff sends. */
export function leadScannerApi(token: string) {
  const client = deskClient(linkDoor(token));
  const { queryKey } = scannerLeads(token);

  /** The lead is in the list at once, also where that can't be read again. */
  function show(lead: Lead): Lead {
    // A known lead is replaced where it stands, and a new one goes first: with leads 7 and 4
    // cached, a changed 4 stays second and a new 9 leads the list. Where no page is cached the
    // updater returns undefined, which leaves the cache untouched.
    queryClient.setQueryData(queryKey, (page) => {
      const isThere = page?.leads.some((each) => each.id === lead.id);
      if (isThere) return { ...page!, leads: page!.leads.map((each) => (each.id === lead.id ? lead : each)) };
      return page && { ...page, leads: [lead, ...page.leads] };
    });
    return lead;
  }

  return {
    capture: async (capture: LeadCapture) =>
      show(readAnswer(Lead, await client.post("lead-scanner/captures", sentOf(capture, {})))),
    // Sends the details noted under `sent`, not the present ones, so a repeated request says the
    // same as the first.
    sync: async (captures: (LeadCapture & { sent?: LeadDetails })[]) =>
      readAnswer(
        SyncAnswer,
        await client.post("lead-scanner/sync", { captures: captures.map((each) => sentOf(each, each.sent ?? {})) }),
      ).results,
    qualify: async (leadId: string, changes: LeadChanges) =>
      show(readAnswer(Lead, await client.post(`lead-scanner/leads/${leadId}`, changes))),
  };
}

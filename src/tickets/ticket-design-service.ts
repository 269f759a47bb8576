/*
 * Reads and writes a brand's ticket designs, tells which of them an event and its ticket types
 * use, and fetches PDF samples. The path helpers are shared by the queries and the writes, so both
 * reach the same addresses. The query functions only build options for React Query, while the
 * writes send their request at once and refresh no cached query here. Both previews end in
 * `toPdf`, which turns the bytes into an object URL that the caller has to revoke.
 */
import { queryOptions } from "@tanstack/react-query";
import { brandKitFontsKey } from "@/brands/brand-guidelines";
import { apiClient } from "@/kernel/api/api-client";
import { listOrNone } from "@/kernel/api/fallback-fields";
import {
  field,
  flag,
  id,
  list,
  moment,
  number,
  optional,
  readAnswer,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { fileNameFromContentDisposition } from "@/kernel/downloads/save-file";
import type { Attempt } from "@/kernel/form/useWrite";
import { normalizeTicketDesignDocument, type TicketDesignDocument } from "./designs/design-document";

/**
 * Designs and starters put their document through the same normalizer, so both come out in one
 * shape. In this module the name hides the browser's global `document`.
 */
const document = field(normalizeTicketDesignDocument);

export const TicketDesign = record({
  id,
  name: text,
  document,
  isDefault: flag,
  eventCount: optional(number),
  updatedAt: moment,
  updatedBy: text,
  version: optional(number),
});
export type TicketDesign = Infer<typeof TicketDesign>;

const TicketDesignStarter = record({ key: id, name: text, description: text, document });

const BrandKit = record({
  fonts: list(record({ key: text, name: text, usable: flag, reason: text })),
  brandKitPath: text,
});
export type BrandKit = Infer<typeof BrandKit>;

/**
 * `EventTicketDesigns` also spreads its `fields` into each ticket type, so a field added here
 * shows up there too.
 */
const Named = record({ id, name: text });

/** Which design an event uses, and which each of its ticket types does. */
const EventTicketDesigns = record({
  eventId: text,
  brandId: text,
  designId: optional(id),
  brandDefault: optional(Named),
  designs: listOrNone(Named),
  ticketTypes: listOrNone(record({ ...Named.fields, designId: optional(id) })),
});
export type EventTicketDesigns = Infer<typeof EventTicketDesigns>;

const designsPath = (brandId: string) => `brands/${brandId}/ticket-designs`;
/**
 * The design id is encoded to stay one path segment: "a/b" becomes "a%2Fb" and cannot reach
 * another route. The brand id goes in as it is.
 */
const designPath = (brandId: string, designId: string) => `${designsPath(brandId)}/${encodeURIComponent(designId)}`;
const eventPath = (eventId: string) => `events/${eventId}/ticket-designs`;

/** In the dashboard. */
export const designsAddress = (brandId: string, designId?: string) =>
  `/brand/${brandId}/ticket-designs${designId ? `/${encodeURIComponent(designId)}` : ""}`;

export const designsQuery = (brandId: string) => listQuery({ path: designsPath(brandId), of: TicketDesign });
export const designQuery = (brandId: string, designId: string) =>
  recordQuery({ path: designPath(brandId, designId), of: TicketDesign });
export const startersQuery = (brandId: string) =>
  listQuery({ path: `${designsPath(brandId)}/starters`, of: TicketDesignStarter });
/**
 * `queryKey` has to follow the spread, since it replaces the key that `recordQuery` made. Code
 * elsewhere that uses `brandKitFontsKey` then meets this same cache entry.
 */
export const brandKitQuery = (brandId: string) =>
  queryOptions({
    ...recordQuery({ path: `${designsPath(brandId)}/fonts`, of: BrandKit }),
    queryKey: brandKitFontsKey(brandId),
  });
export const eventDesignsQuery = (eventId: string, brandId: string) =>
  recordQuery({ path: eventPath(eventId), brandId, of: EventTicketDesigns });

export const createDesign = async (
  brandId: string,
  draft: { name: string; starter: string; makeDefault: boolean },
  attempt: Attempt,
) => readAnswer(TicketDesign, await apiClient.post(designsPath(brandId), draft, attempt));

export type DesignDraft = Pick<TicketDesign, "name" | "document" | "version">;

/**
 * The name is trimmed only here, after the spread so that the trimmed one wins; creating and
 * duplicating send it as given. The answer is handed back unread, unlike that of `createDesign`.
 */
export const saveDesign = (brandId: string, designId: string, draft: DesignDraft, attempt: Attempt) =>
  apiClient.put(designPath(brandId, designId), { ...draft, name: draft.name.trim() }, attempt);
/**
 * Posts to the same address as `createDesign`; `copyOf` in place of a starter tells the two
 * requests apart.
 */
export const duplicateDesign = async (brandId: string, designId: string, name: string, attempt: Attempt) =>
  readAnswer(TicketDesign, await apiClient.post(designsPath(brandId), { name, copyOf: designId }, attempt));
export const makeDefaultDesign = (brandId: string, designId: string) =>
  apiClient.post(`${designPath(brandId, designId)}/default`);
export const deleteDesign = (brandId: string, designId: string) => apiClient.delete(designPath(brandId, designId));

/** Only what changes. Null leaves a type to its event, and the event to the brand's default. */
export interface Assignment {
  /**
   * A key left out and a null differ: `{ ticket_types: [{ id: "7", design_id: null }] }` gives
   * type 7 back to its event and does not mention the event's own design.
   */
  design_id?: string | null;
  ticket_types?: { id: string; design_id: string | null }[];
}

export const assignDesigns = (eventId: string, change: Assignment) => apiClient.put(eventPath(eventId), change);

export interface TicketDesignPdf {
  /** An object address, which its holder revokes. */
  url: string;
  filename: string;
  pageCount?: number;
}

function toPdf({ data, headers }: { data: Blob; headers: Headers }): TicketDesignPdf {
  // The address has the dashboard's origin: whatever the server calls the file, it never opens as a page.
  const url = URL.createObjectURL(new Blob([data], { type: "application/pdf" }));
  const filename = fileNameFromContentDisposition(headers.get("Content-Disposition"), "ticket.pdf");
  // A missing header gives `Number(null)`, which is 0, and unreadable text gives NaN; both end as
  // undefined, so a count that is present is never 0. "3" gives 3.
  return { url, filename, pageCount: Number(headers.get("X-Page-Count")) || undefined };
}

/** A sample ticket in a design that need not be saved, with the details and sponsors of one of the brand's events. */
export async function designPreview(
  brandId: string,
  design: TicketDesignDocument,
  eventId: string | null,
  signal: AbortSignal,
) {
  const body = { document: design, event_id: eventId };
  // Without `responseType: "blob"` the PDF's bytes would be decoded as text and spoiled.
  return toPdf(await apiClient.post<Blob>(`${designsPath(brandId)}/preview`, body, { signal, responseType: "blob" }));
}

/** A sample ticket of the event, in the given design or else in the one that the event uses. */
export async function eventPreview(eventId: string, designId: string | null, signal: AbortSignal) {
  // No design goes out as undefined here, whereas `designPreview` sends a missing event as null in
  // its body.
  const params = { design_id: designId ?? undefined };
  return toPdf(await apiClient.get<Blob>(`${eventPath(eventId)}/preview`, { params, signal, responseType: "blob" }));
}

/*
 * Describes found things, lost reports, their matches and the settings, and gives one event the
 * queries and writes for them. The two collections carry the records themselves, while the actions
 * hook posts what happens to them, such as a return, a disposal or a confirmed match. Paths for
 * the matches, settings and actions come from `pathOf`, so they share one root. Writes to a single
 * record's state send the version the caller holds, so they need a row that has been read from the
 * API, not one made up in a form. All writes of the hook refresh the same path.
 */
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus } from "@/kernel/api/failures";
import { numberOr, textOr } from "@/kernel/api/fallback-fields";
import { flag, id, list, number, oneOf, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import type { StatusLooks } from "@/kit/badges/StatusBadge";
import { parseUtc } from "@/kit/values/parse-utc";
import { collection, toServerBody } from "@/workspace/collection";
import { useLostPropertyLabels } from "./useLostPropertyLabels";

/**
 * The same name stands for this reader and for the type inferred from it, so a new field is added
 * here alone. The claimant, disposal and closing fields are optional, because a thing that is
 * still held has none of them.
 */
const FoundItem = record({
  id,
  /** What is written on the thing's label. */
  reference: text,
  description: text,
  /** One of the known kinds, or words of one's own. */
  category: optional(text),
  foundWhere: text,
  /** As the API writes a moment. */
  foundAt: text,
  keptAt: text,
  photoUrl: text,
  status: oneOf("held", "returned", "disposed"),
  incidentId: optional(id),
  claimantName: optional(text),
  claimantContact: optional(text),
  idCheckNote: optional(text),
  disposalMethod: optional(text),
  disposalNote: optional(text),
  closedAt: optional(text),
  closedByName: optional(text),
  version: number,
});
export type FoundItem = Infer<typeof FoundItem>;

/**
 * `lostWhen` is free text and can't be compared with the `foundAt` of a found thing as a time.
 * `foundItemId` is optional, as a report can stand without a found thing.
 */
const LostReport = record({
  id,
  reference: text,
  description: text,
  category: optional(text),
  lostWhere: text,
  /** In the words of whoever lost it. */
  lostWhen: text,
  contactName: text,
  contactEmail: text,
  contactPhone: text,
  status: oneOf("open", "matched", "closed"),
  /** "public" for a report that came through the public page. */
  source: textOr("team"),
  incidentId: optional(id),
  foundItemId: optional(id),
  closeReason: optional(text),
  createdAt: text,
  version: number,
});
export type LostReport = Infer<typeof LostReport>;

/** What was handed in. */
export const foundItems = collection({
  path: "lost-property/found",
  kind: "found_item",
  isAlwaysLive: true,
  of: FoundItem,
  // Status, photo and claimant are left out on purpose of this body: they change through
  // `useLostPropertyActions`, so an ordinary edit can't touch them.
  toBody: ({ description, category, foundWhere, foundAt, keptAt, incidentId }) =>
    toServerBody({ description: description.trim(), category, foundWhere, foundAt, keptAt, incidentId }),
  label: "eventManagement:records.foundItem",
  errors: "eventKit",
  nameOf: ({ reference }) => reference,
});

/** What people miss. */
export const lostReports = collection({
  path: "lost-property/lost",
  kind: "lost_report",
  isAlwaysLive: true,
  of: LostReport,
  // The fields are picked one by one, so that `status`, `source`, `closeReason` and `foundItemId`
  // don't travel with an edit. A new field that people can edit has to be added here as well as to
  // the record.
  toBody: (report) =>
    toServerBody({
      description: report.description.trim(),
      category: report.category,
      lostWhere: report.lostWhere,
      lostWhen: report.lostWhen,
      contactName: report.contactName,
      contactEmail: report.contactEmail,
      contactPhone: report.contactPhone,
      incidentId: report.incidentId,
    }),
  label: "eventManagement:records.lostReport",
  errors: "eventKit",
  nameOf: ({ reference }) => reference,
});

/** To keep something is the plain state, and its return the good end. */
export const FOUND_LOOKS: StatusLooks = { held: "orin", returned: "success" };

/** Whether a thing has been kept for as long as it has to be. */
export const isReadyToGo = ({ status, foundAt }: Pick<FoundItem, "status" | "foundAt">, days: number): boolean =>
  status === "held" && !!foundAt && Date.now() - +parseUtc(foundAt) > days * 86_400_000;

/**
 * Holds both records whole, so a match can be shown without further reads, and `pairOf` can take
 * the two ids from it.
 */
const LostPropertyMatch = record({
  found: FoundItem,
  report: LostReport,
  reasons: record({ sharedWords: list(text), sameCategory: flag, samePlace: optional(text) }),
});
export type LostPropertyMatch = Infer<typeof LostPropertyMatch>;

export const LostPropertySettings = record({
  /** How long found things are kept. */
  disposalDays: numberOr(90),
  publicReportsEnabled: flag,
  /** In the public page's address. */
  publicKey: optional(text),
  version: number,
});
export type LostPropertySettings = Infer<typeof LostPropertySettings>;

const pathOf = (eventId: string) => `event/${eventId}/lost-property`;

/**
 * The names under `follows` are the `kind` values of `foundItems` and `lostReports`. A match is
 * built from one of each, so it can go stale when either changes; keep the spelling the same in
 * both places.
 */
export const matchesQuery = (eventId: string) => ({
  ...listQuery({ path: `${pathOf(eventId)}/matches`, of: LostPropertyMatch }),
  meta: { follows: ["found_item", "lost_report"] },
});

export const settingsQuery = (eventId: string) =>
  recordQuery({ path: `${pathOf(eventId)}/settings`, of: LostPropertySettings });

export interface HandBack {
  claimantName: string;
  claimantContact: string;
  idCheckNote: string;
}

export interface Disposal {
  method: string;
  note: string;
}

/**
 * Found things and lost reports both fit this type, which lets `act` serve the two alike.
 */
type Versioned = Pick<FoundItem, "id" | "version">;

/**
 * Each value goes through `String`, so a null would become the word "null". Pass objects of plain
 * strings, as `HandBack` and `Disposal` are: { method: " recycled ", note: "" } becomes "recycled"
 * and an empty text before `toServerBody` gets them.
 */
const trimmed = (values: object) =>
  toServerBody(Object.fromEntries(Object.entries(values).map(([name, value]) => [name, String(value).trim()])));

/** What becomes of lost property. Things and reports are logged and edited as `foundItems` and `lostReports`. */
export function useLostPropertyActions(eventId: string) {
  const { t, errorMessage } = useLostPropertyLabels();
  const path = pathOf(eventId);
  // Spread first in each write, so that a write can replace a part of it. `uploadPhoto` does so
  // with `failure`: a status of 413 keeps the usual message, while a missing status counts as 500
  // and gives the photo text.
  const shared = { refreshes: { path }, failure: errorMessage };
  // The version stands after the body, so no field of the body can take its place.
  const act = (row: Versioned, action: string, body: object, attempt: Attempt) =>
    apiClient.post(`${path}/${action}`, { ...body, expected_version: row.version }, attempt);
  const pairOf = ({ found, report }: LostPropertyMatch) => ({
    found_id: Number(found.id),
    report_id: Number(report.id),
  });

  return {
    updateSettings: useWrite({
      ...shared,
      // `input` may hold just the settings that change, so the version is asked for separately.
      write: ({ version, input }: { version: number; input: Partial<LostPropertySettings> }, attempt) =>
        apiClient.patch(`${path}/settings`, { ...toServerBody(input), expected_version: version }, attempt),
    }),
    uploadPhoto: useWrite({
      ...shared,
      // The thing itself may have been logged a moment ago, and its news stand beside this.
      failure: (failure) =>
        (failureStatus(failure) ?? 500) < 500 ? errorMessage(failure) : t("errors.codes.photo_failed"),
      unclear: t("errors.codes.photo_failed"),
      // A photo goes as form data and without a version, so a thing that was logged a moment ago
      // needs no more than its id here.
      write: ({ item, file }: { item: Pick<FoundItem, "id">; file: File }, attempt) => {
        const form = new FormData();
        form.append("file", file);
        return apiClient.post(`${path}/found/${item.id}/photo`, form, attempt);
      },
    }),
    returnFound: useWrite({
      ...shared,
      write: ({ item, input }: { item: FoundItem; input: HandBack }, attempt) =>
        act(item, `found/${item.id}/return`, trimmed(input), attempt),
    }),
    dispose: useWrite({
      ...shared,
      write: ({ item, input }: { item: FoundItem; input: Disposal }, attempt) =>
        act(item, `found/${item.id}/dispose`, trimmed(input), attempt),
    }),
    disposeMany: useWrite({
      ...shared,
      // One method and note apply to all the ids. No versions are sent, unlike with `dispose`, and
      // the ids become numbers for the body.
      write: ({ ids, input }: { ids: string[]; input: Disposal }, attempt) =>
        apiClient.post(`${path}/dispose-many`, { ids: ids.map(Number), ...trimmed(input) }, attempt),
    }),
    reopenFound: useWrite({
      ...shared,
      write: (item: FoundItem, attempt) => act(item, `found/${item.id}/reopen`, {}, attempt),
    }),
    closeLost: useWrite({
      ...shared,
      // An empty reason is sent as null, not as an empty text.
      write: ({ report, reason }: { report: LostReport; reason: string }, attempt) =>
        act(report, `lost/${report.id}/close`, { reason: reason || null }, attempt),
    }),
    reopenLost: useWrite({
      ...shared,
      write: (report: LostReport, attempt) => act(report, `lost/${report.id}/reopen`, {}, attempt),
    }),
    confirmMatch: useWrite({
      ...shared,
      // The answer is read here because `success` needs `emailDrafted` to choose its message.
      write: async (match: LostPropertyMatch, attempt) =>
        readAnswer(
          record({ emailDrafted: flag }),
          await apiClient.post(`${path}/matches/confirm`, pairOf(match), attempt),
        ),
      success: ({ emailDrafted }) => t(emailDrafted ? "matches.confirmedEmail" : "matches.confirmed"),
    }),
    dismissMatch: useWrite({
      ...shared,
      write: (match: LostPropertyMatch, attempt) => apiClient.post(`${path}/matches/dismiss`, pairOf(match), attempt),
    }),
  };
}

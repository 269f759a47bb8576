// What the server has worked out about the buyers of an event or a brand.
import { queryOptions } from "@tanstack/react-query";
import { t } from "i18next";
import { errorItemsOf } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { field, list, number, parse, record, text, type Infer, type Schema } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { showToast } from "@/kit/popups/toast";

/**
 * Compared in full before a toast is shown, whereas `isReportNotReadyError` goes by the opening
 * words. With another ending, the page still says "not ready" but no toast appears.
 */
const REPORT_NOT_READY_MESSAGE = "This report is not available yet. Please try again in 24 hours";

export interface AudienceOwner {
  type: "event" | "brand";
  id: string;
}

/** A report exists only about a day after the first sales. */
export const isReportNotReadyError = (failure: unknown): boolean =>
  errorItemsOf(failure).some(
    ({ status, details, message, meta }) =>
      Number(status ?? meta?.status) === 404 &&
      String(details ?? message ?? meta?.message).startsWith("This report is not available yet"),
  );

/**
 * Reads one section of an owner's report. For brand 11 and "likes" the path is
 * `brands/11/relationships/audience/likes`, and the part under `audience.likes` of the answer is
 * what `of` parses.
 */
function sectionQuery<Value>({ type, id }: AudienceOwner, section: string, of: Schema<Value>) {
  const query = recordQuery({
    path: `${type}s/${id}/relationships/audience/${section}`,
    of: field((answer) => parse(of, readRecord(readRecord(answer).audience)[section])),
  });
  return queryOptions({
    ...query,
    // Wraps the query's own read to add a toast; the key and the parsing stay as `recordQuery`
    // made them.
    async queryFn(context) {
      try {
        return await query.queryFn!(context);
      } catch (failure) {
        // React Query raises `errorUpdateCount` only once a read has finally failed, so it is
        // still 0, or the state is missing, during the first one. Automatic retries within that
        // read count as first too.
        const isFirst = !context.client.getQueryState(context.queryKey)?.errorUpdateCount;
        if (isFirst && errorItemsOf(failure).some(({ message }) => message === REPORT_NOT_READY_MESSAGE))
          showToast(t("analytics:demographics.reportNotReady"), "error", { id: "report-not-ready" });
        // Passed on, so that the query still ends in its error state and the page can tell why.
        throw failure;
      }
    },
  });
}

export const genderQuery = (owner: AudienceOwner) =>
  sectionQuery(owner, "gender", record({ female: number, male: number, undisclosed: number }));

const Profession = record({ title: text, company: text, number });
export type Profession = Infer<typeof Profession>;

export const psychographicsQuery = (owner: AudienceOwner) =>
  sectionQuery(
    owner,
    "psychographics",
    record({ buyers: number, traits: list(record({ name: text, count: number })), professions: list(Profession) }),
  );

/**
 * Doesn't go through `sectionQuery`, so a report that isn't ready raises no toast from here.
 */
export const agesQuery = (eventId: string) =>
  recordQuery({
    path: `events/${eventId}/relationships/performance/`,
    params: { section: "age_breakdown" },
    of: record({ ageBreakdown: list(record({ age: number, number })) }),
  });

/**
 * `parseInt` reads the leading digits of `count`, so "120+" gives 120, and a missing or wordy
 * count becomes 0.
 */
export const AudienceInterestRecord = record({
  name: text,
  category: text,
  count: field((count) => Number.parseInt(String(count), 10) || 0),
  followers: number,
  link: text,
});
export type AudienceInterestRecord = Infer<typeof AudienceInterestRecord>;

export type AudienceSection = "likes" | "music" | "streaming";

/** The music that buyers like is part of their likes; the server's section "music" is what they stream. */
export function interestsRead({ type, id }: AudienceOwner, shown: AudienceSection) {
  // "music" and "likes" lead to the same read, so the caller has to pick out the musical part
  // itself.
  const [section, member] = shown === "streaming" ? ["music", "musicstreaming"] : ["likes", "likes"];
  const address =
    type === "brand"
      ? { path: `audience/${id}/`, params: { type, section } }
      : { path: `events/${id}/relationships/audience/${section}` };
  // Brands and events have different addresses, but their interests are read from the same node.
  return { ...address, node: `data.audience.${member}.*`, of: AudienceInterestRecord, batchSize: 1000 };
}

/** A row is one class of orders, with the devices that they were placed on. */
export const devicesRead = (eventId: string) => ({
  path: `events/${eventId}/relationships/devices/`,
  node: "data.*",
  keyAs: "key",
  of: field((node) => {
    // The class's name comes as `key` among the devices, so it is taken out before the rest is
    // parsed. The class "devices" holds the valid orders; others are marked as not valid.
    const { key, ...members } = readRecord(node);
    const devices = parse(list(record({ name: text, count: number })), Object.values(members));
    return { isValid: key === "devices", devices };
  }),
});

/*
 * Describes content plans and their items as the server sends them, and reads and writes them over
 * HTTP. Reading mostly forgives: an unknown choice falls back to a default, and accounts or assets
 * without an id drop out, so one odd value doesn't cost the whole plan. Writing goes through
 * `contentPlanCreateBody` and `itemBody`, which name each field that is sent. Plans and items
 * carry a `lockVersion` each, which goes back with changes and deletions; item writes also return
 * the plan's new count and revision, from which cached pages are brought up to date.
 */
import { apiClient } from "@/kernel/api/api-client";
import { idOrNull, ids, listOrNone, numberOr } from "@/kernel/api/fallback-fields";
import { isObject, readRecord, readText, unwrapData } from "@/kernel/api/loose-values";
import {
  field,
  number,
  oneOf,
  optional,
  parse,
  readAnswer,
  record,
  text,
  type Infer,
  type Schema,
} from "@/kernel/api/record";
import { pagedQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import type { OptionSource, SearchOption } from "@/kernel/pickers/SearchSelect";
import { IDEA_LIMITS, PLAN_PHASES } from "./content-assistant";
import { MEDIA_KINDS } from "../media-kinds";

/**
 * When read, an unknown objective becomes `engage`, an unknown plan status `draft` and an unknown
 * item status `idea`. A value that the server gains must be added to these lists, or it shows as
 * the fallback.
 */
export const CONTENT_PLAN_OBJECTIVES = ["announce", "sell_tickets", "engage", "behind_scenes"] as const;
export const CONTENT_PLAN_STATUSES = ["draft", "active", "archived"] as const;
export const CONTENT_PLAN_ITEM_STATUSES = ["idea", "ready", "skipped"] as const;

/** The most characters that a plan may have. */
export const PLAN_LIMITS = { title: 60, brief: IDEA_LIMITS.concept } as const;

/** Without the rows that aren't whole. */
const whole = <Row>(of: Schema<Row | null>) =>
  field((value) => parse(listOrNone(of), value).filter((row): row is Row & {} => row !== null));

const person = optional(record({ id: number, displayName: text, email: text }));

/**
 * Reads a row leniently, with a null id or an empty title where those are unusable;
 * `ContentPlanAsset` then decides whether the row counts.
 */
const Asset = record({
  id: idOrNull,
  title: field((value) => (readText(value) ?? "").trim()),
  assetType: text,
  eventId: optional(number),
  channel: text,
  description: text,
  suggestedCaption: text,
  fileUrl: text,
  thumbnailUrl: text,
});

/** A picture, a film or a file of the brand that plans may use; null for what has no title. */
const ContentPlanAsset = field((value) => {
  // The title is already trimmed, so one of spaces is empty here. { id: 3, title: " Poster " }
  // stays as "Poster", while { id: 2, title: " " } gives null and is dropped by `whole`.
  const { id, ...asset } = parse(Asset, value);
  return id && asset.title ? { id, ...asset } : null;
});
export type ContentPlanAsset = NonNullable<Infer<typeof ContentPlanAsset>>;

/** Null for what has no id. */
function withId<Of extends { id: number | null }>(of: Schema<Of>) {
  // Taking `id` out and putting it back after the check also rids its type of null. For a plan's
  // event the null is the value itself; for accounts `whole` filters it out.
  return field((value) => {
    const { id, ...others } = parse(of, value);
    return id ? { id, ...others } : null;
  });
}

const Account = record({ id: idOrNull, platform: text, username: text, displayName: text });
const Event = record({ id: idOrNull, name: text });

/** Ideas for posts over some days. */
export const ContentPlan = record({
  id: number,
  brandId: number,
  eventId: optional(number),
  title: text,
  brief: text,
  objective: oneOf("engage", ...CONTENT_PLAN_OBJECTIVES),
  startsOn: text,
  endsOn: text,
  status: oneOf("draft", ...CONTENT_PLAN_STATUSES),
  accountIds: ids,
  assetIds: ids,
  createdByCustomerId: number,
  updatedByCustomerId: number,
  updatedBy: person,
  /** Each change of the plan or of an idea counts it up. */
  lockVersion: numberOr(1),
  createdAt: text,
  updatedAt: text,
  event: withId(Event),
  accounts: whole(withId(Account)),
  assets: whole(ContentPlanAsset),
});
export type ContentPlan = Infer<typeof ContentPlan>;

/**
 * More lenient than the reader of the assistant's drafts: an unknown phase becomes
 * `build_interest` and an unknown media kind `photo`, where a draft would be refused.
 */
export const ContentPlanItem = record({
  id: number,
  planId: number,
  plannedOn: text,
  phase: oneOf("build_interest", ...PLAN_PHASES),
  title: text,
  concept: text,
  captionDirection: text,
  mediaKind: oneOf("photo", ...MEDIA_KINDS),
  status: oneOf("idea", ...CONTENT_PLAN_ITEM_STATUSES),
  assigneeCustomerId: optional(number),
  assignee: person,
  updatedBy: person,
  assetIds: ids,
  updatedByCustomerId: number,
  lockVersion: numberOr(1),
  updatedAt: text,
});
export type ContentPlanItem = Infer<typeof ContentPlanItem>;

/**
 * Without pagination in the answer, this reads as page 1 of 30 ideas each, which also gives the
 * division below a page size.
 */
const ItemsPagination = record({ page: numberOr(1), perPage: numberOr(30), total: number });

/** A plan with one page of its ideas, and what is known of all of them. */
export const ContentPlanDetail = record({
  ...ContentPlan.fields,
  items: listOrNone(ContentPlanItem),
  itemsPagination: field((sent) => {
    const pagination = parse(ItemsPagination, readRecord(sent));
    // Worked out here, not taken from the answer: 100 ideas at 30 a page make 4 pages, and no
    // ideas make 0.
    return { ...pagination, totalPages: Math.ceil(pagination.total / pagination.perPage) };
  }),
  itemsDateRange: optional(record({ earliestPlannedOn: optional(text), latestPlannedOn: optional(text) })),
  itemMediaKinds: optional(listOrNone(text)),
  itemAssetIds: optional(ids),
});
export type ContentPlanDetail = Infer<typeof ContentPlanDetail>;

/**
 * Each of these may be absent. Null then means that the server didn't say, not zero, and `counted`
 * in the plan cache falls back on its own guess or on the page's values.
 */
const AfterWrite = record({
  planItemsTotal: optional(number),
  planItemPosition: optional(number),
  planLockVersion: optional(number),
});

function readAfterWrite(sent: unknown) {
  const after = parse(AfterWrite, sent);
  // `planRevision` is the plan's version after the write. The other name keeps it apart from the
  // `lockVersion` of the item, which is returned beside it.
  return { total: after.planItemsTotal, position: after.planItemPosition, planRevision: after.planLockVersion };
}

function readWritten({ data }: { data: unknown }) {
  const sent = readRecord(unwrapData(data));
  // Two shapes are read: the idea under `item` with the counts next to it, or the idea's fields
  // and the counts together in one object.
  return { item: parse(ContentPlanItem, isObject(sent.item) ? sent.item : sent), ...readAfterWrite(sent) };
}

/** An idea as it was saved, its place among all of the plan from 0, and the plan's count and revision after it. */
export type ContentPlanItemWriteResult = ReturnType<typeof readWritten>;

export type ContentPlanInput = Pick<
  ContentPlan,
  "title" | "brief" | "objective" | "startsOn" | "endsOn" | "accountIds" | "assetIds"
> & {
  /** Null takes a plan off its event. */
  eventId?: number | null;
};

/** The plan's own fields, on top of the version that the user saw. */
export type ContentPlanChange = ContentPlanInput & Pick<ContentPlan, "id" | "status" | "lockVersion">;

export type ContentPlanItemInput = Pick<
  ContentPlanItem,
  | "plannedOn"
  | "phase"
  | "title"
  | "concept"
  | "captionDirection"
  | "mediaKind"
  | "status"
  | "assigneeCustomerId"
  | "assetIds"
>;

/**
 * Title and brief are trimmed here, so forms can pass them as typed. The event is sent only if
 * there is one: 101 gives `event_id: 101`, and null leaves the key out.
 */
export const contentPlanCreateBody = (plan: ContentPlanInput) => ({
  title: plan.title.trim(),
  brief: plan.brief.trim(),
  objective: plan.objective,
  starts_on: plan.startsOn,
  ends_on: plan.endsOn,
  account_ids: plan.accountIds,
  asset_ids: plan.assetIds,
  ...(plan.eventId && { event_id: plan.eventId }),
});

/** An idea as people write it; what the server adds to it stays here. */
const itemBody = (item: ContentPlanItemInput) => ({
  planned_on: item.plannedOn,
  phase: item.phase,
  title: item.title,
  concept: item.concept,
  caption_direction: item.captionDirection,
  media_kind: item.mediaKind,
  status: item.status,
  assignee_customer_id: item.assigneeCustomerId,
  asset_ids: item.assetIds,
});

/**
 * These paths also serve as cache addresses: `plan-cache` builds its keys from `planPath`, and
 * saving suggested ideas names it as what to refresh. Changing a path therefore moves the cache
 * entries as well.
 */
export const plansPath = (brandId: string) => `brand/${brandId}/social/content-plans`;
/**
 * Encoding keeps an id with a slash or a question mark within its one path segment.
 */
export const planPath = (brandId: string, planId: string) => `${plansPath(brandId)}/${encodeURIComponent(planId)}`;
const itemsPath = (brandId: string, planId: string) => `${planPath(brandId, planId)}/items`;

export const plansQuery = (brandId: string) => pagedQuery({ path: plansPath(brandId), of: ContentPlan });

type Sending = Pick<Attempt, "headers">;
interface Versioned {
  lockVersion: number;
}

export const ContentPlansService = {
  async listAssets(brandId: string, eventId: string, search: string, selectedIds: readonly (string | number)[] = []) {
    // An empty text becomes undefined, which leaves the parameter out of the request instead of
    // sending it blank. Selected ids [3, 5] go out as "3,5", and an empty list isn't sent.
    const params = {
      event_id: eventId || undefined,
      search: search.trim() || undefined,
      selected_ids: selectedIds.join(",") || undefined,
    };
    const { data } = await apiClient.get(`brand/${brandId}/social/content-plan-assets`, { params });
    return parse(whole(ContentPlanAsset), readRecord(unwrapData(data)).items);
  },
  get: async (brandId: string, planId: string, page = 1, perPage = 30, signal?: AbortSignal) =>
    readAnswer(
      ContentPlanDetail,
      await apiClient.get(planPath(brandId, planId), { params: { item_page: page, item_per_page: perPage }, signal }),
    ),
  getItem: async (brandId: string, planId: string, itemId: number) =>
    readAnswer(ContentPlanItem, await apiClient.get(`${itemsPath(brandId, planId)}/${itemId}`)),
  create: async (brandId: string, input: ContentPlanInput, attempt: Sending) =>
    readAnswer(ContentPlanDetail, await apiClient.post(plansPath(brandId), contentPlanCreateBody(input), attempt)),
  async update(brandId: string, planId: string, plan: ContentPlanChange, attempt: Sending) {
    const { eventId: event_id, status, lockVersion: lock_version } = plan;
    // `event_id` comes after the spread because the shared body drops a null event, while here
    // null has to reach the server to take the plan off its event.
    const body = { ...contentPlanCreateBody(plan), event_id, status, lock_version };
    return readAnswer(ContentPlanDetail, await apiClient.patch(planPath(brandId, planId), body, attempt));
  },
  // Callers may pass objects with further fields, such as a suggested idea with its key;
  // `itemBody` picks out what is sent.
  createItem: async (brandId: string, planId: string, input: ContentPlanItemInput, attempt: Sending) =>
    readWritten(await apiClient.post(itemsPath(brandId, planId), itemBody(input), attempt)),
  updateItem: async (
    brandId: string,
    planId: string,
    itemId: number,
    input: ContentPlanItemInput & Versioned,
    attempt: Sending,
  ) => {
    // This is the version of the idea itself, not that of the plan, which has its own.
    const body = { ...itemBody(input), lock_version: input.lockVersion };
    return readWritten(await apiClient.patch(`${itemsPath(brandId, planId)}/${itemId}`, body, attempt));
  },
  async deleteItem(brandId: string, planId: string, { id, lockVersion }: { id: number } & Versioned, attempt: Sending) {
    // A DELETE takes no body argument in the client, so the version goes under `data` in the
    // configuration, beside the attempt's headers.
    const { data } = await apiClient.delete(`${itemsPath(brandId, planId)}/${id}`, {
      ...attempt,
      data: { lock_version: lockVersion },
    });
    // No idea is read from this answer, only the plan's count and revision, which `withoutIdea`
    // needs to correct a cached page.
    return readAfterWrite(unwrapData(data));
  },
};

/**
 * Option values are text, so the numeric id is converted; whoever saves the choice has to turn it
 * back into a number.
 */
export const toAssetOption = ({ id, title }: ContentPlanAsset): SearchOption => ({ value: String(id), label: title });

/** The brand's pictures, films and files, those of one event if it is named. */
export const assetSource = (brandId: string, eventId: string): OptionSource<SearchOption> => ({
  key: ["brand", brandId, "social", "content-plan-assets", eventId],
  // The search gets its matches in a single answer, so there is no further page to offer.
  search: async (search) => ({
    options: (await ContentPlansService.listAssets(brandId, eventId, search)).map(toAssetOption),
    hasMore: false,
  }),
});

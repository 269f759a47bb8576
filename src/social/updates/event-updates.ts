/*
 * Reads, starts and ends event updates through the API, and tells the cache what to follow and
 * what to reload. Replies are parsed by records that put fallbacks in place of malformed fields,
 * and an update lacking its own id or its event's becomes null. Reading the active update or the
 * preview lets that null through, while starting and resuming throw, since their callers need an
 * update to go on with. The active query polls while drafts are queued, and `changedByUpdate`
 * lists the paths that a write makes out of date.
 */
import { queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { idOrNull, ids, listOrNone, onlyTrue, textOrNull } from "@/kernel/api/fallback-fields";
import { isObject, readList, readRecord, unwrapData } from "@/kernel/api/loose-values";
import { field, id, number, oneOf, optional, parse, record, text, toSnakeCase, type Infer } from "@/kernel/api/record";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import type { Attempt } from "@/kernel/form/useWrite";

const person = optional(record({ id: number, displayName: text }));
/**
 * The first value is the fallback, so the order matters: an unknown status reads as failed and can
 * neither pass for ready nor keep the polling going.
 */
const DraftsStatus = oneOf("failed", "queued", "ready", "no_accounts");

/**
 * A switch is on only where the reply says exactly true; a text such as "yes" leaves it off.
 */
const Options = record({
  pausePromotionalPosts: onlyTrue,
  draftUpdatePosts: onlyTrue,
  draftDestination: oneOf("assistant", "review_now"),
  loadReply: onlyTrue,
});

/**
 * The ids may be null at this stage, so that a record without them can be told apart and dropped
 * by `SocialEventUpdate`.
 */
const Sent = record({
  id: idOrNull,
  eventId: idOrNull,
  eventName: text,
  status: oneOf("active", "resolved"),
  /** What has changed about the event. */
  reason: text,
  /** What fans should do. */
  fanAction: textOrNull,
  options: Options,
  pausedCount: number,
  pausedTotal: number,
  drafts: record({
    status: DraftsStatus,
    suggestionIds: ids,
  }),
  /** The saved answer to fans' questions. */
  replyTemplate: field((value) => {
    // A template without a usable id counts as none: an id of 0 with the name "Doors" gives null.
    const template = parse(record({ id: idOrNull, name: text }), value);
    return template.id ? template : null;
  }),
  createdBy: person,
  resolvedBy: person,
  createdAt: text,
  resolvedAt: optional(text),
  lockVersion: number,
  availableActions: field(readList),
});

/** Something about an event has changed, and its fans are being told. Null for anything that isn't one. */
export const SocialEventUpdate = field((value) => {
  // The list of actions stops here; callers get `canResume` in its place. Both ids must be there,
  // or the whole record counts as no update.
  const { id: ownId, eventId, availableActions, ...update } = parse(Sent, value);
  return ownId && eventId ? { id: ownId, eventId, ...update, canResume: availableActions.includes("resume") } : null;
});
/**
 * Shares its name with the parser above. Null is taken out, so whoever may have no update has to
 * say so in the type.
 */
export type SocialEventUpdate = NonNullable<Infer<typeof SocialEventUpdate>>;

/** What starting an update would touch. */
const EventUpdatePreview = record({
  event: record({ id: number, name: text }),
  promotionalPosts: record({ total: number, scheduled: number, pendingApproval: number, overLimit: onlyTrue }),
  /** Those that would get a drafted post. */
  draftAccounts: listOrNone(record({ id, platform: text })),
  activeUpdate: SocialEventUpdate,
});
export type EventUpdatePreview = Infer<typeof EventUpdatePreview>;

export interface EventUpdateInput {
  reason: string;
  fanAction: string;
  /**
   * The same shape as in a parsed update, so the form, the request and the reply agree on the
   * names.
   */
  options: SocialEventUpdate["options"];
}

const Effects = record({
  paused: number,
  notPaused: number,
  draftsStatus: DraftsStatus,
  replyTemplateCreated: onlyTrue,
});

export interface EventUpdateStart {
  /** False where an update was in progress already, which is then this one. */
  created: boolean;
  update: SocialEventUpdate;
  /**
   * Null where the reply holds no object of effects, which is not the same as effects that count
   * 0.
   */
  effects: Infer<typeof Effects> | null;
}

const Restored = record({ scheduled: number, pendingApproval: number, draft: number, unchanged: number });

/**
 * The service's requests, the active query's key and `changedByUpdate` all build on this path, so
 * a reload by path reaches the query.
 */
export const eventUpdatesPath = (brandId: string, eventId: string) =>
  `brand/${brandId}/social/event-updates/${eventId}`;

/**
 * Turns a reply without a readable update into an error, so that a write never passes on null as
 * its result.
 */
function readUpdate(sent: Record<string, unknown>, missing: string): SocialEventUpdate {
  const update = parse(SocialEventUpdate, sent.update);
  if (!update) throw new Error(missing);
  return update;
}

export const EventUpdateService = {
  async active(brandId: string, eventId: string, signal?: AbortSignal): Promise<SocialEventUpdate | null> {
    const { data } = await apiClient.get(`${eventUpdatesPath(brandId, eventId)}/active`, { signal });
    return parse(SocialEventUpdate, readRecord(unwrapData(data)).update);
  },
  async preview(brandId: string, eventId: string, signal?: AbortSignal): Promise<EventUpdatePreview> {
    const { data } = await apiClient.get(`${eventUpdatesPath(brandId, eventId)}/preview`, { signal });
    return parse(EventUpdatePreview, unwrapData(data));
  },
  async start(
    brandId: string,
    eventId: string,
    { reason, fanAction, options }: EventUpdateInput,
    attempt?: Attempt,
  ): Promise<EventUpdateStart> {
    // Blank advice to fans goes out as null: two spaces trim to an empty text and then to null. A
    // blank reason would go out as an empty text, so requiring one is left to the form.
    const body = { reason: reason.trim(), fan_action: fanAction.trim() || null, options: toSnakeCase(options) };
    const { data } = await apiClient.post(eventUpdatesPath(brandId, eventId), body, attempt);
    const sent = readRecord(unwrapData(data));
    return {
      created: sent.created === true,
      update: readUpdate(sent, "The event update response had no update."),
      effects: isObject(sent.effects) ? parse(Effects, sent.effects) : null,
    };
  },
  // The caller sends the lock version it last read. If a colleague has changed the update in
  // between, the versions differ and the request can be refused instead of acting on an outdated
  // view.
  async resume(brandId: string, eventId: string, updateId: number, lockVersion: number, attempt?: Attempt) {
    const path = `${eventUpdatesPath(brandId, eventId)}/${updateId}/resume`;
    const { data } = await apiClient.post(path, { lock_version: lockVersion }, attempt);
    const sent = readRecord(unwrapData(data));
    return {
      update: readUpdate(sent, "The resume response had no update."),
      restored: parse(Restored, sent.restored),
    };
  },
};

/**
 * Milliseconds between two looks at an update whose drafts are still queued.
 */
const LOOKS_AGAIN_MS = 3000;

/** The update that is in progress for an event, or null. It is followed while its drafts are being written. */
export const eventUpdateActiveQuery = (brandId: string, eventId: string) =>
  queryOptions({
    queryKey: [...keyOfPath(eventUpdatesPath(brandId, eventId)), "active"],
    queryFn: ({ signal }) => EventUpdateService.active(brandId, eventId, signal),
    // Whatever `looksAgainAfter` asks for goes first. Otherwise queued drafts give 3000, and any
    // other status, or no update at all, gives false, which stops the polling.
    refetchInterval: (query) =>
      looksAgainAfter(query) || (query.state.data?.drafts.status === "queued" && LOOKS_AGAIN_MS),
  });

/** Whether an event's promotional posts are to stay back for now. */
export const holdsPostsBack = (update: SocialEventUpdate | null | undefined): boolean =>
  update?.status === "active" && update.options.pausePromotionalPosts;

/** What starting or ending an update changes. */
export const changedByUpdate = (brandId: string, eventId: string) => ({
  path: [
    eventUpdatesPath(brandId, eventId),
    ...["publishing", "assistant", "events-overview"].map((each) => `brand/${brandId}/social/${each}`),
  ],
});

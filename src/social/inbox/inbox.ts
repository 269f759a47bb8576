/*
 * Builds the paths and queries through which the social inbox is read, together with the record
 * shapes its answers are parsed into. The paths grow out of inboxPath, so a brand's threads,
 * window state, fan context and presence share one root. A thread read here supplies the account
 * and recipient that the window query asks about, while the fan context hangs on the thread's id.
 * Presence differs from the other queries: it posts, because asking also reports where the viewer
 * is.
 */
import { keepPreviousData, queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { readRecord } from "@/kernel/api/loose-values";
import { dictionary, field, flag, list, moment, number, optional, parse } from "@/kernel/api/record";
import { readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { SupportThread, type SupportMessage } from "@/messaging/support-thread";
import { ActionNames, StoryIdentity, StoryItem } from "../fans/fan-story";
import { SUGGESTED_REPLY_MARKER } from "../suggested-reply";

/** What one of the brand's accounts and a fan write to each other. */
export const SocialInboxThread = record({
  ...SupportThread.fields,
  eventId: optional(number),
  openedAt: moment,
  accountId: optional(number),
  /** The fan's id on the network. */
  recipientExternalId: text,
});
export type SocialInboxThread = Infer<typeof SocialInboxThread>;

/** What stays the same of a conversation, so that a write that is tried again is recognised. */
export type ThreadParties = Pick<SocialInboxThread, "id" | "accountId" | "recipientExternalId">;

export const inboxPath = (brandId: string) => `brand/${brandId}/social/inbox`;
const threadsPath = (brandId: string) => `${inboxPath(brandId)}/threads`;
/**
 * Takes the id as a number from a record or as a string from an address; 7 and "7" give the same
 * path.
 */
export const threadPath = (brandId: string, threadId: number | string) => `${threadsPath(brandId)}/${threadId}`;

export const inboxThreadsQuery = (brandId: string) =>
  pagedQuery({
    path: threadsPath(brandId),
    of: SocialInboxThread,
    at: "threads",
    names: { per_page: "limit" },
    // "all" is a choice of the screen and is left out of the request: { status: "all", q: "x" } is
    // sent as { q: "x" }, while another status goes along unchanged.
    toParams: ({ status, ...rest }) => ({ ...rest, ...(status !== "all" && { status }) }),
  });

export const inboxThreadQuery = (brandId: string, threadId: string) =>
  recordQuery({ path: threadPath(brandId, threadId), of: SocialInboxThread });

/** Whether the network still lets the account write to the fan, and may be whether their last message has its heart. */
export const WindowState = record({ isOpen: trueUnlessDenied, closesAt: text, hasReaction: optional(flag) });

export const windowStatePath = (brandId: string) => `${inboxPath(brandId)}/window-state`;

/**
 * Stays disabled until both the account and the recipient are known, since accountId is optional
 * in a thread. The flag stands after the spread so that it has the last word.
 */
export const windowStateQuery = (brandId: string, { accountId, recipientExternalId }: ThreadParties) => ({
  ...recordQuery({
    path: windowStatePath(brandId),
    params: { account_id: accountId, recipient: recipientExternalId },
    of: WindowState,
  }),
  enabled: !!accountId && !!recipientExternalId,
});

/**
 * An unknown fan gets a fixed identity without the rest of the value being held against
 * StoryIdentity. Other states must pass that shape.
 */
const ContextIdentity = field((value) =>
  readRecord(value).state === "unknown"
    ? { state: "unknown" as const, customerId: null, displayName: "" }
    : parse(StoryIdentity, value),
);

/**
 * Keeps the items of one kind from a list that may mix them. hasMore is handed on as it came and
 * is not worked out anew, so it can be true beside an empty list.
 */
const itemsOf = (kind: StoryItem["kind"]) =>
  field((value) => {
    const { items, hasMore } = parse(record({ items: list(StoryItem), hasMore: flag }), value);
    return { hasMore, items: items.filter((item) => item.kind === kind) };
  });

export const InboxFanContext = record({
  fan: record({
    socialUserId: optional(number),
    name: text,
    username: text,
    profilePictureUrl: text,
    followerCount: optional(number),
    isVerified: flag,
    followsAccount: optional(flag),
    accountFollowsUser: optional(flag),
    isTicketBuyer: flag,
  }),
  identity: ContextIdentity,
  availability: record({ orders: flag, comments: flag }),
  orders: itemsOf("order"),
  comments: itemsOf("comment"),
  availableActions: ActionNames,
});
export type InboxFanContext = Infer<typeof InboxFanContext>;

export const canLinkCustomer = ({ availableActions }: InboxFanContext): boolean =>
  availableActions.includes("link_social_fan_to_customer");

export const fanContextQuery = (brandId: string, threadId: string) =>
  recordQuery({ path: `${threadPath(brandId, threadId)}/fan-context`, of: InboxFanContext });

const PresenceViewer = record({ displayName: text, isSupportTeam: flag, typing: flag });
export type PresenceViewer = Infer<typeof PresenceViewer>;
const Presence = record({ threads: dictionary(list(PresenceViewer)) });

const HEARTBEAT_MS = 10_000;

/** Who else is at which conversation. Asking says where one is oneself. */
export const presenceQuery = (brandId: string, threadId: number | null, typing: boolean) =>
  queryOptions({
    queryKey: [...keyOfPath(`${inboxPath(brandId)}/presence`), { threadId, typing }],
    // The key holds threadId and typing, so a change of either asks at once instead of waiting for
    // the next beat; the former viewers stay as placeholder meanwhile, or they would blink away. A
    // failed beat is not retried, as another follows within ten seconds.
    queryFn: async ({ signal }) =>
      readAnswer(
        Presence,
        await apiClient.post(`${inboxPath(brandId)}/presence`, { thread_id: threadId, typing }, { signal }),
      ).threads,
    refetchInterval: HEARTBEAT_MS,
    staleTime: 0,
    retry: false,
    placeholderData: keepPreviousData,
  });

/** The answer that an internal note suggests; "" for anything else. */
export function suggestionIn({ visibility, role, content }: SupportMessage): string {
  // The marker counts only in a private message that is not the visitor's, so a fan who types it
  // suggests nothing. A note holding the marker alone gives "".
  const isOurs = visibility === "private" && role !== "visitor";
  return isOurs && content.startsWith(SUGGESTED_REPLY_MARKER)
    ? content.slice(SUGGESTED_REPLY_MARKER.length).trim()
    : "";
}

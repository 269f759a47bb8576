/*
 * Describes what the messages API answers and builds the queries that fetch it. Each answer is
 * read through a record, from which its TypeScript type is inferred, so shape and type can't drift
 * apart. The paths and keys start from the event's messages path. The list is fetched page by page
 * and asks again while deliveries are open, and the preview is posted anew for each selection.
 */
import { infiniteQueryOptions, keepPreviousData, queryOptions } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { dictionary, flag, id, list, mainList, number, optional } from "@/kernel/api/record";
import { readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { numberOr } from "@/kernel/api/fallback-fields";
import { recordQuery } from "@/kernel/cache/queries";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { keyOfPath } from "@/kernel/cache/refresh";
import { AudienceOptions } from "./audience";

/**
 * These names are also fields of the compose options' channels and of each person in a preview,
 * where they are looked up by channel. A new one needs its field in both.
 */
export const CHANNELS = ["email", "sms"] as const;
export type Channel = (typeof CHANNELS)[number];

/**
 * A waiting figure above zero on the first page keeps the list asking again.
 */
const Delivery = record({ reached: number, opened: number, problems: number, waiting: number });
export type Delivery = Infer<typeof Delivery>;

const MessageListItem = record({
  id,
  /** Null for a text message alone. */
  subject: optional(text),
  preview: text,
  channels: list(text),
  status: text,
  recipientCount: number,
  audienceLabel: optional(text),
  scheduledFor: optional(text),
  sentAt: optional(text),
  createdAt: text,
  delivery: Delivery,
});
export type MessageListItem = Infer<typeof MessageListItem>;

/**
 * Tells only whether more follows, not how many pages there are.
 */
const MessageListPage = record({ messages: mainList(MessageListItem), timezone: text, hasMore: flag });

/**
 * Shared by a message's recipients and a person's messages. The value "none" stands for a channel
 * without a status to show.
 */
const channelStatuses = { emailStatus: text, smsStatus: text };

const MessageDetail = record({
  ...MessageListItem.fields,
  body: text,
  smsText: text,
  sentBy: text,
  timezone: text,
  canCancel: flag,
  recipients: list(record({ key: text, name: text, ...channelStatuses })),
});

const PersonMessages = record({
  name: text,
  messages: list(
    record({
      messageId: id,
      subject: optional(text),
      at: text,
      preview: text,
      channels: list(text),
      ...channelStatuses,
    }),
  ),
});

const ChannelState = record({ available: flag, reason: optional(text) });

/**
 * Takes in all fields of the audience options, so that one answer serves both the picker of groups
 * and the form.
 */
const ComposeOptions = record({
  ...AudienceOptions.fields,
  channels: record({ email: ChannelState, sms: ChannelState }),
  replyTo: optional(text),
  smsCountries: list(text),
  smsMaxLength: numberOr(1000),
});
export type ComposeOptions = Infer<typeof ComposeOptions>;

/**
 * The people may be fewer than the total, as peopleTruncated tells; the counts must be read from
 * their own fields, not from the length of the list.
 */
export const RecipientPreview = record({
  count: number,
  emailCount: number,
  smsCount: number,
  overLimit: flag,
  maxRecipients: number,
  noContactCount: number,
  smsBlockedCount: number,
  smsOptedOutCount: number,
  people: list(record({ key: text, name: text, email: flag, sms: flag, smsOptedOut: flag, smsBlocked: flag })),
  peopleTruncated: flag,
  total: number,
  /** By placeholder, how many have a value for it. */
  mergeCoverage: dictionary(number),
  /** Goes back with the message, so that it goes to nobody whom the sender hasn't seen. */
  audienceMark: optional(text),
});
export type RecipientPreview = Infer<typeof RecipientPreview>;

/**
 * Serves as the address and, through keyOfPath, as the start of the list's and the preview's keys.
 */
export const messagesPath = (eventId: string) => `event/${eventId}/messages`;

export const messageListQuery = (eventId: string) =>
  infiniteQueryOptions({
    queryKey: [...keyOfPath(messagesPath(eventId)), "list"],
    initialPageParam: 1,
    // Passing the signal on lets React Query abort the request when it is cancelled.
    async queryFn({ pageParam: page, signal }) {
      return readAnswer(MessageListPage, await apiClient.get(messagesPath(eventId), { params: { page }, signal }));
    },
    // Pages count from 1, so with two loaded and more to come the next is 3. Undefined tells React
    // Query that there is none, which hides the button for more.
    getNextPageParam: ({ hasMore }, pages) => (hasMore ? pages.length + 1 : undefined),
    // Until everybody has got what was sent last, or hasn't.
    refetchInterval: (query) =>
      looksAgainAfter(query) ||
      (query.state.data?.pages[0]?.messages.some(({ delivery }) => delivery.waiting) ? 5000 : false),
  });

export const messageQuery = (eventId: string, messageId: string) =>
  recordQuery({ path: `${messagesPath(eventId)}/${encodeURIComponent(messageId)}`, of: MessageDetail });

/**
 * The key goes in unencoded, so that one such as crew/1 keeps its slash and makes two parts of the
 * path; a message's id is encoded above.
 */
export const personMessagesQuery = (eventId: string, personKey: string) =>
  recordQuery({ path: `${messagesPath(eventId)}/people/${personKey}`, of: PersonMessages });

export const composeOptionsQuery = (eventId: string) =>
  recordQuery({ path: `${messagesPath(eventId)}/options`, of: ComposeOptions });

/** Counts the people anew each time that something is chosen; the last figures stay meanwhile. */
export const previewQuery = (eventId: string, request: object, isWanted: boolean) =>
  queryOptions({
    queryKey: [...keyOfPath(messagesPath(eventId)), "preview", request],
    enabled: isWanted,
    // Whoever reads that somebody has no address adds it, and comes back.
    staleTime: 0,
    placeholderData: keepPreviousData,
    // The selection travels as the body and is part of the key as well, so a changed one is a new
    // query.
    async queryFn({ signal }) {
      return readAnswer(
        RecipientPreview,
        await apiClient.post(`${messagesPath(eventId)}/preview`, request, { signal }),
      );
    },
  });

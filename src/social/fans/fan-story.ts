/*
 * Turns a loosely typed fan story answer into a `FanStory`, and builds the addresses and amounts
 * shown from it. `readFanStory` first refuses answers that are wrong as a whole, then parses the
 * rest with the field readers declared above it, where a bad part is emptied, nulled or dropped
 * instead of failing the story. `storyAddress` and `storyMoney` work on the parsed parts
 * afterwards.
 */
import { onlyTrue } from "@/kernel/api/fallback-fields";
import { isObject, readList, readRecord, readText, toPositiveSafeInteger } from "@/kernel/api/loose-values";
import { dictionary, field, list, number, optional, parse, record, text, UnreadableAnswer } from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import type { Format } from "@/kernel/format/useFormat";
import { toWebAddress } from "@/kit/values/web-address";

/**
 * Each kind is also the prefix that an item's id must carry, as in `order:1`.
 */
const STORY_KINDS = ["comment", "message", "mention", "campaign", "order", "check_in"] as const;
export type StoryKind = (typeof STORY_KINDS)[number];

/**
 * An answer with more items than this is refused, not shortened.
 */
const MAX_ITEMS = 50;

/**
 * Text beyond the length is cut off, and a value that can't be read as text becomes "".
 */
const upTo = (length: number) => field((value) => (readText(value) ?? "").slice(0, length));
const pictureAddress = field((value) => toWebAddress(readText(value)) ?? "");
const positiveId = field((value) => toPositiveSafeInteger(value));

/** Where each section's things are found, by these ids. */
const ADDRESSES = {
  comments: {
    names: ["account_id", "comment_id"],
    // The ids arrive in the order of `names`, so the two lists must be kept in step.
    to: (brand: string, [account, comment]: number[]) =>
      `${brand}/social/comments?account_id=${account}&comment_id=${comment}`,
  },
  inbox: {
    names: ["thread_id"],
    to: (brand: string, [thread]: number[]) => `${brand}/social/inbox?thread_id=${thread}`,
  },
  campaigns: {
    names: ["campaign_id"],
    to: (brand: string, [campaign]: number[]) => `${brand}/social/campaigns?campaign_id=${campaign}`,
  },
  order: {
    names: ["event_id", "order_id"],
    // Orders are addressed by event, so the brand's path isn't used.
    to: (_: string, [event, order]: number[]) => `/event/${event}/orders/all/${order}`,
  },
};
type StorySection = keyof typeof ADDRESSES;

/**
 * A destination counts only if its section is a key of `ADDRESSES` and each id named there is a
 * positive integer; one bad id refuses the whole. Section "comments" with `account_id` 1 and
 * `comment_id` 4 gives ids `[1, 4]`. Comparing with the listed keys keeps inherited names such as
 * "toString" from matching.
 */
const Destination = field((value) => {
  const { section, filters } = readRecord(value);
  const known = Object.keys(ADDRESSES).find((name) => name === section) as StorySection | undefined;
  const ids = known && ADDRESSES[known].names.map((name) => toPositiveSafeInteger(readRecord(filters)[name]));
  if (!known || ids?.includes(null)) throw new UnreadableAnswer("Unknown destination");
  return { section: known, ids: ids as number[] };
});
export type StoryDestination = Infer<typeof Destination>;

/**
 * For brand 10 and ids `[1, 4]` in comments this gives
 * `/brand/10/social/comments?account_id=1&comment_id=4`, with `&include_hidden=1` added for a
 * hidden comment. The flag presupposes an address that already has a query, which the one for
 * orders doesn't.
 */
export function storyAddress(brandId: string, { section, ids }: StoryDestination, isHiddenComment = false): string {
  const address = ADDRESSES[section].to(`/brand/${brandId}`, ids);
  return isHiddenComment ? `${address}&include_hidden=1` : address;
}

const StoryEvent = record({ name: text, startsAt: upTo(64), venueName: text });

const SentItem = record({
  id: text,
  kind: text,
  occurredAt: upTo(64),
  replyUntil: upTo(64),
  state: text,
  stateBasis: text,
  identityBasis: text,
  direction: text,
  sentiment: text,
  relationship: text,
  excerpt: text,
  event: optional(StoryEvent),
  money: optional(record({ netMinor: text, grossMinor: text, currency: text })),
  destination: optional(Destination),
  /** These two come with a conversation's fan. */
  ticketCount: optional(number),
  post: optional(record({ thumbnailUrl: pictureAddress, captionExcerpt: text })),
});

/** Something that happened between a fan and the brand. */
export const StoryItem = field((value) => {
  const item = parse(SentItem, value);
  // Looking the kind up narrows it from text to `StoryKind` for the returned item.
  const kind = STORY_KINDS.find((each) => each === item.kind);
  // Throwing here costs only this item: the list that holds it leaves it out and keeps the others.
  if (!kind || item.id.length > 256 || !item.id.startsWith(`${kind}:`))
    throw new UnreadableAnswer("Unknown story item");
  return { ...item, kind };
});
export type StoryItem = Infer<typeof StoryItem>;

/** Whether the fan is known to be one of the brand's customers. */
export const StoryIdentity = field((value) => {
  const { state, customerId, displayName } = parse(
    record({ state: text, customerId: positiveId, displayName: upTo(300) }),
    value,
  );
  // An unlinked fan never carries a customer, whatever else was sent. "linked" holds only with a
  // usable customer id; anything else, unknown states included, falls through to `not_permitted`
  // without id or name.
  if (state === "unlinked") return { state, customerId: null, displayName: "" } as const;
  if (state === "linked" && customerId) return { state, customerId, displayName } as const;
  return { state: "not_permitted", customerId: null, displayName: "" } as const;
});
export type StoryIdentity = Infer<typeof StoryIdentity>;

/**
 * Keeps names that start with a lower-case letter and go on with lower-case letters, digits or
 * underscores, up to 64 characters, then takes the first 20 of those.
 */
export const ActionNames = field((value) =>
  readList(value)
    .filter((name) => typeof name === "string" && /^[a-z][a-z\d_]{0,63}$/.test(name))
    .slice(0, 20),
);

/**
 * Fields are named in camel case here, while the answer sends them in snake case, such as
 * `available_actions`.
 */
const SentStory = record({
  generatedAt: upTo(64),
  fan: record({
    socialUserId: number,
    platform: upTo(64),
    username: upTo(300),
    name: upTo(300),
    profilePictureUrl: pictureAddress,
    isVerified: onlyTrue,
    firstSeenAt: upTo(64),
    lastActiveAt: upTo(64),
  }),
  identity: StoryIdentity,
  availability: dictionary(text),
  whatMattersNow: record({
    kind: text,
    occurredAt: upTo(64),
    replyUntil: upTo(64),
    event: optional(StoryEvent),
    destination: optional(Destination),
  }),
  story: record({ items: list(StoryItem), nextCursor: text, hasMore: onlyTrue }),
  availableActions: ActionNames,
});
export type FanStory = Infer<typeof SentStory>;

/**
 * The checks run on the raw answer before it is parsed, because parsing is lenient and would hide
 * what they look for. Without a `fanId` an answer about any fan with a valid id is accepted.
 */
export function readFanStory(answer: unknown, fanId?: number): FanStory {
  const { fan, schema_version, story } = readRecord(answer);
  if (!isObject(answer) || !isObject(fan)) throw new UnreadableAnswer("Invalid fan story response");
  if (schema_version !== 1) throw new UnreadableAnswer("Unsupported fan story schema version");
  const id = toPositiveSafeInteger(fan.social_user_id);
  if (!id || (fanId !== undefined && id !== fanId))
    throw new UnreadableAnswer("Fan story response did not match the requested fan");
  // Counted before parsing, which drops unreadable items: 51 sent items are refused even if fewer
  // would remain.
  if (readList(readRecord(story).items).length > MAX_ITEMS)
    throw new UnreadableAnswer("Fan story page exceeded the supported size");
  const read = parse(SentStory, answer);
  // More can be fetched only with a cursor, so `hasMore` needs both.
  return { ...read, story: { ...read.story, hasMore: read.story.hasMore && !!read.story.nextCursor } };
}

/** All that is read of single fans lies below this path. */
export const fansPath = (brandId: string) => `brand/${brandId}/social/users`;
export const fanPath = (brandId: string, fanId: number) => `${fansPath(brandId)}/${fanId}`;

/** What an order was worth to the brand, or what its buyer paid; "" where that can't be read. */
export function storyMoney(money: StoryItem["money"], format: Format, kind: "net" | "gross" = "net"): string {
  // An empty net amount falls back to the gross one, but "0" is a non-empty string and stays.
  // Asking for "gross" skips the net amount.
  const amount = (kind === "net" && money?.netMinor) || money?.grossMinor;
  // Only whole minor units and a code of three capitals are accepted, so "5.5" or "gbp" gives "".
  // The amount is tested first because `money` is sure to exist only once there is one.
  if (!amount || !/^-?\d+$/.test(amount) || !/^[A-Z]{3}$/.test(money!.currency)) return "";
  return format.money(Number(amount), money!.currency);
}

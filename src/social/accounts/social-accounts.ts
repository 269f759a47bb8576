/*
 * Decides whether what the server sent is a whole social account, turns it into a typed one, and
 * derives the labels, colours and abilities that screens show for it. A raw value is first checked
 * under its snake_case names, then parsed, and last given a full set of capability flags. The
 * query of a brand's accounts runs each entry through that path. The helpers after it work on
 * accounts already read, and the token health maps are all drawn from one table.
 */
import { useQuery } from "@tanstack/react-query";
import type { TFunction } from "i18next";
import { anyRecord } from "@/kernel/api/fallback-fields";
import { isObject, readRecord } from "@/kernel/api/loose-values";
import {
  field,
  flag,
  number,
  oneOf,
  optional,
  parse,
  record,
  text,
  UnreadableAnswer,
  type Infer,
} from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { BadgeVariant } from "@/kit/badges/Badge";
import { statusColors } from "@/kit/badges/StatusDot";

/**
 * The word lists serve twice: the types are derived from them, and the checks and the parser
 * compare against them while running. A word added here is therefore accepted in all these places
 * at once.
 */
const SOCIAL_PLATFORMS = ["instagram", "facebook", "tiktok"] as const;
export type SocialPlatform = (typeof SOCIAL_PLATFORMS)[number];

const CONNECTION_MODES = ["instagram_direct", "facebook_linked", "facebook_page", "tiktok_business"] as const;
const SCOPE_TYPES = ["brand", "event", "venue", "series"] as const;
export const ACCOUNT_STATUSES = ["active", "token_expired", "revoked", "disconnected"] as const;
/**
 * Health has a word that the status lacks, `expiring_soon`, and says "ok" where the status says
 * "active". `connectedOf` goes by the status, so an active account whose token expires soon still
 * counts as connected.
 */
const TOKEN_HEALTHS = ["ok", "expiring_soon", "token_expired", "revoked", "disconnected"] as const;
const AUTO_REPLY_MODES = ["off", "draft", "auto"] as const;

/** What an account stands for. */
export type SocialScopeType = (typeof SCOPE_TYPES)[number];
type TokenHealth = (typeof TOKEN_HEALTHS)[number];
export type AutoReplyMode = (typeof AUTO_REPLY_MODES)[number];

const isOneOf = (words: readonly string[], value: unknown) => words.some((word) => word === value);
/**
 * Numeric text such as "101" passes too. Null becomes 0 and undefined becomes NaN, and neither is
 * above 0.
 */
const isId = (value: unknown) => Number(value) > 0;
/**
 * Undefined fails here, so a field that may be null must still be present.
 */
const isIdOrNull = (value: unknown) => value === null || isId(value);

/** The networks on which an account can do this, unless the account itself says otherwise. */
const CAPABLE = {
  publishing: "instagram facebook",
  comments: "instagram facebook",
  commentModeration: "instagram facebook",
  privateReply: "instagram facebook",
  directMessages: "instagram facebook",
  dmReactions: "instagram",
  insights: "instagram facebook",
  stories: "instagram",
  audienceDemographics: "instagram facebook",
  socialGraph: "instagram facebook",
  hashtagSearch: "",
  businessDiscovery: "",
  mentions: "facebook",
  followerPresale: "instagram",
};
type SocialCapability = keyof typeof CAPABLE;
export type SocialCapabilities = Record<SocialCapability, boolean>;

/**
 * `directMessages` becomes `direct_messages`, the form in which the server names a capability.
 */
const wireName = (name: string) => name.replaceAll(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);

/**
 * Gives a flag for every name in `CAPABLE`, whatever was sent. The account's own word goes first
 * and the network's usual one fills the gaps, so `{ messaging: true }` on TikTok yields
 * `directMessages` true and `comments` false.
 */
export function socialAccountCapabilities(sent: unknown, platform: string = "instagram"): SocialCapabilities {
  const given = readRecord(sent);
  const valueOf = (name: string, networks: string) => {
    // `??` passes over null and undefined but keeps false. With `direct_messages: false` and
    // `messaging: true` the answer is therefore false; `messaging` counts only where the
    // newer-looking key says nothing.
    const own = given[wireName(name)] ?? (name === "directMessages" ? given.messaging : undefined);
    return own === undefined || own === null ? networks.split(" ").includes(platform) : !!own;
  };
  const flags = Object.entries(CAPABLE).map(([name, networks]) => [name, valueOf(name, networks)]);
  return Object.fromEntries(flags) as SocialCapabilities;
}

/**
 * Reads the raw record, before any renaming or defaults, and answers false at the first field that
 * doesn't fit. It never throws for a wrong field; `readSocialAccount` relies on it to refuse an
 * account before parsing.
 */
export function isSocialAccountRecord(value: unknown): boolean {
  const sent = readRecord(value);
  const inbox = readRecord(sent.inbox_settings);
  // Pairs each scope with the id it needs. For scope "event", `event_id` must be a real id, while
  // the other two may be null; a "brand" scope matches none of the three, so all of them may be
  // null.
  const represented = { event: sent.event_id, venue: sent.venue_id, series: sent.series_id };
  return (
    [sent.id, sent.brand_id].every(isId) &&
    isOneOf(SOCIAL_PLATFORMS, sent.platform) &&
    isOneOf(CONNECTION_MODES, sent.connection_mode) &&
    isOneOf(SCOPE_TYPES, sent.scope_type) &&
    Object.entries(represented).every(([scope, id]) => (scope === sent.scope_type ? isId(id) : isIdOrNull(id))) &&
    isOneOf(ACCOUNT_STATUSES, sent.status) &&
    isOneOf(TOKEN_HEALTHS, sent.token_health) &&
    Number.isInteger(sent.lock_version) &&
    Number(sent.lock_version) >= 1 &&
    isObject(sent.capabilities) &&
    Object.values(sent.capabilities).every((able) => typeof able === "boolean") &&
    typeof inbox.bridge_enabled === "boolean" &&
    isOneOf(AUTO_REPLY_MODES, inbox.auto_reply_mode) &&
    [inbox.event_id_hint, inbox.concierge_widget_id].every(isIdOrNull) &&
    typeof sent.requires_approval === "boolean"
  );
}

/**
 * `capabilities` stays a loose record here because `socialAccountCapabilities` looks its entries
 * up by their snake_case names, and needs to tell a missing one from a false one.
 */
const Sent = record({
  id: number,
  brandId: number,
  platform: oneOf(...SOCIAL_PLATFORMS),
  connectionMode: oneOf(...CONNECTION_MODES),
  scopeType: oneOf(...SCOPE_TYPES),
  eventId: optional(number),
  venueId: optional(number),
  seriesId: optional(number),
  status: oneOf(...ACCOUNT_STATUSES),
  tokenHealth: oneOf(...TOKEN_HEALTHS),
  lockVersion: number,
  username: text,
  displayName: text,
  profilePictureUrl: text,
  followersCount: optional(number),
  lastSyncedAt: text,
  inboxSettings: record({
    bridgeEnabled: flag,
    autoReplyMode: oneOf(...AUTO_REPLY_MODES),
    eventIdHint: optional(number),
    conciergeWidgetId: optional(number),
  }),
  requiresApproval: flag,
  capabilities: anyRecord,
});

/** An account on a network that the brand has connected. */
export type SocialAccount = Omit<Infer<typeof Sent>, "capabilities"> & { capabilities: SocialCapabilities };

/**
 * The check has to come before `parse`, which puts defaults in place of values it can't read; a
 * broken account would otherwise pass for a real one. The loose capabilities are then replaced by
 * the full set for the account's own network.
 */
export function readSocialAccount(value: unknown): SocialAccount | null {
  if (!isSocialAccountRecord(value)) return null;
  const account = parse(Sent, value);
  return { ...account, capabilities: socialAccountCapabilities(account.capabilities, account.platform) };
}

export const accountsPath = (brandId: string) => `brand/${brandId}/social/accounts`;

/**
 * Turns the null of `readSocialAccount` into a thrown error, which is how a field tells the list
 * that this entry can't be read.
 */
const Account = field((value) => {
  const account = readSocialAccount(value);
  if (!account) throw new UnreadableAnswer("This isn't a whole account.");
  return account;
});

/** What isn't a whole account is left out. */
export const socialAccountsQuery = (brandId: string) => listQuery({ path: accountsPath(brandId), of: Account });

export const useSocialAccounts = (brandId: string) => useQuery(socialAccountsQuery(brandId));

/** Those that can still send something. */
export const connectedOf = <Account extends Pick<SocialAccount, "status">>(accounts: readonly Account[]): Account[] =>
  accounts.filter(({ status }) => status === "active");

type Able = { platform: string; capabilities?: Partial<SocialCapabilities> | null };

/**
 * With capabilities given, each wanted one must be exactly true, and an empty wish list passes on
 * any network. Without them `wanted` isn't looked at: Instagram and Facebook pass, and others
 * fail.
 */
export const accountHasCapabilities = (
  { platform, capabilities }: Able,
  wanted: readonly SocialCapability[],
): boolean =>
  capabilities
    ? wanted.every((name) => capabilities[name] === true)
    : platform === "instagram" || platform === "facebook";

export const filterAccountsByCapabilities = <Account extends Able>(
  accounts: readonly Account[],
  wanted: readonly SocialCapability[],
): Account[] => accounts.filter((account) => accountHasCapabilities(account, wanted));

/** The key of a network's name in the `social` catalogue. */
export const platformKey = (platform: string) =>
  `platform.${SOCIAL_PLATFORMS.some((each) => each === platform) ? platform : "other"}`;

/** An account, as far as its name goes. */
export interface NamedAccount {
  platform: string;
  username?: string | null;
  displayName?: string | null;
}

/** "@lanternhall", or the name of an account without a user name; `t` is that of the `social` catalogue. */
export const shortAccountName = ({ platform, username, displayName }: NamedAccount, t: TFunction<"social">): string =>
  username ? `@${username}` : displayName || t(platformKey(platform));

/** "Lantern Hall (@lanternhall) · Instagram"; `t` is that of the `social` catalogue. */
export function socialAccountOptionLabel(
  { platform, username, displayName }: NamedAccount,
  t: TFunction<"social">,
): string {
  // Without a user name this is empty, so the display name stands alone. With neither, only the
  // network's name is left, and the filter below keeps a separator from appearing before it.
  const handle = username && `@${username}`;
  const name = displayName && handle ? `${displayName} (${handle})` : displayName || handle;
  return [name, t(platformKey(platform))].filter(Boolean).join(" · ");
}

/** How each state of an account's sign-in shows; its text stands in the `socialAccounts` catalogue. */
const HEALTH: Record<TokenHealth, { label: string; badge: BadgeVariant; dot: string; reconnect?: true }> = {
  ok: { label: "connected", badge: "success", dot: statusColors.healthy },
  expiring_soon: { label: "reconnectSoon", badge: "pending", dot: statusColors.waiting },
  token_expired: { label: "needsReconnecting", badge: "pending", dot: statusColors.attention, reconnect: true },
  revoked: { label: "needsReconnecting", badge: "pending", dot: statusColors.attention, reconnect: true },
  disconnected: { label: "disconnected", badge: "silver", dot: statusColors.inert, reconnect: true },
};

/**
 * Builds a lookup by health from one column of `HEALTH`. `Object.fromEntries` forgets which keys
 * it was given; the cast holds because the table's type demands an entry for every health.
 */
const healthMap = <Value>(valueOf: (health: (typeof HEALTH)[TokenHealth]) => Value) =>
  Object.fromEntries(Object.entries(HEALTH).map(([name, health]) => [name, valueOf(health)])) as Record<
    TokenHealth,
    Value
  >;

export const TOKEN_HEALTH_LABEL_KEYS = healthMap(({ label }) => `health.${label}`);
export const TOKEN_HEALTH_TONES = healthMap(({ badge }) => badge);
export const TOKEN_HEALTH_COLORS = healthMap(({ dot }) => dot);
/**
 * Wider than `tokenHealthNeedsReconnect`: for `expiring_soon` this is true and that one false,
 * since the sign-in still works but won't for long.
 */
export const tokenHealthNeedsAttention = (health: TokenHealth): boolean => health !== "ok";
export const tokenHealthNeedsReconnect = (health: TokenHealth): boolean => !!HEALTH[health].reconnect;

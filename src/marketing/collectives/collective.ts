/*
 * Describes the data of collectives as the API gives it, and holds the queries and small rules
 * that the screens share. Each `record` is both the reader for an answer and the source of the
 * type of the same name. The query builders pair such a reader with a path made by
 * `collectivePath`, and the functions at the end turn parsed records into names, rights and
 * sentences.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import {
  amount,
  id,
  list,
  moment,
  number,
  oneOf,
  optional,
  record,
  text,
  version,
  type Infer,
} from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";

/**
 * `as const` keeps the exact strings, from which the type is derived, so a role added here also
 * joins the type. `historySentence` uses the list as well, to know which roles have a translation.
 */
export const COLLECTIVE_ROLES = ["collective_owner", "collective_admin", "collective_member"] as const;
export type CollectiveRole = (typeof COLLECTIVE_ROLES)[number];
const role = oneOf("collective_member", ...COLLECTIVE_ROLES);

export const HOST_TYPES = ["event", "brand", "tour"] as const;
export type HostType = (typeof HOST_TYPES)[number];

export const COMMISSION_TYPES = ["none", "percentage", "flat_per_ticket", "flat_per_order"] as const;

/** `role` is the viewer's own. */
export const Collective = record({
  id,
  name: text,
  purpose: text,
  description: text,
  inviteCode: text,
  role,
  memberCount: number,
});
/**
 * Shares its name with the constant above: one is the type, the other the reader that exists at
 * run time. An `import type` brings in only the first.
 */
export type Collective = Infer<typeof Collective>;

const CollectiveMember = record({
  id,
  role,
  version,
  firstName: text,
  lastName: text,
  email: text,
  status: textOr("active"),
});
export type CollectiveMember = Infer<typeof CollectiveMember>;

const CollectiveHistoryEntry = record({
  id,
  eventType: text,
  memberName: text,
  email: text,
  actorName: text,
  fromRole: text,
  toRole: text,
  createdAt: moment,
});
type CollectiveHistoryEntry = Infer<typeof CollectiveHistoryEntry>;

/**
 * Spread into the member rows and wrapped as a record for the totals, so both have the same four
 * fields.
 */
const sales = { ticketsSold: number, grossRevenue: amount, commissionOwed: amount, currency: text };

const Engagement = record({
  id,
  status: textOr("pending"),
  initiatedBy: oneOf("collective", "host"),
  collectiveName: text,
  hostName: text,
  shopProductId: text,
  shopManufacturerId: text,
  shopTourId: text,
  commissionType: oneOf(...COMMISSION_TYPES),
  /** Percent, or whole units of the currency. */
  commissionValue: optional(number),
  commissionBase: oneOf("net", "gross"),
  currency: text,
  /** The viewer's own, as a member. */
  promoterLink: text,
  /** For the host. */
  aggregate: optional(record(sales)),
});
export type Engagement = Infer<typeof Engagement>;

/**
 * The aggregate may be missing while the engagement is there, so readers of the totals must allow
 * for undefined.
 */
const CollectiveDeploymentReport = record({
  engagement: Engagement,
  report: record({
    aggregate: optional(record(sales)),
    members: list(record({ collectiveMemberId: text, name: text, ...sales })),
  }),
});
export type CollectiveDeploymentReport = Infer<typeof CollectiveDeploymentReport>;

/**
 * Relative to the API's base. The id is encoded because it comes from the page's address, where a
 * slash would otherwise change the path.
 */
export const collectivePath = (collectiveId: string) => `collectives/${encodeURIComponent(collectiveId)}`;

export const collectivesQuery = () => listQuery({ path: "collectives", of: Collective });
export const collectiveQuery = (id: string) => recordQuery({ path: collectivePath(id), of: Collective });
export const membersQuery = (id: string) => listQuery({ path: `${collectivePath(id)}/members`, of: CollectiveMember });
export const historyQuery = (id: string) =>
  listQuery({ path: `${collectivePath(id)}/history`, of: CollectiveHistoryEntry });
export const salesQuery = (id: string) =>
  listQuery({ path: `${collectivePath(id)}/sales`, of: CollectiveDeploymentReport });

/** A collective and its host each see the engagements under a path of their own. */
export const engagementsQuery = (path: string) => ({ ...listQuery({ path, of: Engagement }), staleTime: 0 });

/**
 * True for any role but the plain member, so a role added later counts as managing until this is
 * changed.
 */
export const managesCollective = ({ role }: Collective): boolean => role !== "collective_member";

/**
 * `trim` covers a missing half: an empty first name with "Byron" gives "Byron". With both empty
 * only a space is left, which trims to nothing and lets the email take over.
 */
export const displayNameOf = ({ firstName, lastName, email }: CollectiveMember): string =>
  `${firstName} ${lastName}`.trim() || email;

export function hostNameOf(
  engagement: Pick<Engagement, "hostName" | "shopProductId" | "shopManufacturerId" | "shopTourId">,
): string {
  // The first filled id wins, in this order. Without a host name, a product id of 42 shows as
  // "#42", and with no id at all a dash is left.
  const hostId = engagement.shopProductId || engagement.shopManufacturerId || engagement.shopTourId;
  return engagement.hostName || (hostId ? `#${hostId}` : "—");
}

/**
 * A Map and not a plain object, because the event type comes from outside: an unlisted one gives
 * undefined, never an inherited property.
 */
const SENTENCES = new Map([
  ["invited", "history.invited"],
  ["joined", "history.joined"],
  ["rejoined", "history.rejoined"],
  ["role_changed", "history.roleChanged"],
  ["removed", "history.removed"],
]);

export function historySentence(
  entry: CollectiveHistoryEntry,
  t: (key: string, values?: Record<string, string>) => string,
): string {
  // Falls from the name to the email and then to a general word, so a sentence doesn't have a gap
  // in it.
  const member = entry.memberName || entry.email || t("history.someoneMember");
  const actor = entry.actorName || t("history.someone");
  // A role outside the list is shown as it came, since it has no title to look up.
  const roleText = (name: string) => (COLLECTIVE_ROLES.some((one) => one === name) ? t(`roles.${name}.title`) : name);
  const [from, to] = [roleText(entry.fromRole), roleText(entry.toRole)];
  const key = SENTENCES.get(entry.eventType);
  // The values are passed to each sentence, which uses what it needs; `role` repeats `to` for
  // those that mention one role. A change from member to administrator fills `from` and `to` with
  // the translated titles. An event type without a sentence shows only the member.
  return key ? t(key, { actor, member, role: to, from, to }) : member;
}

import type { AdditionalItem, Member, Membership, MembershipValues, Visit } from "./memberships";

/** The stored values, each with the key of its text. */
export const ITEM_TYPES: Record<string, string> = {
  ticket: "ticket",
  "digital-item": "digitalItem",
  "physical-item": "physicalItem",
  "experiential-item": "experientialItem",
  miscellaneous: "miscellaneous",
};

/** For a type that has no text of its own. */
export const itemTypeText = (type: string): string =>
  type.replace("-", " ").replace(/^./, (first) => first.toUpperCase());

export const numbered = (items: AdditionalItem[]): AdditionalItem[] =>
  items.map((item, index) => ({ ...item, sortOrder: index + 1 }));

export const NEW_MEMBERSHIP: MembershipValues = {
  name: "",
  description: "",
  imageUrl: "",
  faceValue: null,
  duration: 12,
  base: [],
  guests: [],
  additionalItems: [],
  version: null,
};

export const toMembershipValues = ({ id: _id, price: _price, ...values }: Membership): MembershipValues => ({
  ...values,
  additionalItems: numbered(values.additionalItems.toSorted((one, other) => one.sortOrder - other.sortOrder)),
});

type Made = Pick<Visit, "ticketIds" | "collected"> & { updatedAt?: string };

/** Whoever takes back all that a visit was recorded with takes back the visit. */
export const standingVisits = <Each extends Made>(visits: readonly Each[]): Each[] =>
  visits.filter(
    ({ updatedAt, ticketIds, collected }) =>
      !updatedAt || ticketIds.length > 0 || Object.values(collected).some((count) => count > 0),
  );

const collectedOf = (visits: Visit[], itemId: string): number =>
  visits.reduce((sum, { collected }) => sum + (collected[itemId] ?? 0), 0);

/** What a visit may take: all that the member's other visits have left. */
export function leftFor({ tickets, items, visits }: Member, visit?: Visit) {
  const others = visits.filter(({ id }) => id !== visit?.id);
  return {
    tickets: tickets.filter(({ id }) => !others.some(({ ticketIds }) => ticketIds.includes(id))),
    items: items.map((item) => ({ ...item, left: Math.max(0, item.quantity - collectedOf(others, item.id)) })),
  };
}

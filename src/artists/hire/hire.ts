// The event's three lists of what it hires and buys: the items, who needs them, and who supplies them.
import { textOr } from "@/kernel/api/fallback-fields";
import {
  field,
  flag,
  id,
  list,
  number,
  oneOf,
  optional,
  parse,
  record,
  text,
  whereSent,
  type Infer,
} from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { compareNames } from "@/kit/values/compare-names";
import { groupBy } from "@/kit/values/group-by";
import { hireListsFollow } from "./hire-summary";

/** What the event hires for itself, what it hires for the acts, and what is bought for them. */
export const HIRE_LISTS = ["production", "backline", "hospitality"] as const;
export type HireListKey = (typeof HIRE_LISTS)[number];

/** In the order in which they follow one another. */
export const HIRE_STATUSES = ["needed", "ordered", "confirmed", "arrived", "returned", "cancelled"];
export const SHOPPING_STATUSES = ["needed", "ordered", "confirmed", "bought", "delivered", "cancelled"];

const Named = record({ id, name: text });

/** The text of a rider behind a need. */
const HireLineSource = record({
  /** "advance" for a field of an act's sheet. */
  kind: text,
  advanceId: optional(id),
  sectionKey: text,
  field: text,
});
export type HireLineSource = Infer<typeof HireLineSource>;

/** Why an item is on a list. */
const HireNeed = record({
  id,
  lineId: id,
  quantity: number,
  act: optional(Named),
  /** None for the whole site. */
  stageId: optional(id),
  days: list(text),
  /** Others can use it on other days. */
  shared: flag,
  dressingRoom: optional(text),
  source: optional(HireLineSource),
  /** What the act's rider says since somebody last decided; 0 where it no longer asks for the item. */
  riderChange: optional(record({ quantity: number })),
  version: number,
});
export type HireNeed = Infer<typeof HireNeed>;

const SentHireLine = record({
  id,
  list: textOr("production"),
  name: text,
  /** How many to hire or buy. */
  quantity: number,
  /** How many on each day. */
  basis: list(record({ day: text, quantity: number })),
  category: text,
  supplier: optional(Named),
  status: textOr("needed"),
  period: optional(record({ startsOn: text, endsOn: text, days: number })),
  /** Set by hand, where the period isn't what the needs come to. */
  startsOn: text,
  endsOn: text,
  notes: text,
  /** For one, for the whole time. */
  unitCents: optional(number),
  costCents: optional(number),
  currency: text,
  needs: list(HireNeed),
  /** How many aren't ordered yet. */
  toOrder: optional(number),
  /** How many should arrive: what the supplier has promised, else what is needed. */
  expected: optional(number),
  /** Null until they are counted. */
  arrived: optional(number),
  returned: number,
  stillOut: optional(number),
  damaged: number,
  /** Off the list; it can come back. */
  removed: flag,
  version: number,
});

export const HireLine = field((value) => {
  const line = parse(SentHireLine, value);
  return { ...line, expected: line.expected ?? line.quantity };
});
export type HireLine = Infer<typeof HireLine>;

export const HireSupplier = record({
  id,
  name: text,
  email: text,
  /** On the event's clock. */
  deliveryAt: text,
  collectionAt: text,
  /** The outside team that they are. */
  organisationId: optional(id),
  /** How things stand with each list of which they supply something. */
  lists: list(
    record({
      list: text,
      items: optional(number),
      toOrder: optional(number),
      /** Null until they were sent it. */
      ...whereSent({ sentAt: optional(text) }),
      changes: list(record({ kind: text, name: text, quantity: number, before: optional(number) })),
      orders: list(record({ id, poNumber: text, status: text })),
    }),
  ),
  version: number,
});
export type HireSupplier = Infer<typeof HireSupplier>;

export const HirePackage = record({
  id,
  name: text,
  items: list(record({ list: text, name: text, quantity: number })),
  version: number,
});
/** Items that several acts need alike. */
export type HirePackage = Infer<typeof HirePackage>;

const HireSettings = record({ bufferBeforeDays: optional(number), bufferAfterDays: optional(number), version: number });
export type HireSettings = Infer<typeof HireSettings>;

const HireLists = record({
  /** In which its items are priced. */
  currency: text,
  settings: HireSettings,
  lines: list(HireLine),
  suppliers: list(HireSupplier),
  packages: list(HirePackage),
});
export type HireLists = Infer<typeof HireLists>;

export const hireListsPath = (eventId: string): string => `event/${eventId}/hire-lists`;
export const hireGoodsPath = (eventId: string): string => `event/${eventId}/hire-goods`;

export const hireListsQuery = (eventId: string) => ({
  ...recordQuery({ path: hireListsPath(eventId), of: HireLists }),
  meta: { follows: hireListsFollow },
});

const GoodsCount = record({
  id,
  /** "arrived", or "returned" for what has gone back. */
  direction: text,
  quantity: number,
  damaged: number,
  note: text,
  /** Of the dialog in which it was entered. */
  requestKey: text,
  at: text,
  by: text,
});
export type GoodsCount = Infer<typeof GoodsCount>;

const HireLineRecord = record({
  history: list(record({ at: text, kind: text, actorKind: text, actorName: text })),
  counts: list(GoodsCount),
});

/** What has happened to an item, and how its goods were counted. */
export const hireLineRecordQuery = (eventId: string, lineId: string) => ({
  ...recordQuery({ path: `${hireListsPath(eventId)}/lines/${lineId}/record`, of: HireLineRecord }),
  meta: { follows: hireListsFollow },
});

const SupplierReply = record({
  id,
  supplier: Named,
  line: Named,
  /** How many they can bring. */
  quantity: number,
  unitCents: optional(number),
  currency: text,
  note: text,
});
export type SupplierReply = Infer<typeof SupplierReply>;

const SupplierQuote = record({
  id,
  supplier: Named,
  list: text,
  filename: text,
  url: text,
  status: oneOf("new", "reading", "read", "unreadable"),
  /** How many items have their price from it. */
  prices: number,
});
export type SupplierQuote = Infer<typeof SupplierQuote>;

const HireGoods = record({ replies: list(SupplierReply), quotes: list(SupplierQuote) });

/** What the suppliers have answered. */
export const hireGoodsQuery = (eventId: string) => ({
  ...recordQuery({ path: hireGoodsPath(eventId), of: HireGoods }),
  meta: { follows: ["hire_reply", "hire_quote"] },
});

export const needsReview = ({ needs }: Pick<HireLine, "needs">): boolean =>
  needs.some(({ riderChange }) => riderChange);

export const hasNoPrice = ({ unitCents, status }: Pick<HireLine, "unitCents" | "status">): boolean =>
  unitCents === null && status !== "cancelled";

/** Its supplier counts on bringing it, or will once an order that was made is sent. */
export const isPromised = ({ status, toOrder }: Pick<HireLine, "status" | "toOrder">): boolean =>
  /^(ordered|confirmed)$/.test(status) || (status === "needed" && toOrder === 0);

/** More is ordered or promised than is needed by now, as when an act has dropped out. */
export const hasTooMany = (line: Pick<HireLine, "status" | "toOrder" | "expected" | "quantity">): boolean =>
  isPromised(line) && line.expected > line.quantity;

/** The supplier can't bring them all. */
export const hasTooFew = ({
  status,
  expected,
  quantity,
}: Pick<HireLine, "status" | "expected" | "quantity">): boolean => status !== "cancelled" && expected < quantity;

/** Whether an act is down for all of these items. */
export function hasItems(
  lines: readonly Pick<HireLine, "list" | "name" | "needs">[],
  items: readonly { list: string; name: string }[],
  actId: string,
): boolean {
  const keyOf = ({ list, name }: (typeof items)[number]) => `${list} ${name.trim().toLowerCase()}`;
  const own = new Set(lines.filter(({ needs }) => needs.some(({ act }) => act?.id === actId)).map(keyOf));
  return items.length > 0 && items.every((item) => own.has(keyOf(item)));
}

export type HireGrouping = "category" | "supplier";

interface HireLineGroup<Line> {
  key: string;
  /** Null for the lines that have none. */
  title: string | null;
  lines: Line[];
}

/** By title; whatever has no category or supplier comes last. */
export function groupHireLines<Line extends Pick<HireLine, "category" | "supplier">>(
  lines: readonly Line[],
  by: HireGrouping,
): HireLineGroup<Line>[] {
  const titleOf = ({ category, supplier }: Line) => (by === "category" ? category : (supplier?.name ?? ""));
  const groups = groupBy(lines, (line) => (titleOf(line).trim() ? titleOf(line) : "")).map(([title, own]) => ({
    // A category may be called "none" too.
    key: `${by}${title === "none" ? "=" : ":"}${title || "none"}`,
    title: title || null,
    lines: own,
  }));
  return groups.toSorted((one, other) =>
    one.title === null || other.title === null
      ? Number(one.title === null) - Number(other.title === null)
      : compareNames(one.title, other.title),
  );
}

interface ShoppingPlace {
  dressingRoom: string | null;
  stageId: string | null;
  quantity: number;
}

export interface ShoppingDay {
  day: string;
  lines: { lineId: string; name: string; quantity: number; places: ShoppingPlace[] }[];
}

/** What has to be there on each day, and where. */
export function shoppingDaysOf(lines: readonly Pick<HireLine, "id" | "name" | "needs">[]): ShoppingDay[] {
  const days = new Set(lines.flatMap(({ needs }) => needs.flatMap((need) => need.days)));
  const total = (needs: readonly { quantity: number }[]) => needs.reduce((sum, { quantity }) => sum + quantity, 0);
  return [...days].toSorted().map((day) => ({
    day,
    lines: lines.flatMap(({ id: lineId, name, needs }) => {
      const today = needs.filter((need) => need.days.includes(day));
      const places = groupBy(today, ({ dressingRoom, stageId }) => dressingRoom ?? `stage ${stageId}`).map(
        ([, [first, ...others]]) => ({
          dressingRoom: first!.dressingRoom,
          stageId: first!.stageId,
          quantity: total([first!, ...others]),
        }),
      );
      return today.length ? { lineId, name, quantity: total(today), places } : [];
    }),
  }));
}

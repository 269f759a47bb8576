import { textOr } from "@/kernel/api/fallback-fields";
import {
  field,
  flag,
  id,
  list,
  number,
  optional,
  parse,
  record,
  text,
  whereSent,
  type Infer,
} from "@/kernel/api/record";
import { readList, toNumberOr } from "@/kernel/api/loose-values";
import { Paper, TraderInvoiceLine } from "@/site/traders";
import { Organiser } from "../OrganiserMark";
import { linkPath, tokenLinkQuery } from "../token-link";

const Point = field((value): [x: number, y: number] => {
  const [x, y] = readList(value);
  return [toNumberOr(x), toNumberOr(y)];
});

/** The part of the site's map around a pitch. All measures are parts of the plan's width and height. */
const PitchMap = record({
  frame: record({ x: number, y: number, width: number, height: number }),
  /** The plan's height, divided by its width. */
  aspect: number,
  items: list(record({ points: list(Point), yours: flag, name: text })),
});
export type PitchMap = Infer<typeof PitchMap>;

const TraderDate = record({
  salesVendorId: id,
  date: text,
  eventName: text,
  status: text,
  pitchCode: optional(text),
  canWithdraw: flag,
  version: number,
});
export type TraderDate = Infer<typeof TraderDate>;

const Product = record({ id, name: text, priceCents: optional(number) });
export type Product = Infer<typeof Product>;

const TraderVehicle = record({
  id,
  vehicle: text,
  plate: optional(text),
  loadInSlotId: optional(id),
  version: number,
});
export type TraderVehicle = Infer<typeof TraderVehicle>;

const Declaration = record(
  {
    grossCents: number,
    cardCents: optional(number),
    cashCents: optional(number),
    note: text,
    reports: list(record({ filename: text })),
    status: textOr("submitted"),
    queryNote: optional(text),
    currency: text,
  },
  { otherNames: { reports: "evidence" } },
);

/** What they have declared may also come by itself. */
const Takings = field((value) => {
  const { declared, grossCents } = parse(
    record({ declared: optional(Declaration), grossCents: optional(number) }),
    value,
  );
  return { declared: declared ?? (grossCents === null ? null : parse(Declaration, value)) };
});

export const TraderPage = record({
  organiser: optional(Organiser),
  event: record({ name: text, date: text, endsAt: text, venueName: text, timezone: text }),
  trader: record({
    status: textOr("applied"),
    businessName: text,
    offering: text,
    contactName: text,
    email: text,
    phone: text,
    website: text,
    powerAmps: optional(number),
    needsWater: flag,
    version: number,
  }),
  /** They may look, and change nothing. */
  readOnly: flag,
  /** Of what they pay and take: see `currencyOf`. */
  currency: text,
  invoices: list(TraderInvoiceLine),
  products: list(Product),
  /** The times at which traders can arrive. */
  loadInSlots: list(record({ id, label: optional(text), startsAt: text, endsAt: text, isFull: flag })),
  /** The one that they have chosen. */
  loadInSlotId: optional(id),
  /** The terms as they are, or as they read when they were accepted. */
  contract: optional(
    record({ terms: text, digest: text, acceptedBy: optional(text), ...whereSent({ acceptedAt: optional(text) }) }),
  ),
  certificates: list(Paper),
  yourPitch: optional(record({ code: text, zone: text, map: optional(PitchMap) })),
  pitchMove: optional(record({ id, status: text, reason: text, note: optional(text) })),
  canAskToMove: flag,
  /** One for each date of a series that they have applied for. */
  dates: list(TraderDate),
  vehicles: optional(list(TraderVehicle)),
  listing: optional(
    record({
      name: text,
      description: text,
      kind: text,
      tags: list(text),
      website: text,
      instagram: text,
      status: textOr("none"),
      /** What the event team asks them to change. */
      note: optional(text),
      version: number,
    }),
  ),
  takings: optional(Takings),
});
export type TraderPage = Infer<typeof TraderPage>;

/** Nothing where no amount tells it: another currency than theirs would make another sum of what they type. */
export const currencyOf = ({ currency, takings, invoices }: TraderPage): string =>
  currency || takings?.declared?.currency || invoices[0]?.currency || "";

export interface TraderCardProps {
  token: string;
  page: TraderPage;
}

/** Until when their papers must hold: through the first day where the event's end isn't sent. */
export const papersHoldUntil = ({ date, endsAt }: TraderPage["event"]): string => endsAt || `${date} 23:59:59`;

export const traderLinkPath = (token: string): string => linkPath("trader", token);

export const traderLinkQuery = (token: string) => tokenLinkQuery({ kind: "trader", token, of: TraderPage });

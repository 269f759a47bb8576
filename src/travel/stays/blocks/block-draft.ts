import { addDays, differenceInCalendarDays, formatISO, parseISO } from "date-fns";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { isForBuyers, type HotelBlock, type RoomsInput } from "./hotel-blocks";

/** The most nights that one block holds. */
export const MOST_NIGHTS = 60;

/** How many rooms are held each night, as the form has it. */
export interface RoomsDraft {
  each: number | null;
  varies: boolean;
  perNight: Record<string, number | null>;
}

export interface BlockDraft extends RoomsDraft {
  audience: string;
  accommodationId: string;
  roomTypeId: string;
  label: string;
  firstNight: string;
  /** Empty for a single night. */
  lastNight: string;
  /** Minor units. */
  rate: number | null;
  currency: string;
  rateNote: string;
  releaseDate: string;
  contactName: string;
  contactEmail: string;
  contactPhone: string;
  notes: string;
}

/** From the first night to the last, which is one of them; none where that is no run of nights. */
export function nightsFrom(firstNight: string, lastNight: string): string[] {
  if (!firstNight) return [];
  const first = parseISO(firstNight);
  const count = differenceInCalendarDays(parseISO(lastNight || firstNight), first) + 1;
  return count > 0 && count <= MOST_NIGHTS
    ? Array.from({ length: count }, (_, night) => formatISO(addDays(first, night), { representation: "date" }))
    : [];
}

/** The rooms as they are sent. */
export const roomsInput = ({ each, varies, perNight }: RoomsDraft, nights: string[]): RoomsInput =>
  varies && nights.length > 1 ? Object.fromEntries(nights.map((night) => [night, perNight[night] ?? 0])) : (each ?? 0);

export function roomsDraft(block?: Pick<HotelBlock, "byNight">): RoomsDraft {
  const perNight = Object.fromEntries(block?.byNight.map(({ night, held }) => [night, held]) ?? []);
  const counts = new Set(Object.values(perNight));
  return { each: counts.size === 1 ? [...counts][0]! : null, varies: counts.size > 1, perNight };
}

export function blockDraft(block: HotelBlock | undefined, currency: string): BlockDraft {
  const { rate } = block ?? {};
  const rateCurrency = rate?.currency ?? currency;
  return {
    ...roomsDraft(block),
    audience: block?.audience ?? "team",
    accommodationId: block?.accommodationId ?? "",
    roomTypeId: block?.roomType?.id ?? "",
    label: block?.label ?? "",
    firstNight: block?.firstNight ?? "",
    lastNight: block?.lastNight ?? "",
    rate: rate?.amount ? decimalToMinor(rate.amount, rateCurrency) : (rate?.amountCents ?? null),
    currency: rateCurrency,
    rateNote: block?.rateNote ?? "",
    releaseDate: block?.release.date ?? "",
    contactName: block?.contactName ?? "",
    contactEmail: block?.contactEmail ?? "",
    contactPhone: block?.contactPhone ?? "",
    notes: block?.notes ?? "",
  };
}

/** What both a new and a changed block say. Ticket buyers' prices are decimals, the event's own rates minor units. */
function commonFields(draft: BlockDraft): Record<string, unknown> {
  const { rate, currency } = draft;
  const typed = (text: string) => text.trim() || null;
  return {
    label: typed(draft.label),
    rate_note: typed(draft.rateNote),
    release_date: typed(draft.releaseDate),
    contact_name: typed(draft.contactName),
    contact_email: typed(draft.contactEmail),
    contact_phone: typed(draft.contactPhone),
    notes: typed(draft.notes),
    rate_currency: rate === null ? null : currency,
    ...(isForBuyers(draft)
      ? { rate_amount: rate === null ? null : minorToDecimal(rate, currency) }
      : { rate_cents: rate }),
  };
}

export function newBlockBody(draft: BlockDraft): object {
  const nights = nightsFrom(draft.firstNight, draft.lastNight);
  return {
    ...commonFields(draft),
    ...(isForBuyers(draft)
      ? { audience: "attendees", room_type_id: Number(draft.roomTypeId) }
      : { accommodation_id: Number(draft.accommodationId) }),
    first_night: draft.firstNight,
    last_night: nights.at(-1) ?? draft.firstNight,
    rooms: roomsInput(draft, nights),
  };
}

/** Only what differs from the block as it was. */
export function changesBetween(before: BlockDraft, draft: BlockDraft): Record<string, unknown> {
  const known = commonFields(before);
  return Object.fromEntries(Object.entries(commonFields(draft)).filter(([name, value]) => value !== known[name]));
}

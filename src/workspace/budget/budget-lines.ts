import type { TFunction } from "i18next";
import type { Infer } from "@/kernel/api/record";
import type { ArtistBooking } from "@/artists/artists";
import { paidOf, paymentsOf, type PaymentDue } from "@/artists/payments-due";
import type { TimeSlotRecord } from "@/artists/programming-items";
import { decimalToMinor } from "@/kernel/format/minor-units";
import type { AccessibilityProvision } from "@/site/accessibility-provisions";
import type { SponsorRecord } from "@/site/sponsors";
import { sum } from "@/kit/charts/figures";
import { capitalised } from "@/kit/values/capitalised";
import { traderIncome, type Trader } from "@/site/traders";
import type { BudgetActualItem, BudgetPlanItem, budgetLinePlaces, BudgetPlanSection, BudgetType } from "./budget";
import type { Convert } from "./currency";

/** The key of the section in which the acts' fees count. */
export const ARTISTS = "talent";

/** The kinds of source with the section that they count in. Planned lines stand in a section already. */
const AUTO_SECTIONS = {
  ticket_sales: "ticket_sales",
  addon_sales: "addon_sales",
  artist: ARTISTS,
  artist_deposit: ARTISTS,
  artist_cost: ARTISTS,
  speaker: ARTISTS,
  sponsor_cash: "sponsorship",
  sponsor_inkind: "sponsorship",
  accessibility: "accessibility",
  vendor_booth: "trading",
};
type AutoKind = keyof typeof AUTO_SECTIONS;

export interface BudgetLine {
  id: string;
  label: string;
  /** The key of its section; "" where the budget has none for it. */
  category: string;
  type: BudgetType;
  /** The estimate; null for a planned line that has none yet. */
  amountCents: number | null;
  currency: string;
  /** What its actual is compared with, where that isn't its estimate: sales are no plan. */
  plannedCents?: number | null;
  source: { kind: "manual" | "estimate" | AutoKind };
  /** There is nothing that its actual could be compared with. */
  sourceRemoved?: boolean;
  actualCents?: number | null;
  actualCurrency?: string | null;
  eventDate?: string | null;
  stageId?: string | null;
  isHidden?: boolean;
  /** What is to be known of its amount, also in a file. */
  remark?: string;
  /** How many sets the amount covers, where that is more than one. */
  sets?: number;
  /** What was planned, for a manual line. */
  item?: BudgetPlanItem;
}

const autoLine = (
  id: string,
  kind: AutoKind,
  label: string,
  amountCents: number | null,
  currency: string,
): BudgetLine => ({
  id,
  label,
  category: AUTO_SECTIONS[kind],
  type: ["artist", "artist_deposit", "artist_cost", "speaker", "accessibility"].includes(kind) ? "expense" : "revenue",
  amountCents,
  currency,
  source: { kind },
});

const hasAmount = ({ amountCents }: BudgetLine) => !!amountCents && amountCents > 0;

/** The day and the stage on which all of an act's sets are. */
function placeOf(slots: readonly TimeSlotRecord[]): Partial<BudgetLine> {
  const only = (values: string[]) => (new Set(values).size === 1 ? values[0] || null : null);
  return {
    eventDate: only(slots.map(({ date }) => date)),
    stageId: only(slots.map(({ stageId }) => stageId)),
    sets: slots.length > 1 ? slots.length : undefined,
  };
}

/** The parts of an act's fee, in the order in which they are paid. */
const FEE_PARTS = ["deposit", "balance", "fee"];
const feesIn = (due: readonly PaymentDue[]) => due.filter(({ payableKind }) => FEE_PARTS.includes(payableKind));

/** An order to a supplier, or what the bank has paid to somebody else. */
const isOther = ({ what, payableKind, costId }: PaymentDue) =>
  what === "purchase_order" || (what === "other" && payableKind !== "cost" && !costId);

/** What was paid to the acts, to suppliers and to others. It is recorded with their contracts, and changed there. */
export function paidByContract(due: readonly PaymentDue[]) {
  const itemsOf = (owed: readonly PaymentDue[], isInLine: boolean): BudgetActualItem[] =>
    owed.flatMap((part) =>
      paymentsOf(part).map(({ id, amountCents, currency, reference, paidOn }) => ({
        id: `payment-${id}`,
        label: part.performerName || part.payee,
        amountCents,
        currency: currency || part.currency,
        note: reference || null,
        incurredOn: paidOn || null,
        isPayment: true,
        isInLine,
      })),
    );
  return {
    toActs: itemsOf(
      due.filter((owed) => !isOther(owed)),
      true,
    ),
    // No line of the budget says that it is for them.
    toOthers: itemsOf(due.filter(isOther), false),
  };
}

function artistLines(
  artist: ArtistBooking,
  due: readonly PaymentDue[],
  slots: readonly TimeSlotRecord[],
  convert: Convert,
) {
  const { id, name, performanceFeeCurrency: currency, speakerProfile } = artist;
  const minor = (major: number) => decimalToMinor(major, currency) ?? 0;
  const [fee, deposit, balance] = [artist.performanceFeeAmount, artist.depositAmount, artist.balanceAmount].map(minor);
  // What was paid for a part that is smaller by now, or gone, counts for the others.
  let paid = sum(
    due.flatMap((part) =>
      paymentsOf(part).map((made) => convert(made.amountCents, made.currency || part.currency, part.currency) ?? 0),
    ),
  );
  // Until a deal is agreed, nothing is due for it: then the booking's own fee is what it would cost.
  const agreed = due
    .toSorted((one, other) => FEE_PARTS.indexOf(one.payableKind) - FEE_PARTS.indexOf(other.payableKind))
    .map(({ payableKind: what, totalCents, currency: own }, place, { length }) => {
      const cents = totalCents ?? 0;
      const paidCents = place === length - 1 ? paid : Math.min(paid, cents);
      paid -= paidCents;
      return { what, cents, currency: own, paidCents: paidCents || null };
    });
  const asked = [
    { what: "deposit", cents: deposit!, currency, paidCents: null },
    { what: "balance", cents: balance!, currency, paidCents: null },
    { what: "fee", cents: fee! - deposit! - balance!, currency, paidCents: null },
  ];
  const parts = (due.length ? agreed : asked).map(({ what, cents, currency: own, paidCents }) => ({
    ...autoLine(`derived-${what}-${id}`, what === "deposit" ? "artist_deposit" : "artist", name, cents, own),
    actualCents: paidCents,
  }));
  const honorarium = speakerProfile && [
    autoLine(
      `derived-honorarium-${id}`,
      "speaker",
      name,
      speakerProfile.honorariumCents,
      speakerProfile.honorariumCurrency || currency,
    ),
  ];
  const place = placeOf(slots.filter(({ participants }) => participants.some(({ artistId }) => artistId === id)));
  return [...parts, ...(honorarium ?? [])].map((line) => ({ ...line, ...place }));
}

interface BudgetSources {
  artists: readonly ArtistBooking[];
  /** What the event owes, by which the agreed fees go. */
  due: readonly PaymentDue[];
  sponsors: readonly SponsorRecord[];
  provisions: readonly AccessibilityProvision[];
  traders: readonly Trader[];
  slots: readonly TimeSlotRecord[];
}

/** What follows from the event's other records. Income counts once it is certain, a cost as soon as it is likely. */
export function autoBudgetLines(
  { artists, due, sponsors, provisions, traders, slots }: BudgetSources,
  eventCurrency: string,
  convert: Convert,
): BudgetLine[] {
  // What was paid to an act that was taken off since counts by itself.
  const fees = feesIn(due).filter(({ payableId }) => artists.some(({ id }) => id === payableId));
  const others = due.filter((owed) => !isOther(owed) && !fees.includes(owed));
  return [
    ...artists.flatMap((artist) =>
      artistLines(
        artist,
        fees.filter(({ payableId }) => payableId === artist.id),
        slots,
        convert,
      ),
    ),
    ...others.map((owed) => ({
      ...autoLine(
        `derived-cost-${owed.key}`,
        FEE_PARTS.includes(owed.what) ? "artist" : "artist_cost",
        owed.performerName || owed.payee,
        owed.totalCents,
        owed.currency,
      ),
      actualCents: paidOf(owed) || null,
    })),
    ...provisions
      .filter(({ status }) => status !== "cancelled")
      .map(({ id, kind, providerName, costCents, costCurrency }) =>
        autoLine(
          `derived-accessibility-${id}`,
          "accessibility",
          providerName || capitalised(kind.replaceAll("_", " ")),
          costCents,
          costCurrency || eventCurrency,
        ),
      ),
    ...sponsors
      // Hiding a sponsor's logo takes back nothing of what it pays.
      .filter(({ status }) => /^(confirmed|hidden|committed|contracted|paid|fulfilled)$/.test(status))
      .flatMap(({ id, sponsorName, amountCents, inKindValueCents, amountCurrency }) => {
        const currency = amountCurrency || eventCurrency;
        return [
          autoLine(`derived-sponsor-cash-${id}`, "sponsor_cash", sponsorName, amountCents, currency),
          autoLine(`derived-sponsor-inkind-${id}`, "sponsor_inkind", sponsorName, inKindValueCents, currency),
        ];
      }),
    ...traders.flatMap((trader) =>
      traderIncome(trader).map(({ currency, amountCents, paidCents }) => ({
        ...autoLine(
          `derived-booth-${trader.id}-${currency}`,
          "vendor_booth",
          trader.businessName,
          amountCents,
          currency,
        ),
        actualCents: paidCents || null,
      })),
    ),
  ].filter((line) => hasAmount(line) || line.actualCents);
}

type ByCurrency = Record<string, number>;

export function liveBudgetLines(
  tickets: ByCurrency,
  addOns: ByCurrency,
  labels: { tickets: string; ticketRemark: string; addOns: string },
): BudgetLine[] {
  const linesOf = (amounts: ByCurrency, id: string, kind: AutoKind, label: string) =>
    Object.entries(amounts).map(([currency, amount]) => ({
      ...autoLine(`${id}-${currency}`, kind, label, amount, currency),
      // What is sold counts as income at once.
      actualCents: amount,
    }));
  return [
    ...linesOf(tickets, "derived-live-ticket-sales", "ticket_sales", labels.tickets).map((line) => ({
      ...line,
      remark: labels.ticketRemark,
    })),
    ...linesOf(addOns, "derived-live-addon-sales", "addon_sales", labels.addOns),
  ];
}

export const manualBudgetLines = (sections: readonly BudgetPlanSection[], eventCurrency: string): BudgetLine[] =>
  sections.flatMap(({ key, planItems }) =>
    planItems.map((item) => ({
      id: `plan-${item.id}`,
      label: item.label,
      category: key,
      type: item.type,
      amountCents: item.amountCents,
      currency: item.currency || eventCurrency,
      source: { kind: "manual" as const },
      item,
    })),
  );

/** Ticket and add-on sales. */
export const isLive = ({ source: { kind } }: BudgetLine): boolean => kind === "ticket_sales" || kind === "addon_sales";

/** Sales fill what the team has planned in their section, and add only what goes beyond it. */
export function salesBeyondPlan(
  sales: readonly BudgetLine[],
  planned: readonly BudgetLine[],
  convert: Convert,
): BudgetLine[] {
  const open = planned.map(({ amountCents }) => amountCents ?? 0);
  return sales.map((line) => {
    let beyond = line.amountCents ?? 0;
    for (const [place, { category, type, currency }] of planned.entries()) {
      if (category !== line.category || type !== line.type) continue;
      const filled = Math.min(beyond, convert(open[place]!, currency, line.currency) ?? 0);
      open[place]! -= convert(filled, line.currency, currency) ?? 0;
      beyond -= filled;
    }
    return { ...line, amountCents: beyond };
  });
}

/** What a section's estimate holds beyond its lines, so that all views add up to the same. */
export const unplannedBudgetLines = (
  sections: readonly BudgetPlanSection[],
  lines: readonly BudgetLine[],
  convert: Convert,
  labelOf: (section: BudgetPlanSection) => string,
): BudgetLine[] =>
  sections.flatMap((section) => {
    const { key, type, estimate } = section;
    if (!estimate) return [];
    const { currency } = estimate;
    const planned = lines
      .filter((line) => line.category === key && line.type === type)
      .reduce((sum, line) => sum + (convert(line.amountCents ?? 0, line.currency, currency) ?? 0), 0);
    const rest: BudgetLine = {
      id: `estimate-${key}`,
      label: labelOf(section),
      category: key,
      type,
      amountCents: estimate.amountCents - planned,
      currency,
      source: { kind: "estimate" },
    };
    return hasAmount(rest) ? [rest] : [];
  });

type Place = Infer<(typeof budgetLinePlaces)["of"]>;

/** The lines where the team has put them. */
export function placedBudgetLines(lines: readonly BudgetLine[], places: readonly Place[]): BudgetLine[] {
  const byLine = new Map(places.map((place) => [place.lineKey, place]));
  return lines.map((line) => {
    const place = byLine.get(line.id);
    if (!place) return line;
    const { stageId, eventDate, isHidden } = place;
    return { ...line, isHidden, stageId: stageId ?? line.stageId, eventDate: eventDate ?? line.eventDate };
  });
}

/** Where a line comes from, as its row and a file say it; `participant` is who appears there, as it stands in a sentence. */
export function budgetLineSourceLabels({ source: { kind } }: BudgetLine, participant: string, t: TFunction) {
  const say = (place: string) =>
    t([`eventBudget:sources.${kind}.${place}`, `eventBudget:sources.other.${place}`], { participant });
  return { rowLabel: kind === "manual" ? null : say("row"), csvLabel: say("csv") };
}

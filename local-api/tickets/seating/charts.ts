// What the seat chart provider keeps, and how the platform ties an event to it.
import type { Item } from "../../sales/records.ts";
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { slotStartOf, ticketTypes } from "../inventory.ts";
import { rowLabelOf, times, type SectionPlan } from "./layout.ts";

/** One without rows is a general admission area with `seats` places. */
export type ChartSection = SectionPlan & { category: string };

export interface ChartRow {
  /** The chart key. */
  id: string;
  name: string;
  brandId: string;
  venueName?: string;
  /** Opens the chart and its designer. */
  designerKey: string;
  draft: ChartSection[];
  published: ChartSection[];
  /** When the last PLX validation began. */
  validatedFrom?: number;
}

export interface ChartLinkRow {
  /** The event's. */
  id: string;
  chartKey: string;
  chartName: string;
  type: "event" | "season";
  name: string | null;
  ticketLinks: { category: string; ticketTypeId: string }[];
}

interface SeasonEventRow {
  id: string;
  eventId: string;
  name: string;
  eventStartsAt: string;
  isEnabled: boolean;
}

/** Seats that are kept from public sale, on all days. */
interface ChannelRow {
  id: string;
  eventId: string;
  name: string;
  seats: string[];
}

export const charts = table<ChartRow>();
export const chartLinks = table<ChartLinkRow>();
export const seasonEvents = table<SeasonEventRow>();
export const channels = table<ChannelRow>();

/** When a ticket of a season's night or of a time slot is for, by the venue's clock. */
export const ownStartOf = (world: World, { seatDayId, typeId }: Pick<Item, "seatDayId" | "typeId">) =>
  seasonEvents(world).find(seatDayId)?.eventStartsAt ?? slotStartOf(ticketTypes(world).find(typeId));

export const rowsOf = ({ name, rows, seats }: ChartSection) =>
  times(rows || 1, (row) => {
    const label = rows ? rowLabelOf(row) : "GA";
    return { label, seats: times(seats, (at) => `${name}-${label}-${at + 1}`) };
  });

export const labelsOf = (section: ChartSection): string[] => rowsOf(section).flatMap(({ seats }) => seats);

export const categoriesOf = (sections: ChartSection[]): string[] => [
  ...new Set(sections.map(({ category }) => category)),
];

/** How the provider knows an event, or one day of its season. */
export const chartEventIdOf = (eventId: string, dayId?: string): string => (dayId ? `${eventId}.${dayId}` : eventId);

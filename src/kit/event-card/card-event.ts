import { dateFormat } from "../values/formatters";

/** What the API sends in place of the address of a poster that doesn't exist yet. */
const NO_ARTWORK = "waiting_for_artwork";

/** What the cards show of an event. */
export interface CardEvent {
  id: string;
  displayName: string;
  /** What the clocks at the venue show, written as UTC. */
  startDate?: string;
  owner?: { id: string; displayName: string };
  venue?: { displayName?: string; city?: string } | null;
  isOnlineEvent?: boolean;
}

export const isArtwork = (source: string | null | undefined): source is string =>
  !!source && !source.includes(NO_ARTWORK);

/** The colour that stands for an event without a poster: always the same one. */
export const tintOf = (eventId: string): string => `var(--tw-color-chart-${((Number(eventId) || 0) % 7) + 1})`;

export function formatStart({ startDate }: CardEvent, locale: string, form: Intl.DateTimeFormatOptions): string {
  const start = new Date(`${startDate?.slice(0, 16).replace(" ", "T")}Z`);
  return Number.isNaN(start.getTime()) ? "" : dateFormat(locale, { ...form, timeZone: "UTC" }).format(start);
}

import { shiftClock } from "../format/wall-clock";

/**
 * On whose night or day people and things leave an event, until a day is chosen: its last, or the morning after where it
 * ends late in the evening.
 */
export const leavingTime = (endDate: string | undefined): string | undefined =>
  endDate && shiftClock(endDate, { minutes: 180 });

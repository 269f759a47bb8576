import { parseUtc } from "@/kit/values/parse-utc";

/** A slot that a save will create. An empty `maxInventory` or `price` takes the ticket type's. */
export interface TimeSlotValues {
  active: boolean;
  checkInStart: string;
  checkInEnd: string;
  /** In minutes. */
  duration: number;
  maxInventory: string;
  price: string;
}

interface Span {
  start: string;
  end: string;
}

export interface TimeSlotSettings {
  /** One window from the first day to the last, instead of one on each day. */
  flagContinues: boolean;
  /** "18:30". */
  startTime: string;
  endTime: string;
  durationHours: string;
  durationMinutes: string;
  /** When the group is open already, for anybody. A new kind of ticket keeps to it on the group's days. */
  groupTimes?: readonly Span[];
}

export interface TimeSlotPlan extends TimeSlotSettings {
  days: string[];
  /** The last of them with slots of this type. */
  lastDay?: string;
  /** The opening hours and slot length that the group has had last. */
  groupHours?: Partial<TimeSlotSettings>;
}

export const MAX_TIME_SLOTS = 1000;

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;

/** A date of the venue's wall clock as milliseconds that can be counted with; NaN for a blank. */
export const wallClockTime = (text: string): number => parseUtc(text.replace("T", " ").slice(0, 19)).getTime();

const wallClockText = (time: number): string => new Date(time).toISOString().slice(0, 19).replace("T", " ");

const toTimes = (spans: readonly Span[]) =>
  spans.map(({ start, end }) => ({ start: wallClockTime(start), end: wallClockTime(end) }));

/** The slots that fit on the chosen days ("YYYY-MM-DD"). It stops one past the most that a save may create. */
export function buildTimeSlots(settings: TimeSlotSettings, days: readonly string[]): TimeSlotValues[] {
  const duration = Math.round(Number(settings.durationHours) * 60) + Number(settings.durationMinutes);
  if (!Number.isInteger(duration) || duration <= 0) return [];
  const inOrder = days.toSorted();
  const windows = settings.flagContinues ? [[inOrder[0], inOrder.at(-1)]] : inOrder.map((day) => [day, day]);
  const length = duration * MINUTE;
  const groupTimes = toTimes(settings.groupTimes ?? []);
  const isClosed = (start: number) => {
    const ofDay = groupTimes.filter((other) => Math.floor(other.start / DAY) === Math.floor(start / DAY));
    return ofDay.length > 0 && !ofDay.some((other) => other.start < start + length && start < other.end);
  };

  const slots: TimeSlotValues[] = [];
  for (const [firstDay, lastDay] of windows) {
    let start = wallClockTime(`${firstDay} ${settings.startTime}:00`);
    const closing = wallClockTime(`${lastDay} ${settings.endTime}:00`);
    // From 22:00 until 02:00 is one night.
    const end = closing <= start ? closing + DAY : closing;
    for (; start + length <= end && slots.length <= MAX_TIME_SLOTS; start += length) {
      if (isClosed(start)) continue;
      const times = { checkInStart: wallClockText(start), checkInEnd: wallClockText(start + length) };
      slots.push({ active: true, ...times, duration, maxInventory: "", price: "" });
    }
  }
  return slots;
}

/** The opening hours of a group's last day, or night, and the length of its slots. */
export function latestHours(slots: readonly Span[]): Partial<TimeSlotSettings> {
  const times = toTimes(slots);
  const closing = Math.max(...times.map(({ end }) => end));
  const [first] = times.filter(({ end }) => end > closing - DAY).toSorted((one, other) => one.start - other.start);
  if (!first) return {};
  const minutes = (first.end - first.start) / MINUTE;
  return {
    startTime: wallClockText(first.start).slice(11, 16),
    endTime: wallClockText(closing).slice(11, 16),
    durationHours: String(Math.floor(minutes / 60)),
    durationMinutes: String(minutes % 60),
  };
}

/**
 * What was chosen; else hourly slots over the event's days, or over as many of them as one save may fill. They go on
 * after those that there are already. Where adults can come on Sundays from two to five, so can children.
 */
export function planTimeSlots(eventStart: string, eventEnd: string, chosen: Partial<TimeSlotPlan> = {}): TimeSlotPlan {
  const [start, end] = [wallClockTime(eventStart), wallClockTime(eventEnd)];
  const clock = (time: number, fallback: string) => (time ? wallClockText(time).slice(11, 16) : fallback);
  const [startTime, endTime] = [clock(start, "10:00"), clock(end, "18:00")];
  const nights = Math.floor(end / DAY) - Math.floor(start / DAY);
  // The morning on which a night ends has no slots of its own, but one window over all days runs on until then.
  const hasLastDay = chosen.flagContinues || endTime > startTime;
  const count = Math.min(MAX_TIME_SLOTS, hasLastDay ? nights + 1 : nights) || 0;
  const days = Array.from({ length: count }, (_, day) => wallClockText(start + day * DAY).slice(0, 10));
  const hourly = { flagContinues: false, startTime, endTime, durationHours: "1", durationMinutes: "0" };
  const { groupTimes, ...choice } = chosen;
  const settings = { ...hourly, ...choice.groupHours, ...choice };
  const slotsADay = buildTimeSlots(settings, days.slice(0, 1)).length;
  const groupDays = new Set(groupTimes?.map((span) => span.start.slice(0, 10)));
  const later = days.filter((day) => day > (choice.lastDay ?? ""));
  const shared = later.filter((day) => groupDays.has(day));
  const open = [shared, later].find(([first]) => wallClockTime(`${first} ${startTime}:00`) < end) ?? days;
  // Whoever chooses other hours gets all of them.
  const followed = choice.startTime ? undefined : groupTimes;
  return { days: open.slice(0, MAX_TIME_SLOTS / slotsADay), ...settings, groupTimes: followed };
}

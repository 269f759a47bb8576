// What the clocks at a venue show: the API writes "2027-05-01 18:30:00", a date field "2027-05-01T18:30:00".
import { asClock } from "@/kernel/format/wall-clock";

export const toFieldClock = (sent = ""): string => sent.slice(0, 19).replace(" ", "T");

export const toApiClock = (value: string): string | null => asClock(value) || null;

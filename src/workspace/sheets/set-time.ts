import { isTimeAlone, readTypedTime } from "@/kit/date-picker/date-texts";

/** As spreadsheets write them again: "21:30:00", "09:30:00 PM". "9-10pm" is no such time. */
const ONE_TIME = /^\d\d?(:\d\d)*(\s*[ap]\.?\s?m\.?)?$/i;

/** "21:30" for whatever is one time of day, on whose clock "01:30" is at night; other words stay as they are. */
export function readSetTime(text: string): string {
  const minutes = ONE_TIME.test(text) && isTimeAlone(text) ? readTypedTime(text, null, "en-GB") : null;
  if (minutes === null) return text;
  return [Math.floor(minutes / 60), minutes % 60].map((part) => String(part).padStart(2, "0")).join(":");
}

import { getFormat } from "@/kernel/format/useFormat";

/** A moment that the server wrote; what is no moment, such as one on 30 February, comes back unchanged. */
export function formatServerDateTime(value: string | null | undefined, locale?: string): string {
  if (!value) return "—";
  const [day = ""] = /^\d{4}-\d\d-\d\d/.exec(value) ?? [];
  const midnight = new Date(`${day}T00:00Z`);
  const isReal = !Number.isNaN(midnight.getTime()) && midnight.toISOString().startsWith(day);
  return isReal ? getFormat(locale).moment(value, { fallback: value }) : value;
}

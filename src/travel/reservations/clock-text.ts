/** A time as the editor's fields take it. What is written with a date and a time keeps both, whatever its zone. */
export function toTravelFormDateTime(value: unknown): string | undefined {
  if (typeof value !== "string" || !value.trim()) return undefined;
  const [, day, time] = /^(\d{4}-\d\d-\d\d)[ T](\d\d:\d\d)/.exec(value.trim()) ?? [];
  if (day) return `${day} ${time}:00`;
  const read = new Date(value.trim().replace(" ", "T"));
  if (Number.isNaN(read.getTime())) return value;
  const two = (figure: number) => String(figure).padStart(2, "0");
  const date = [read.getFullYear(), two(read.getMonth() + 1), two(read.getDate())].join("-");
  return `${date} ${two(read.getHours())}:${two(read.getMinutes())}:00`;
}

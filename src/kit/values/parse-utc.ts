const ZONELESS = /^\d{4}-\d{2}-\d{2} \d{2}:\d{2}:\d{2}$/;

/** The API writes moments in UTC without saying so ("2024-03-01 10:00:00"); every other text is read as it stands. */
export function parseUtc(text: string): Date {
  return new Date(ZONELESS.test(text) ? `${text.replace(" ", "T")}Z` : text);
}

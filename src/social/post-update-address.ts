import { toPositiveSafeInteger } from "@/kernel/api/loose-values";

const PARAMETER = "post_update";

/** The event for which an address opens the update dialog, on any page of the brand's social media. */
export function readPostUpdateParam(search: string): number | null {
  const value = new URLSearchParams(search).get(PARAMETER) ?? "";
  return /^[1-9]\d*$/.test(value) ? toPositiveSafeInteger(value) : null;
}

export function writePostUpdateParam(search: string, eventId: number | null): string {
  const address = new URLSearchParams(search);
  if (eventId === null) address.delete(PARAMETER);
  else address.set(PARAMETER, String(eventId));
  return address.size ? `?${address}` : "";
}

/** An event's report, with the dialog that tells fans what has changed. */
export const postUpdateAddress = (brandId: string, eventId: string): string =>
  `/brand/${brandId}/social/event-report${writePostUpdateParam(`?event_id=${eventId}`, Number(eventId))}`;

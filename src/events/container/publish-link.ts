// "/event/5/details?publish=1" opens the publish dialog.
import type { Event } from "@/kernel/events/event";
import { isUnpublished } from "@/kernel/events/event-query";

/** For a link on the page itself, which also leads there while edits are open. */
export const PUBLISH_LINK = { to: "?publish=1", state: { isPressed: true } };

export const asksToPublish = ({ pathname, search }: { pathname: string; search: string }): boolean =>
  /^\/event\/[^/]+\/details\/?$/.test(pathname) && new URLSearchParams(search).get("publish") === "1";

/** A search text without one of its parameters, the others in their order. */
export function withoutParameter(search: string, name: string): string {
  const parameters = new URLSearchParams(search);
  parameters.delete(name);
  return parameters.size ? `?${parameters}` : "";
}

export const eventLifecycleAllowsPublish = (event: Event): boolean =>
  isUnpublished(event) && !event.flagDraft && !event.scheduledAt && !event.isOnlineEvent;

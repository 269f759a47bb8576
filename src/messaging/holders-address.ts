const GROUPS = ["event_all", "event_ticket_types"] as const;
type Group = (typeof GROUPS)[number];

/**
 * The event's messages, where a new one is for ticket holders, whatever else they agreed to: all of them, or those of
 * the ticket types that are yet to be chosen.
 */
export const holdersAddress = (eventId: string, group: Group = "event_all"): string =>
  withHolders(`/event/${eventId}/messaging/overview`, `?for=${group}`);
export const holdersIn = (search: string): Group | undefined =>
  GROUPS.find((group) => group === new URLSearchParams(search).get("for"));
/** For the hub's other sections. */
export const withHolders = (path: string, search: string): string => {
  const group = holdersIn(search);
  return group ? `${path}?for=${group}` : path;
};

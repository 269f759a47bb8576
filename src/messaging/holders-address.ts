const SEARCH = "?for=holders";

/** The event's messages, where a new one is for everybody with a ticket, whatever else they agreed to. */
export const holdersAddress = (eventId: string): string => `/event/${eventId}/messaging/overview${SEARCH}`;
export const isForHolders = (search: string): boolean => search.includes(SEARCH.slice(1));
/** For the hub's other sections. */
export const withHolders = (path: string, search: string): string => path + (isForHolders(search) ? SEARCH : "");

/** The groups of event pages that access rules name. */
export const PATH_GROUP = { orders: 103, checkIn: 104, internalNotes: 303, contacts: 402, workspace: 601 } as const;

const PAGES_BY_GROUP: Record<number, string[]> = {
  [PATH_GROUP.orders]: ["orders", "order"],
  [PATH_GROUP.checkIn]: ["checkin"],
  [PATH_GROUP.internalNotes]: ["notes"],
  [PATH_GROUP.contacts]: ["contact"],
  [PATH_GROUP.workspace]: ["management"],
};

const EDITING_PAGES = ["details", "tickets", "settings", "faq", "talent", "seating", "membership", "website"];

const eventPageOf = (path: string): string => /^\/event\/[^/]+\/(?:v2\/)?([^/?#]+)/.exec(path)?.[1] ?? "";

export const pathGroups = {
  isIncludePaths: (path: string, groups: readonly number[]): boolean =>
    groups.some((group) => PAGES_BY_GROUP[group]?.includes(eventPageOf(path))),
  /** The pages that change what an event is: only its owners and admins open them. */
  isEditLevelPath: (path: string): boolean => EDITING_PAGES.includes(eventPageOf(path)),
};

import type { Advance, AdvanceSection } from "../advancing";

export const neededSections = ({ sections }: Pick<Advance, "sections">): AdvanceSection[] =>
  sections.filter(({ skipped }) => !skipped);

/** What isn't agreed yet; first what waits for the event's own team, then what is due first. */
export function openSections(advance: Pick<Advance, "sections">): AdvanceSection[] {
  const order = (section: AdvanceSection) => [section.status === "received" ? 0 : 1, section.dueDate ?? "~"].join(" ");
  return neededSections(advance)
    .filter(({ status }) => status !== "confirmed")
    .toSorted((one, other) => (order(one) < order(other) ? -1 : order(one) > order(other) ? 1 : 0));
}

const isAskedFor = ({ status }: AdvanceSection) => status === "requested" || status === "needs_changes";

export const waitingSections = (advance: Pick<Advance, "sections">): AdvanceSection[] =>
  neededSections(advance).filter(isAskedFor);

const isOpen = ({ status }: Advance) => status !== "signed_off" && status !== "ready_for_signoff";

/** The ways to narrow the list. One act can both need attention and have its team asked for more. */
export const ADVANCE_FILTERS: Record<string, (advance: Advance) => boolean> = {
  all: () => true,
  needs_attention: (advance) =>
    advance.status !== "signed_off" &&
    (advance.status === "not_started" ||
      advance.answersToCheck + advance.asksForMore > 0 ||
      neededSections(advance).some(({ status }) => status === "received")),
  waiting: (advance) => isOpen(advance) && waitingSections(advance).length > 0,
  ready: ({ status }) => status === "ready_for_signoff",
  signed_off: ({ status }) => status === "signed_off",
};

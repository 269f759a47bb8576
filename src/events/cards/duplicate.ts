import type { Event } from "@/kernel/events/event";
import type { MovedDates } from "../form/field-rules";

const WEEK = 7 * 86_400_000;

/** What a copy can take over beside the event's details, each with its text. */
export const COPY_OPTIONS = {
  team: "toggleTeam",
  teamInvitations: "toggleTeamInvitation",
  credentials: "toggleCredentials",
  preRegistration: "togglePreRegistration",
  promotions: "togglePromotions",
  promoterPromotions: "togglePromoterPromotions",
  emailTemplates: "toggleEmailTemplates",
  contacts: "toggleContacts",
  faqs: "toggleFaqs",
  delegations: "toggleDelegations",
  customFields: "toggleCustomFields",
};

export interface DuplicateValues {
  displayName: string;
  startDate: string;
  endDate: string;
}

const timeOf = (text = "") => Date.parse(`${text.replace(" ", "T").slice(0, 19)}Z`);

const moved = (text: string | undefined, by: number): string => {
  const time = timeOf(text) + by;
  return Number.isNaN(time) ? "" : new Date(time).toISOString().slice(0, 19);
};

/** The copy is proposed for the same weekday and hour, in the first later week that is still to come. */
export function proposedCopy(event: Pick<Event, keyof DuplicateValues>, now = Date.now()): DuplicateValues {
  const shift = Math.max(1, Math.ceil((now - timeOf(event.startDate)) / WEEK)) * WEEK;
  return {
    displayName: event.displayName,
    startDate: moved(event.startDate, shift),
    endDate: moved(event.endDate, shift),
  };
}

/** A new start takes the end with it. */
export const datesWithStart = (dates: MovedDates, startDate: string) => ({
  startDate,
  ...(startDate && {
    // Some choose the end first.
    endDate:
      dates.isEndChosen && timeOf(dates.endDate) > timeOf(startDate)
        ? dates.endDate
        : moved(dates.endDate, timeOf(startDate) - timeOf(dates.startDate)),
  }),
});

/** The keys of the texts for what is wrong, by field. */
export function duplicateProblems({ displayName, startDate, endDate }: DuplicateValues) {
  const problems: Partial<DuplicateValues> = {};
  if (!displayName.trim()) problems.displayName = "common:required";
  else if (/[<>"`]/.test(displayName)) problems.displayName = "duplicateEvent.invalidName";
  if (!startDate) problems.startDate = "common:required";
  if (!endDate) problems.endDate = "common:required";
  else if (endDate <= startDate) problems.endDate = "duplicateEvent.endBeforeStart";
  return problems;
}

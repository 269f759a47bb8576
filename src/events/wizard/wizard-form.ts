import { isContested, isSame } from "@/kernel/form/form-values";
import { useEventFields } from "../form/useEventFields";
import { NO_POSITION } from "../form/venue/venue-values";
import { toEventPayload } from "./create/event-payload";
import { isSaved, rowsOf } from "./rows/rows";
import { ROW_KINDS } from "./templates/template";
import type { Start } from "./start/conversation";
import { currencyCodeOf, type EventWizardValues } from "./wizard-values";

/** All that the page holds, and keeps over a reload. */
export interface WizardForm extends EventWizardValues {
  start: Start;
  /** Set as the event is first sent: it makes a repeated create one event, and a slug where the name gives none. */
  slugSeed: string;
  /** Set once the event exists. */
  eventId: string;
}

/** What no event holds, or not yet. */
export const visitOf = ({ start, slugSeed, eventId, tickets, tableTypes, addons }: WizardForm) => ({
  start,
  slugSeed,
  eventId,
  tickets,
  tableTypes,
  addons,
});

export const useWizardFields = () => useEventFields<WizardForm>();

/** What would be saved, but for what an address finds by itself: its place, maybe only once it is saved, and its taxes. */
const typedIn = (form: WizardForm) =>
  toEventPayload({
    values: { ...form, ...NO_POSITION, flagRegionHasTax: undefined },
    currencyCode: currencyCodeOf(form),
    slugSeed: "",
    isDraft: true,
  }).attributes ?? {};

/** Whether a colleague has since saved something else than the user typed over `saved`. */
export function isOverruled(newer: WizardForm, saved: WizardForm, typed: WizardForm): boolean {
  // Without a link of its own, an event gets one as it is saved.
  const linked = (form: WizardForm) => typedIn({ ...form, slug: form.slug || newer.slug });
  return isContested(linked(newer), linked(saved), linked(typed));
}

/** Whether leaving would lose anything typed since the form last stood as `saved`. Choosing a brand is no loss. */
export function hasUnsavedInput(values: WizardForm, saved: WizardForm): boolean {
  const isBlank = !values.displayName && !values.venueName && !values.startDate && !values.start.choice.templateId;
  const hasOpenRows = ROW_KINDS.some((kind) => !rowsOf(values, kind).every(isSaved));
  const hasOtherChoice = values.start.choice !== saved.start.choice && !values.eventId;
  return hasOpenRows || (!isBlank && (hasOtherChoice || !isSame(typedIn(values), typedIn(saved))));
}

/*
 * Compares the saved form values with those about to be saved and returns the questions to ask
 * first, in the order they are pushed; an empty list lets the save go ahead unasked.
 */
import { hasGuests, type Event } from "@/kernel/events/event";
import { hasPassed, isEventCancelled } from "@/kernel/events/event-time";
import { addressText } from "../form/venue/venue-values";
import type { DetailsValues } from "./details-values";

export type SaveQuestion = "currencyChanged" | "localTaxes" | "venueChanged" | "locationDisclosure";

/**
 * A new name at an unchanged address counts as a change too.
 */
export const hasVenueChanged = (saved: DetailsValues, values: DetailsValues): boolean =>
  saved.venueName !== values.venueName || addressText(saved) !== addressText(values);

/** Whether buyers don't know yet where the event takes place. */
export const isVenueSecret = ({ flagHidden, hideUntil, timezone }: DetailsValues): boolean =>
  flagHidden && !hasPassed(hideUntil, timezone);

/** What the user is asked, in turn, before these values are saved. */
export function saveQuestions(
  saved: DetailsValues,
  values: DetailsValues,
  event: Pick<Event, "hasSales" | "hasRsvpCustomer"> & Parameters<typeof isEventCancelled>[0],
  shouldChargeTaxes = false,
): SaveQuestion[] {
  const isMoved = hasVenueChanged(saved, values);
  const questions: SaveQuestion[] = [];
  // Choosing a first currency asks nothing, but clearing a saved one does, as undefined differs
  // from it.
  if (saved.currency && saved.currency.currency !== values.currency?.currency) questions.push("currencyChanged");
  if (shouldChargeTaxes && values.flagRegionHasTax && !values.flagApplyTax) questions.push("localTaxes");
  // Secrecy is judged by the new values, so a move that also hides the venue skips this question.
  if (isMoved && !isVenueSecret(values) && hasGuests(event) && !isEventCancelled(event)) questions.push("venueChanged");
  // Asked on hiding without an end date, and again for a hidden event only when its venue changes.
  if ((isMoved || !saved.flagHidden) && values.flagHidden && !values.hideUntil) questions.push("locationDisclosure");
  return questions;
}

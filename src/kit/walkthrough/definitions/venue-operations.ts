/*
 * Builds three tours for a brand's event operations: the general one, people and spend. The
 * registry puts people and spend ahead of the general address, whose wildcard would also match
 * them. The people steps pass no text key, whereas the others read theirs from venueOps or
 * eventCosts.
 */
import { above, below, textsIn, walkthrough } from "../walkthrough";

export const eventOperationsWalkthrough = walkthrough("venue-ops-v1", {
  header: below("venue-ops-header", textsIn("venueOps:walkthrough.header")),
  attention: below("venue-ops-attention", textsIn("venueOps:walkthrough.attention")),
  tabs: below("venue-ops-tabs", textsIn("venueOps:walkthrough.tabs")),
  calendar: above("venue-ops-calendar", textsIn("venueOps:walkthrough.calendar")),
});

export const brandPeopleWalkthrough = walkthrough("brand-people-v1", {
  search: below("brand-people-search"),
  list: above("brand-people-list"),
});

export const brandSpendWalkthrough = walkthrough("brand-spend-v1", {
  period: below("brand-spend-period", textsIn("eventCosts:walkthrough.period")),
  totals: below("brand-spend-totals", textsIn("eventCosts:walkthrough.totals")),
  categories: above("brand-spend-categories", textsIn("eventCosts:walkthrough.categories")),
  events: above("brand-spend-events", textsIn("eventCosts:walkthrough.events")),
});

/*
 * Builds the walkthroughs for event operations, brand people and spend, workspace messages,
 * shifts, refused scans and backstage screens. The constants do not depend on each other, and text
 * locations are written out in full instead of through a helper.
 */
import { above, below, rightOf, textsIn, walkthrough } from "../walkthrough";

/**
 * Id, anchors and texts go by venue-ops and venueOps, not by the name of the constant, so a search
 * for the constant's name does not find them.
 */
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

/**
 * The last part of the text key is the whole anchor name, so the new step reads
 * eventMessaging:walkthrough.em-msg-new.
 */
export const workspaceMessagesWalkthrough = walkthrough("em-messages-v1", {
  header: below("em-msg-header", textsIn("eventMessaging:walkthrough.em-msg-header")),
  new: below("em-msg-new", textsIn("eventMessaging:walkthrough.em-msg-new")),
  list: above("em-msg-list", textsIn("eventMessaging:walkthrough.em-msg-list")),
});

export const shiftOffersWalkthrough = walkthrough("em-shift-offers-v1", {
  stillComing: below("em-offers-still-coming"),
  shifts: above("em-offers-shifts"),
  notHere: above("em-offers-not-here"),
});

export const shiftImportWalkthrough = walkthrough("em-shift-import-v1", {
  file: below("em-import-file"),
});

/**
 * Has an id separate from the file step's walkthrough, so the two stages of an import are told
 * apart by id although their anchors share the prefix em-import.
 */
export const shiftImportPreviewWalkthrough = walkthrough("em-shift-import-preview-v1", {
  columns: below("em-import-columns"),
  rows: above("em-import-rows"),
  add: above("em-import-add"),
});

export const refusedScansWalkthrough = walkthrough("em-refused-scans-v1", {
  totals: below("em-refused-totals"),
  day: below("em-refused-day"),
  list: above("em-refused-list"),
});

export const backstageScreensWalkthrough = walkthrough("em-backstage-screens-v1", {
  dialog: rightOf("em-screens-dialog"),
});

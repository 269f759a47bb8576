/*
 * Builds the walkthroughs for messages, shifts, backstage screens, the run of show, day sheets,
 * the show day, hours, workload and organisations. The run of show, day sheet and show day
 * walkthroughs get their wording through one helper, which has to be declared before them because
 * it is called while the module loads. The remaining text locations are written out in full.
 */
import { above, below, rightOf, textsIn, walkthrough } from "../walkthrough";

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

export const shiftImportPreviewWalkthrough = walkthrough("em-shift-import-preview-v1", {
  columns: below("em-import-columns"),
  rows: above("em-import-rows"),
  add: above("em-import-add"),
});

export const backstageScreensWalkthrough = walkthrough("em-backstage-screens-v1", {
  dialog: rightOf("em-screens-dialog"),
});

/**
 * Needs a page group as well as the full anchor name: "daySheets" and "em-ds-send" give
 * eventShowDay:walkthroughs.daySheets.em-ds-send. The segment is walkthroughs, in the plural,
 * unlike the hours and organisations keys below.
 */
const showDayTexts = (page: string, anchor: string) => textsIn(`eventShowDay:walkthroughs.${page}.${anchor}`);

/**
 * The draft step's anchor ends in orin, and its text key follows the anchor, not the step key:
 * eventShowDay:walkthroughs.runOfShow.em-ros-orin.
 */
export const runOfShowWalkthrough = walkthrough("em-run-of-show-v1", {
  header: below("em-ros-header", showDayTexts("runOfShow", "em-ros-header")),
  filters: below("em-ros-filters", showDayTexts("runOfShow", "em-ros-filters")),
  draft: below("em-ros-orin", showDayTexts("runOfShow", "em-ros-orin")),
  lock: below("em-ros-lock", showDayTexts("runOfShow", "em-ros-lock")),
  departments: above("em-ros-departments", showDayTexts("runOfShow", "em-ros-departments")),
  showCallers: above("em-ros-show-callers", showDayTexts("runOfShow", "em-ros-show-callers")),
  productionDays: below("em-ros-production-days", showDayTexts("runOfShow", "em-ros-production-days")),
  dressingRooms: above("em-ros-dressing-rooms", showDayTexts("runOfShow", "em-ros-dressing-rooms")),
});

export const daySheetsWalkthrough = walkthrough("em-day-sheets-v1", {
  picker: below("em-ds-picker", showDayTexts("daySheets", "em-ds-picker")),
  share: below("em-ds-share", showDayTexts("daySheets", "em-ds-share")),
  send: below("em-ds-send", showDayTexts("daySheets", "em-ds-send")),
});

export const showDayWalkthrough = walkthrough("em-show-day-v1", {
  header: below("em-sd-header", showDayTexts("showDay", "em-sd-header")),
  stages: above("em-sd-stages", showDayTexts("showDay", "em-sd-stages")),
  incident: below("em-sd-incident", showDayTexts("showDay", "em-sd-incident")),
});

/**
 * For the teams step the names part ways: the anchor is em-hours-teams-list while the text key
 * ends in just teams.
 */
export const hoursWalkthrough = walkthrough("em-hours-v1", {
  header: below("em-hours-header", textsIn("eventHours:walkthrough.header")),
  list: above("em-hours-list", textsIn("eventHours:walkthrough.list")),
  teams: above("em-hours-teams-list", textsIn("eventHours:walkthrough.teams")),
});

/**
 * The single anchor is the bare em-workload, with no step name after it.
 */
export const workloadWalkthrough = walkthrough("em-workload-v1", {
  panel: above("em-workload", textsIn("eventManagement:walkthroughs.fp10.workload")),
});

/**
 * Anchors shorten the id's em-organisations to em-org, so they cannot be derived from it.
 */
export const organisationsWalkthrough = walkthrough("em-organisations-v1", {
  header: below("em-org-header", textsIn("eventOrganisations:walkthrough.header")),
  add: below("em-org-add", textsIn("eventOrganisations:walkthrough.add")),
  list: above("em-org-list", textsIn("eventOrganisations:walkthrough.list")),
});

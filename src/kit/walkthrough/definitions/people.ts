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

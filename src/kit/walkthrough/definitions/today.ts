/*
 * Builds two tours for the event management area: a short one for its start address and a longer
 * one for management/today. Each step passes its anchor name twice, once to be placed and once to
 * todayTexts, which makes it the last part of the catalogue key.
 */
import { above, below, rightOf, textsIn, walkthrough } from "../walkthrough";

const todayTexts = (anchor: string) => textsIn(`eventOps:walkthrough.${anchor}`);

export const startWalkthrough = walkthrough("em-start-v1", {
  start: below("em-start", todayTexts("em-start")),
  type: below("em-start-type", todayTexts("em-start-type")),
});

export const todayWalkthrough = walkthrough("em-today-v1", {
  sections: rightOf("em-sections", todayTexts("em-sections")),
  header: below("em-today-header", todayTexts("em-today-header")),
  queue: below("em-today-queue", todayTexts("em-today-queue")),
  tiles: above("em-today-tiles", todayTexts("em-today-tiles")),
  since: above("em-today-since", todayTexts("em-today-since")),
  activity: above("em-today-activity", todayTexts("em-today-activity")),
  current: rightOf("em-sections-current", todayTexts("em-sections-current")),
  more: rightOf("em-sections-more", todayTexts("em-sections-more")),
  setUp: rightOf("em-setup-menu", todayTexts("em-setup-menu")),
});

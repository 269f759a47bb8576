import { above, below, walkthrough } from "../walkthrough";

export const refusedScansWalkthrough = walkthrough("em-refused-scans-v1", {
  totals: below("em-refused-totals"),
  day: below("em-refused-day"),
  list: above("em-refused-list"),
});

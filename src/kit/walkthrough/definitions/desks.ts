import { above, below, walkthrough } from "../walkthrough";

/** On the check-in page, once there are refused scans. */
export const refusedScansWalkthrough = walkthrough("em-refused-scans-v1", {
  totals: below("em-refused-totals"),
  day: below("em-refused-day"),
  list: above("em-refused-list"),
});

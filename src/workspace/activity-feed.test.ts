/*
 * Runs `activityFeed` on one task, two documents, a vendor thread and an email thread, and checks
 * which entries come out and in what order. The dates are set so that the expected order differs
 * from that of the input.
 */
import { expect, test } from "vitest";
import { activityFeed } from "./activity-feed";
import { mapTask } from "./tasks";

test("the feed has everything that happened, the newest first", () => {
  const analysis = { status: "analyzed", analyzedAt: "2027-05-03T09:00:00Z" };
  const quote = { currency: "JPY", amountCents: 250_000, summary: "Two trucks", receivedAt: "2027-05-05T09:00:00Z" };
  const feed = activityFeed(
    {
      tasks: [
        mapTask({ id: 1, title: "Book", created_at: "2027-05-01T09:00:00Z", completed_at: "2027-05-04T09:00:00Z" }),
      ],
      documents: [
        { id: "2", uploadedAt: "2027-05-03T08:00:00Z", analysis },
        { id: "3", uploadedAt: "2027-05-09T08:00:00Z", analysis, archived: true },
      ],
      vendorThreads: [
        {
          id: "4",
          vendorName: "Harbour Haulage",
          vendorCategory: "transport",
          status: "confirmed",
          requestSummary: "Trucks for the load-in",
          lastMessageAt: "2027-05-06T09:00:00Z",
          quote,
        },
      ],
      emailThreads: [
        {
          id: "5",
          subjectLine: "Hi",
          analyzedAt: "2027-05-02T09:00:00Z",
          participants: [],
          subject: { type: "event" },
        },
      ],
    },
    (value) => value.toLocaleString("en-GB"),
  );
  // By time: the vendor thread on 6 May, its quote on the 5th, the task's completion on the 4th,
  // then the analysis at 09:00 and the upload at 08:00 on the 3rd. The archived document is left
  // out, though its upload on 9 May would come first. The completed task has a single entry, and
  // the email thread has none.
  expect(feed.map(({ id }) => id)).toEqual([
    "activity-vendor-confirmed-4",
    "activity-vendor-quote-4",
    "activity-task-1",
    "activity-analysis-2",
    "activity-doc-2",
  ]);
  // Yen have no smaller unit, so an `amountCents` of 250,000 is expected as JPY 250,000, not
  // divided by 100.
  expect(feed[1]).toMatchObject({ context: "JPY 250,000 · Two trucks" });
});

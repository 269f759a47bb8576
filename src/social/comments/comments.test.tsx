import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { comments } from "../../../local-api/social/network/comments.ts";
import { workItems } from "../../../local-api/social/network/work-items.ts";
import { canSendReply, dmWindowDaysLeft } from "./replies";

const PAGE = "/brand/10/social/comments";
const HOUR = 3_600_000;

// 0.02 hours is 72 seconds, so just under 7 days remain and round up to 7. After 145 hours 23 are
// left, which is 1 day; after exactly 168 nothing is left. The last row shows that the network's
// flag closes the window whatever the age.
test.each([
  [0.02, true, 7],
  [6 * 24 + 1, true, 1],
  [7 * 24, true, 0],
  [1, false, 0],
])("%d hours after a comment, which the network leaves open: %s, %i days are left to message", (hours, open, days) => {
  // A fixed moment is passed as `now`, so the result doesn't hang on the clock.
  const now = Date.parse("2026-05-20T12:00:00Z");
  const commentedAt = new Date(now - hours * HOUR).toISOString();
  expect(dmWindowDaysLeft({ commentedAt, isDmWindowOpen: open }, now)).toBe(days);
});

test("a direct message has a limit, a public answer none, and neither is empty", () => {
  // The outer spaces are trimmed, which leaves exactly 1000 characters. With "b" added the last
  // space becomes an inner one, making 1002 and breaking the limit.
  const long = ` ${"a".repeat(1000)} `;
  expect([canSendReply("privateReply", long), canSendReply("privateReply", `${long}b`)]).toEqual([true, false]);
  expect([canSendReply("mentionReply", `${long}b`), canSendReply("reply", "  ")]).toEqual([true, false]);
});

test("an answer whose own answer is lost is kept, sent again, and reaches the fan once", async () => {
  const { world, failNext } = await openScreen(`${PAGE}?account_id=1&comment_id=4`);
  // Starts the comment without replies, so that the list at the end holds only what this test
  // sent.
  comments(world).change("4", { replies: [] });
  await press("Reply");
  const dialog = await findDialog();
  await fill({ "Reply publicly": "Thank you, but no." }, dialog);
  // The request is carried out but its response is lost, so the screen sees a failure although the
  // reply exists.
  failNext("POST /api/brand/10/social/comments/4/reply", { status: 0, isCarriedOut: true });
  await press("Send reply", dialog);
  await within(dialog).findByRole("alert");
  expect(within(dialog).getByRole("textbox")).toHaveProperty("value", "Thank you, but no.");
  // The same words go out a second time; one reply at the end proves that the repeat wasn't
  // carried out twice.
  await press("Send reply", dialog);
  await screen.findByText("Reply sent");
  expect(
    comments(world)
      .find("4")!
      .replies.map(({ text }) => text),
  ).toEqual(["Thank you, but no."]);
  // The reply must also leave no open work item for this comment.
  expect(
    workItems(world).all((item) => item.kind === "comment" && item.subject_id === 4 && item.status === "open"),
  ).toEqual([]);
});

test("of several comments to hide, those that still show are named", async () => {
  const { world, user } = await openScreen(PAGE);
  const boxes = await screen.findAllByRole("checkbox", { name: /: / });
  for (const box of boxes.slice(0, 3)) await user.click(box);
  // Removed after the page was read, so its row is still there to be chosen. The last stored
  // comment has to be the first row, as the failure is expected under the name on the first box.
  const gone = comments(world).all().at(-1)!;
  comments(world).remove(gone.id);
  // The checkbox label has the fan's name before ": ".
  const name = boxes[0]!.getAttribute("aria-label")!.split(": ")[0]!;
  await press("Hide", await screen.findByRole("region", { name: "Chosen comments" }));
  await screen.findByText("Hidden: 2. Not hidden: 1.");
  await screen.findByText(`${name}: The fan has deleted this comment`);
});

test("a comment that the assistant would hide is marked", async () => {
  await openScreen(PAGE);
  const [mark] = await screen.findAllByText("Possible scam");
  // The mark must stand in the row of the suspicious text, not just somewhere on the page.
  within(mark!.closest("tr")!).getByText(/Earn 500 a day/);
});

test("an address names one comment, a hidden one too, or says that it can't be opened", async () => {
  // The comment has to stay open after it is hidden, or there would be no "Show again" to press.
  const { world, user } = await openScreen(`${PAGE}?account_id=1&comment_id=4`);
  await press("Hide");
  await press("Show again");
  // The button's effect is seen before the request ends, so the store is polled until it agrees.
  await waitFor(() => expect(comments(world).find("4")!.is_hidden).toBe(false));
  await user.click(await screen.findByRole("button", { name: /More actions/ }));
  await user.click(await screen.findByRole("menuitem", { name: "Delete" }));
  await press("Delete comment", await findDialog());
  await press("Back to the list");
  await screen.findByRole("searchbox");
});

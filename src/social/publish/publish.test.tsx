/*
 * Plays whole visits to a brand's publishing page against a local API whose data lives in a World.
 * Most tests build a World with a few posts, open the page on it, act as a user would, and then
 * check both the words on screen and the stored rows. A change made straight in the World, or
 * through another signed-in user, doesn't pass through the open page; that is how a colleague's
 * work is staged, and why some tests refresh the cache afterwards.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { refresh } from "@/kernel/cache/refresh";
import { choose, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { accounts, ACCOUNTS } from "../../../local-api/social/network/accounts.ts";
import { posts, type PostRow } from "../../../local-api/social/network/posts.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/brand/10/social/publish";
const HOUR = 3_600_000;

/** Only these posts of the seed, in this state. */
function worldWith(changes: Partial<PostRow>, count = 1): World {
  // The count is a budget: the first drafts of account 1 are changed and kept until it is used up,
  // and the other posts are removed. It goes down only when a change succeeds. With a count of 0
  // the world has no posts at all.
  const world = new World();
  for (const { id, account_id, status } of posts(world).all())
    if (count > 0 && status === "draft" && account_id === 1) count -= Number(!!posts(world).change(id, changes));
    else posts(world).remove(id);
  return world;
}
async function chooseInMenu(action: string, row: HTMLElement) {
  // The button is looked for inside the row, as other rows have one too, but the menu item on the
  // whole screen, so the menu needn't be drawn within the row.
  await press(/More actions/, row);
  await userEvent.click(await screen.findByRole("menuitem", { name: action }));
}
/**
 * Fits both a stored row and the body of a request, as both keep the caption and media under
 * payload.
 */
const caption = (text: string) => ({ payload: { caption: text, media: [{ url: "/a.jpg", type: "image" as const }] } });

test("a curator's post is improved, waits for approval, and goes out at the next posting time", async () => {
  const draft = { ...caption("Doors at seven"), event_id: null };
  const { world } = await openScreen(PAGE, { as: USERS.socialCurator, world: worldWith(draft) });
  await chooseInMenu("Edit", await rowOf("Doors at seven"));
  const dialog = await findDialog();
  await press("Improve caption", dialog);
  await within(dialog).findByDisplayValue("Doors at seven. See you there.");
  await userEvent.click(within(dialog).getByLabelText("At the next open posting time"));
  await press("Send for approval", dialog);
  await screen.findByText("Post updated.");
  const [post] = posts(world).all();
  expect(post).toMatchObject({ status: "pending_approval", ai_generated: true });

  // The same world is opened again without naming a user, so the default one takes over from the
  // curator and is offered the approval.
  await openScreen(`${PAGE}?item_id=${post!.id}`, { world });
  await press("Approve & schedule", await rowOf("Doors at seven. See you there."));
  await screen.findByText("Post approved and scheduled.");
  await screen.findByText("Scheduled");
  // Posting times repeat weekly, so eight days are sure to pass the next one, whatever the weekday
  // on which the test runs.
  world.clock.advance(8 * 24 * HOUR);
  // The row taken from the store before the approval is the live one, so it shows the new status
  // without being read again.
  expect(post!.status).toBe("published");
});

test("a post whose answer was lost is kept, offered again, and goes out once", async () => {
  // A count of 0 empties the world, so the number of posts at the end counts only what this test
  // sent.
  const { world, failNext } = await openScreen(PAGE, { world: worldWith({}, 0) });
  await press("Create your first post");
  let dialog = await findDialog();
  await userEvent.click(within(dialog).getByLabelText("Lantern Hall (@lanternhall) · Facebook"));
  await choose("Post type", "Text post", dialog);
  await fill({ Caption: "It's snowing" }, dialog);
  await userEvent.click(within(dialog).getByLabelText("Now"));
  // The server carries the request out, but the page gets status 0 instead of an answer. It can't
  // know whether the post exists, which is the case under test.
  failNext(/POST .*publishing\/posts/, { status: 0, isCarriedOut: true });
  await press("Publish now", dialog);
  await screen.findByText(/We couldn't confirm whether your post was saved/);
  // The old dialog has to be gone before the next is opened, or findDialog could return the one
  // that is closing.
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());

  await press("New post");
  dialog = await findDialog();
  // What was typed is offered, not filled in unasked: the new dialog starts without it until the
  // user asks to go on.
  expect(within(dialog).queryByDisplayValue("It's snowing")).toBeNull();
  await press("Go on with what I typed", dialog);
  await within(dialog).findByDisplayValue("It's snowing");
  await press("Publish now", dialog);
  await screen.findByText("Your post is on its way.");
  // Two requests were sent, and the first was already carried out. One stored post shows that the
  // second was taken as a repeat and not as a new post.
  expect(posts(world).all()).toHaveLength(1);
});

test("whoever edits a post that a colleague publishes meanwhile keeps what they typed in sight", async () => {
  const world = worldWith(caption("Doors at seven"));
  const [post] = posts(world).all();
  await openScreen(PAGE, { world });
  await chooseInMenu("Edit", await rowOf("Doors at seven"));
  const dialog = await findDialog();
  await fill({ Caption: "Doors at half past six" }, dialog);
  // The colleague publishes through the API while the dialog is open, so the page still holds the
  // post as it was. Version 1 is the untouched post's, so this request comes first and the page's
  // save is the late one.
  await signIn(USERS.admin, world).post(`brand/10/social/publishing/posts/${post!.id}/publish`, { lock_version: 1 });
  await press("Save as draft", dialog);
  await within(dialog).findByText(/^This has changed since you opened it/);
  // getByDisplayValue throws when nothing matches, so this line is itself the check that the
  // refused save left the typed caption in the dialog.
  within(dialog).getByDisplayValue("Doors at half past six");
});

test("of two people who edit one post the second is told, also after a reload, and changes nothing else", async () => {
  const world = worldWith(caption("Doors at seven"));
  const [post] = posts(world).all();
  await openScreen(PAGE, { world });
  await chooseInMenu("Edit", await rowOf("Doors at seven"));
  await fill({ Caption: "Doors at half past six" }, await findDialog());
  // The colleague changes the intent as well as the caption. The other person never touches the
  // intent, so the last check can tell whether their save overwrites it.
  const theirs = { payload: caption("Doors at eight").payload, publishing_intent: "last_chance" };
  const change = { ...theirs, action: "draft", lock_version: 1 };
  await signIn(USERS.admin, world).patch(`brand/10/social/publishing/posts/${post!.id}`, change);
  // Spreading the storage makes a plain copy, which later changes to sessionStorage don't reach.
  const stored = Object.entries({ ...sessionStorage });
  await openScreen(PAGE, {
    world,
    // A browser keeps sessionStorage over a reload of the tab. Putting the entries back before the
    // page opens imitates that, so the unsaved text is there again.
    before: () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value)),
  });
  await chooseInMenu("Edit", await rowOf("Doors at eight"));
  // Nothing is typed after the reload, yet the save is refused: the edit still rests on the
  // version from before the colleague's change.
  await press("Save as draft", await findDialog());
  await screen.findByText("Someone else changed this post first. Open it again to go on with what you typed.");
  await chooseInMenu("Edit", await rowOf("Doors at eight"));
  // Going on from the reopened post rests on its present version, so this time the save goes
  // through and replaces the colleague's caption.
  await press("Go on with what I typed", await findDialog());
  await press("Save as draft", await findDialog());
  await rowOf("Doors at half past six");
  // Only the caption was the second person's own change, so the colleague's intent has to survive
  // the save.
  expect(post).toMatchObject({ publishing_intent: "last_chance" });
});

test("nothing is sent to an account that was disconnected meanwhile", async () => {
  const { world, sent } = await openScreen(PAGE, { world: worldWith({}, 0) });
  await press("New post");
  const dialog = await findDialog();
  await userEvent.click(within(dialog).getByLabelText("Lantern Hall (@lanternhall) · Facebook"));
  await choose("Post type", "Text post", dialog);
  await fill({ Caption: "It's snowing" }, dialog);
  // The account is ticked first and disconnected afterwards. The change is made in the store, so
  // the page learns of it only through the refresh on the next line.
  accounts(world).change(ACCOUNTS.facebook, { status: "disconnected" });
  await refresh({ path: "brand/10/social/publishing" });
  await within(dialog).findByLabelText("An account that can't take posts any more");
  await press("Schedule", dialog);
  await within(dialog).findByText("You can't post to one of these accounts any more. Untick it, then try again.");
  // The refusal comes from the page itself: no request to create a post went out.
  expect(sent(/POST .*publishing\/posts/)).toEqual([]);
});

test("a post that was refused says why, and a cancelled one stays here", async () => {
  // The world's remaining draft is moved to account 5 and given the failure, so the row needs no
  // real attempt at posting.
  const failed = {
    ...caption("Win two tickets"),
    account_id: 5,
    status: "failed",
    error_message: "No rights",
  } as const;
  const { world } = await openScreen(PAGE, { world: worldWith(failed) });
  const row = await rowOf("Win two tickets");
  expect(row.textContent).toContain("What went wrong: No rights");
  await chooseInMenu("Cancel post", row);
  await press("Yes, cancel it", await findDialog());
  await screen.findByText("Post cancelled.");
  // Cancelling changes the status and doesn't delete: the row is still in the store.
  expect(posts(world).all()[0]!.status).toBe("cancelled");
});

test("a post for several accounts is changed on one at a time, and reads as posted once it is out on all of them", async () => {
  // The shared composer_group_id is what ties the two rows together. Each is a post of its own,
  // which is why an edit concerns one account only.
  const group = { ...caption("Doors at seven"), status: "scheduled", composer_group_id: "group-1" } as const;
  const { world } = await openScreen(PAGE, { world: worldWith(group, 2) });
  expect(await screen.findAllByText("Part of a multi-account post")).toHaveLength(2);
  await chooseInMenu("Edit", screen.getAllByRole("row")[1]!);
  await within(await findDialog()).findByText(/^This changes the post for this account only/);
  await press("Cancel", await findDialog());
  // Both posts have to be out before either row reads "Posted to 2 accounts", and the page sees
  // the new status only after the refresh.
  for (const { id } of posts(world).all()) posts(world).change(id, { status: "published" });
  await refresh({ path: "brand/10/social/publishing" });
  expect(await screen.findAllByText("Posted to 2 accounts")).toHaveLength(2);
});

test("in the calendar a day shows its posts, and a post moves to another day at its time", async () => {
  const now = new Date();
  // Date.UTC carries an overflowing month into the next year: in December the month index is 12,
  // which gives January. Next month also keeps the post in the future on whatever day the test
  // runs.
  const nextMonth = (day: number) => new Date(Date.UTC(now.getUTCFullYear(), now.getUTCMonth() + 1, day));
  const soon = nextMonth(10).toISOString().slice(0, 10);
  const scheduled = { ...caption("One week to go"), status: "scheduled", scheduled_at: `${soon} 12:00:00` } as const;
  const { world } = await openScreen(`${PAGE}?tab=calendar`, { world: worldWith(scheduled) });
  await press("Next month");
  // The end of the pattern keeps out days with more posts, such as ", 11 posts".
  await press(/, 1 post$/);
  const panel = await findDialog();
  await within(panel).findByText("One week to go");
  await press(/More actions: One week to go/, panel);
  await userEvent.click(await screen.findByRole("menuitem", { name: "Change date" }));
  const dialog = await screen.findByRole("dialog", { name: "Move this post to another day" });
  // The button stays disabled until another day is chosen, so a move to the same day can't be
  // sent.
  expect(within(dialog).getByRole("button", { name: "Move post" }).matches(":disabled")).toBe(true);
  await fill({ "New date": nextMonth(11).toLocaleDateString("en-GB") }, dialog);
  // Tab leaves the date field, which ends the typing before the button is pressed.
  await userEvent.tab();
  await press("Move post", dialog);
  await screen.findByText("Post moved to the new date.");
  // The time of day must survive the move while the date must not, so the two are checked apart.
  expect(posts(world).all()[0]!.scheduled_at).toMatch(/ 12:00:00$/);
  expect(posts(world).all()[0]!.scheduled_at).not.toContain(soon);
});

test("an account's posting times are changed", async () => {
  await openScreen(PAGE);
  await press("Posting times");
  await press("Edit: Lantern Hall (@lanternhall) · Facebook", await findDialog());
  const dialog = await findDialog();
  await press("Remove this time: Tuesday 18:00", dialog);
  await press("Save posting times", dialog);
  await screen.findByText("Posting times saved.");
  // The removed Tuesday is the only difference: the other two weekly times stay as they were.
  await screen.findByText("Your posting times: Thursday 18:30, Saturday 11:00");
});

test("a brand voice is written from the posts, and then used", async () => {
  await openScreen(PAGE);
  await press("Brand voice");
  await press("Write it from my posts");
  await press("Use this voice");
  await screen.findByText("Brand voice in use.");
  // getAllByText throws while there is no match, so this waits for the label to appear and also
  // for it to stand in one place only.
  await waitFor(() => expect(screen.getAllByText("In use")).toHaveLength(1));
});

test("a post whose account is gone says what can be done about it", async () => {
  const world = worldWith(caption("Doors at seven"));
  // Set on the stored row before the page opens, so no refresh is needed, unlike in the test where
  // an account is disconnected meanwhile.
  accounts(world).find(ACCOUNTS.instagram)!.status = "revoked";
  await openScreen(PAGE, { world });
  const row = await rowOf("Doors at seven");
  await within(row).findByText("An account that can't take posts any more");
  await chooseInMenu("Edit", row);
  await press("Save as draft", await findDialog());
  await screen.findByText(/Reconnect the account, or cancel the post/);
});

test("an account that is only listed for its old posts names them, and takes no new ones", async () => {
  // Without a username the label is just the name and the platform, "Lantern Nights · Facebook",
  // with no handle in brackets.
  const page = { platform: "facebook", username: null };
  const data = [
    { ...page, id: 1, display_name: "Lantern Hall", status: "token_expired" },
    { ...page, id: 2, display_name: "Lantern Nights", status: "limited" },
  ];
  // The post belongs to account 1, the one with the expired token. Its name must still be found
  // for the row, but trying again must not be offered.
  const failed = { ...caption("Doors at seven"), status: "failed" } as const;
  await openScreen(PAGE, {
    world: worldWith(failed),
    // The answer is set before the page opens, so the very first request for accounts already gets
    // it.
    before: ({ answerWith }) => answerWith(/GET .*publishing\/accounts/, { data }),
  });
  const row = await rowOf("Doors at seven");
  within(row).getByText("Lantern Hall");
  expect(within(row).queryByRole("button", { name: "Try again" })).toBeNull();
  await press("New post");
  const dialog = await findDialog();
  // Only the limited account can take a post, and as the single choice it is ticked from the
  // start.
  expect(within(dialog).getByLabelText("Lantern Nights · Facebook")).toHaveProperty("checked", true);
  expect(within(dialog).queryByLabelText(/Lantern Hall/)).toBeNull();
});

test("a post that nobody approved in time says so, and goes out as soon as it is approved", async () => {
  // The due time has passed, so the button reads "Publish now" and not "Approve & schedule", as it
  // does for a post due in 2099.
  const due = { status: "pending_approval", scheduled_at: "2026-01-02 10:00:00" } as const;
  await openScreen(PAGE, { world: worldWith({ ...caption("Doors at seven"), ...due }) });
  const row = await rowOf("Doors at seven");
  await within(row).findByText(/^Was due 2 Jan 2026/);
  await press("Publish now", row);
  await screen.findByText("Your post is on its way.");
});

test("a scheduled post is published ahead of its time only once that is confirmed", async () => {
  const later = { status: "scheduled", scheduled_at: "2099-01-02 10:00:00", event_id: 101 } as const;
  const world = worldWith({ ...caption("Doors at seven"), ...later });
  // The post is tied to event 101, and that event is unpublished, so the confirmation has two
  // things to say.
  world.events.change("101", { status: "unpublished" });
  const { sent } = await openScreen(PAGE, { world });
  const row = await rowOf("Doors at seven");
  await chooseInMenu("Publish now", row);
  await within(await findDialog()).findByText(/^It goes out to Instagram straight away/);
  await within(await findDialog()).findByText(/^This event isn't published yet/);
  await press("Not yet", await findDialog());
  // Opening the confirmation and declining it must send nothing; only the second round publishes.
  expect(sent(/POST .*\/publish$/)).toEqual([]);
  await chooseInMenu("Publish now", row);
  await press("Publish now", await findDialog());
  await screen.findByText("Your post is on its way.");
});

// Neither answer holds a post. The action has to count as done because the request succeeded, not
// because a post could be read from it.
test.each([{ data: null }, { status: "ok" }])(
  "what the platform does to a post counts as done with %j",
  async (answer) => {
    const due = { status: "pending_approval", scheduled_at: "2099-01-02 10:00:00" } as const;
    const { answerWith } = await openScreen(PAGE, { world: worldWith({ ...caption("Doors at seven"), ...due }) });
    // Set after the page has opened, and only for approving and publishing, so the list itself is
    // still read from the world.
    answerWith(/POST .*\/(approve|publish)/, answer);
    await press("Approve & schedule", await rowOf("Doors at seven"));
    await screen.findByText("Post approved and scheduled.");
  },
);

test("who moves a post that waits for approval hasn't approved it, and who corrects it reads that it will go out", async () => {
  const due = { status: "pending_approval", scheduled_at: "2099-01-02 10:00:00" } as const;
  const { world } = await openScreen(PAGE, { world: worldWith({ ...caption("Doors at seven"), ...due }) });
  await chooseInMenu("Change date", await rowOf("Doors at seven"));
  // The date is typed day first: 3 January, one day after the old date. The time of 10:00:00 isn't
  // typed and has to be kept.
  await fill({ "New date": "03/01/2099" }, await findDialog());
  await userEvent.tab();
  await press("Move post", await findDialog());
  await screen.findByText("Post moved. It now waits for an owner or admin to approve it.");
  expect(posts(world).all()[0]).toMatchObject({ status: "pending_approval", scheduled_at: "2099-01-03 10:00:00" });
  await chooseInMenu("Edit", await rowOf("Doors at seven"));
  await press("Schedule", await findDialog());
  // Saving the edit with "Schedule" does approve the post, unlike the move before it. The stored
  // status is polled, as no message is waited for here.
  await waitFor(() => expect(posts(world).all()[0]!.status).toBe("scheduled"));
});

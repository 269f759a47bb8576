/*
 * Plays event updates through the calendar screen against the local API, whose `World` holds the
 * data. The tests press and fill as a user would, then check the texts on screen and, in most
 * cases, the stored records. A test that needs other data builds its world first and hands it to
 * `openScreen`; the others use the world that `openScreen` returns. Awaiting each text matters, as
 * it shows that the step before has finished.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { refresh } from "@/kernel/cache/refresh";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { HOUR } from "../../../local-api/clock.ts";
import { dmTemplates } from "../../../local-api/social/campaigns/templates.ts";
import { posts } from "../../../local-api/social/network/posts.ts";
import { eventUpdates } from "../../../local-api/social/network/event-updates.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { toApiTime } from "../../../local-api/times.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Opens the calendar narrowed to event 101, for which the local data already has update 1 in
 * progress.
 */
const CALENDAR = "/brand/10/social/publish?tab=calendar&context=event&event_id=101";
const UPDATES = "brand/10/social/event-updates/101";

test("paused posts go on, then a new update holds the event's posts back and has drafts written to check here", async () => {
  const { world } = await openScreen(CALENDAR);
  // The banner's parent narrows the first press, because the question that follows has a button of
  // the same name.
  const banner = (await screen.findByText("An update is in progress and promotional posts are paused")).parentElement!;
  await press("Resume posts", banner);
  await press("Resume posts", await findDialog());
  await screen.findByText("Your posts are back on. 1 post is scheduled again.");

  await press("Post an update");
  const dialog = await screen.findByRole("dialog", { name: /^Post an update about/ });
  await press("Next", dialog);
  await fill({ "What has changed?": "Doors open at eight" }, dialog);
  await press("Next", dialog);
  await press("Next", dialog);
  await within(dialog).findByText("Doors open at eight");
  await press("Start update", dialog);
  await screen.findByText("Your update has started");
  await screen.findByText("5 promotional posts are paused.");
  // Looks at the whole world and not only at the screen: no post may still be scheduled.
  expect(posts(world).all(({ status }) => status === "scheduled")).toEqual([]);
  // Starting an update also saves a reply for fans, which is the newest template and carries the
  // reason.
  expect(dmTemplates(world).all().at(-1)!.body).toContain("Doors open at eight");

  // The drafts become ready by the world's clock. Moving it on and refreshing the path spares the
  // test a real wait of three seconds.
  world.clock.advance(3000);
  await refresh({ path: UPDATES });
  await screen.findByText("4 drafts are ready to check.");
  // The count of drafts can be on screen before the drafts themselves have loaded, so this has to
  // be tried until all four are there.
  await waitFor(() => expect(screen.getAllByText(/An update: Doors open at eight/)).toHaveLength(4));
});

test("an update that holds no posts back is ended, not resumed", async () => {
  const world = new World();
  // With its list of paused posts emptied, the update has nothing to bring back, and the button
  // reads "End update" in place of "Resume posts".
  eventUpdates(world).change("1", { paused: [] });
  await openScreen(CALENDAR, { world });
  await press("End update");
  const dialog = await findDialog();
  await within(dialog).findByText("End this update?");
  await press("End update", dialog);
  await screen.findByText("The update has ended.");
});

test("a paused post that somebody corrects goes out at its time, and resuming leaves it alone", async () => {
  const world = new World();
  const [post] = posts(world).all(({ status }) => status === "paused");
  // One hour after the world's start keeps the post's time ahead, so it can still be scheduled
  // after the edit.
  const soon = new Date(Number(world.startedAt) + HOUR);
  // Changes the stored record itself, before the screen loads it. The checks further down read the
  // same object and so see what the API wrote to it.
  post!.scheduled_at = toApiTime(soon);
  await openScreen(CALENDAR, { world });
  const day = soon.toLocaleDateString("en-GB", { day: "numeric", month: "long", year: "numeric" });
  await press(new RegExp(`^${day}.*post`));
  const panel = await findDialog();
  await press(`More actions: ${post!.payload.caption}`, panel);
  await userEvent.click(await screen.findByRole("menuitem", { name: "Edit" }));
  const composer = await screen.findByRole("dialog", { name: "Edit post" });
  await fill({ Caption: "Doors at eight" }, composer);
  await press("Schedule", composer);
  await within(panel).findByText("Doors at eight");
  expect(post).toMatchObject({ status: "scheduled", payload: { caption: "Doors at eight" } });
  await press("Close", panel);
  await press("End update");
  await press("End update", await findDialog());
  // The edit has already moved the post from paused to scheduled, so ending the update counts it
  // as unchanged and leaves its status alone.
  await screen.findByText(/1 post stayed as it was/);
  expect(post!.status).toBe("scheduled");
});

test("who resumes after a colleague is told, and whose update came second sees the first", async () => {
  const { world } = await openScreen(CALENDAR);
  await screen.findByText(/Started by/);
  // A second user on the same world. Requests made this way bypass the screen, which goes on
  // showing what it loaded before.
  const theirs = signIn(USERS.admin, world);
  // Ends the update behind the screen's back, so the resume pressed next carries an outdated lock
  // version and is refused.
  await theirs.post(`${UPDATES}/1/resume`, { lock_version: 1 });
  await press("Resume posts");
  await press("Resume posts", await findDialog());
  await screen.findByText("Someone else changed this update a moment ago. Check it and try again.");

  await press("Post an update");
  const dialog = await screen.findByRole("dialog", { name: /^Post an update about/ });
  await fill({ "What has changed?": "Doors open at eight" }, dialog);
  await press("Next", dialog);
  await press("Next", dialog);
  // Has to come after the dialog was filled in and before it is sent: only then does the second
  // start meet an update that began in the meantime.
  await theirs.post(UPDATES, { reason: "It's sold out", options: {} });
  await press("Start update", dialog);
  await screen.findByText("Someone on your team started an update for this event before you.");
  // The later start gets the colleague's update back and adds none of its own.
  expect(eventUpdates(world).all(({ status }) => status === "active")).toHaveLength(1);
});

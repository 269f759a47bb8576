/*
 * Plays a user on the assistant's page against a `World` that holds the server's data, and checks
 * what the screen says, what the world's rows have become, or both. When a test alters a row
 * matters: before `openScreen` it sets the scene, afterwards it stands for somebody else's change
 * that the page doesn't know of yet. Many numbers and titles come from the seeded data, so a
 * change there can call for a change here.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { settingsOf, suggestions } from "../../../local-api/social/assistant/suggestions.ts";
import { ACCOUNTS } from "../../../local-api/social/network/accounts.ts";
import { comments } from "../../../local-api/social/network/comments.ts";
import { posts } from "../../../local-api/social/network/posts.ts";
import { eventUpdates } from "../../../local-api/social/network/event-updates.ts";
import { USERS } from "../../../local-api/seed.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/brand/10/social/assistant";
/**
 * Several cards can bear the same title, so the first on the page is taken. The query waits for
 * one to appear and fails if none does, which is why the `!` holds.
 */
const cardOf = async (title: string) => (await screen.findAllByRole("listitem", { name: title }))[0]!;

test("an approved reply reaches the fan, and the suggestion goes to the decided ones", async () => {
  const { world } = await openScreen(`${PAGE}?kind=reply`);
  const title = "Answer a question under a post";
  const card = await cardOf(title);
  // The last matching row in the world is the one whose card comes first on the page.
  const [first] = suggestions(world)
    .all((row) => row.title === title && row.status === "pending")
    .toReversed();
  const { comment_id, original_excerpt } = first!.payload as { comment_id: number; original_excerpt: string };
  await press("Edit", card);
  // Proves that the card and the row picked above belong together, before the answer is looked for
  // under that row's comment.
  within(card).getByText(original_excerpt);
  await fill({ Reply: "At seven. See you!" }, card);
  await press("Approve with changes", card);
  await screen.findByText("Reply sent");
  expect(comments(world).find(comment_id)!.replies).toMatchObject([{ text: "At seven. See you!" }]);
  // The count follows from the seeded suggestions.
  await screen.findByRole("tab", { name: "Ready (14)" });
});

test("a post's time on another clock than the viewer's says whose it is", async () => {
  const world = new World();
  const [row] = suggestions(world).all(({ kind, status }) => kind === "post" && status === "pending");
  // The zone is set on the event, not on the suggestion, and before the page opens, so that the
  // first answer already carries it.
  world.events.find(row!.event_id!)!.timezone = "Asia/Tokyo";
  row!.title = "Tell Kyoto";
  // The stored time is UTC. Tokyo is nine hours ahead, so 10:00 must read 19:00. The far year
  // keeps the post from counting as one whose time has passed.
  Object.assign(row!.payload, { scheduled_at: "2099-01-02 10:00:00" });
  await openScreen(`${PAGE}?kind=post`, { world });
  await within(await cardOf("Tell Kyoto")).findByText(/Goes out 2 Jan 2099, 19:00 \(Asia\/Tokyo\)/);
});

test("a refused decision puts the suggestion back and shows the newer copy", async () => {
  const { world, sent } = await openScreen(`${PAGE}?kind=campaign`);
  const [row] = suggestions(world).all(({ kind, status }) => kind === "campaign" && status === "pending");
  // The page still holds the older version, so its approval will be refused. The new title makes
  // the newer copy recognisable on screen.
  Object.assign(row!, { lock_version: 2, title: "Tell them on Friday" });
  await press("Approve message");
  await press("Not yet", await findDialog());
  // Declining the question must send nothing at all.
  expect(sent("/approve")).toEqual([]);
  await press("Approve message");
  await within(await findDialog()).findByText("The messages go out straight away, one to each person.");
  await press("Start sending", await findDialog());
  await screen.findByText(/Someone else changed this suggestion first/);
  await cardOf("Tell them on Friday");
  // The refused approval has left the row undecided, so the card that came back is telling the
  // truth.
  expect(row!.status).toBe("pending");
});

test("what was typed stays when somebody else decides first, and is given up only when asked", async () => {
  const { world, user } = await openScreen(`${PAGE}?kind=campaign,reply`);
  const title = "Answer a message";
  const card = await cardOf(title);
  await user.click(within(card).getByRole("checkbox"));
  screen.getByRole("region", { name: "Chosen suggestions" });
  await press("Edit", card);
  // A card that is being edited can't stay among the chosen ones.
  expect(screen.queryByRole("region", { name: "Chosen suggestions" })).toBeNull();
  await fill({ Reply: "We open at six." }, card);
  // Changes each row of that title, so it doesn't matter which of them the open card shows.
  for (const row of suggestions(world).all((each) => each.title === title))
    Object.assign(row, { status: "applied", lock_version: 2 });
  await press("Approve with changes", card);
  await within(card).findByText(/Someone else has already decided/);
  // An approval with edits leaves its card in the list while it is sent, so the typed text
  // survives the refusal.
  expect(within(card).getByLabelText(/^Reply/)).toHaveProperty("value", "We open at six.");
  await press("Cancel", card);
  await press("Discard changes", await findDialog());
  // Only giving up the text lets the decided suggestion leave the list.
  await waitFor(() => expect(card.isConnected).toBe(false));
});

test("several suggestions, or all of an event, are approved without a question unless they write to fans", async () => {
  const world = new World();
  const name = "Ask who opens for The Velvet Foxes";
  // Without a time the post goes out on approval, which is what the sentence about the chosen post
  // further down relies on.
  for (const { payload } of suggestions(world).all(({ title }) => title === name))
    Object.assign(payload, { scheduled_at: null });
  const { user } = await openScreen(`${PAGE}?event_id=102`, { world });
  const question = "The messages go out straight away, one to each person.";
  await press("Approve all for this event");
  await within(await findDialog()).findByText(question);
  await press("Not now", await findDialog());

  const chosen = () => within(screen.getByRole("region", { name: "Chosen suggestions" }));
  const post = await cardOf(name);
  await user.click(within(post).getByRole("checkbox"));
  chosen().getByText("1 post goes out straight away.");
  // Unticks the post, so that the approval below covers the campaign alone.
  await user.click(within(post).getByRole("checkbox"));

  const title = "Tell fans who wrote to you about The Velvet Foxes";
  await user.click(within(await cardOf(title)).getByRole("checkbox"));
  await press("Approve", screen.getByRole("region", { name: "Chosen suggestions" }));
  // Even a single chosen suggestion brings up the question when it writes to fans.
  await within(await findDialog()).findByText(question);
  within(await findDialog()).getByText("The Velvet Foxes are back: Fans who wrote to you in the last 7 days");
  await press("Start sending", await findDialog());
  await screen.findByText("1 suggestion approved");
  expect(suggestions(world).all((row) => row.title === title && row.status === "pending")).toEqual([]);
});

test("a suggested post says that nobody can open its event's page yet, and so does the approval of all", async () => {
  const world = new World();
  // Has to happen before the page opens, since the notice is expected on the card as first shown.
  world.events.change("102", { status: "unpublished" });
  const notice = /^This event isn't published yet/;
  await openScreen(`${PAGE}?event_id=102&kind=post`, { world });
  await within(await cardOf("Ask who opens for The Velvet Foxes")).findByText(notice);
  await press("Approve all for this event");
  await within(await findDialog()).findByText(notice);
});

test("a dismissal can be taken back", async () => {
  const { world } = await openScreen(`${PAGE}?kind=flow`);
  await press("Dismiss");
  await screen.findByText("No suggestions match your filters");
  await press("Undo");
  await cardOf("Send the ticket link to fans who ask for it");
  // The list was empty after the dismissal, so the one pending flow is the one that was taken
  // back.
  expect(suggestions(world).all(({ kind, status }) => kind === "flow" && status === "pending")).toHaveLength(1);
});

test("whoever approves a post on its own reads that an update has changed something about its event", async () => {
  const world = new World();
  // Nothing was on the schedule when it began.
  eventUpdates(world).all()[0]!.options.pause_promotional_posts = false;
  await openScreen(`${PAGE}?kind=post`, { world });
  const news = /^Your update for Winter Lights: Opening Night is in progress/;
  await within(await cardOf("Say when the doors open")).findByText(news);
  // The other event has no update in progress, so its post must stay free of the news.
  expect(within(await cardOf("Ask who opens for The Velvet Foxes")).queryByText(/is in progress/)).toBeNull();
});

test("everything of one event is approved in one go, but for what lacks a picture or is held back by an update", async () => {
  const { world } = await openScreen(`${PAGE}?event_id=101`);
  // Counted before anything is approved, for the comparison at the end.
  const before = posts(world).all().length;
  await press("Approve all for this event");
  // Held back at first because of the update; once the posts are resumed, it no longer stands in
  // the way.
  await within(await findDialog()).findByText("Say when the doors open: paused while your event update is in progress");
  await press("Not now", await findDialog());
  await press("Resume posts");
  await press("Resume posts", await findDialog());
  await screen.findByText(/Your posts are back on/);

  await press("Approve all for this event");
  const dialog = await findDialog();
  within(dialog).getByText("Show how the lanterns are hung: needs an image first");
  await press("Approve 6 suggestions", dialog);
  await screen.findByText("6 suggestions approved.");
  // What remains is the suggestion that lacks an image. The pattern asks for a name of at least
  // one character, so unnamed list items don't count.
  await waitFor(() => expect(screen.getAllByRole("listitem", { name: /./ })).toHaveLength(1));
  // Six suggestions are approved but the posts grow by four, as not every kind of suggestion makes
  // a post.
  expect(posts(world).all().length).toBe(before + 4);
});

test("approving all of an event leaves alone what the account filter hides", async () => {
  const { world } = await openScreen(`${PAGE}?event_id=102&account_id=${ACCOUNTS.facebook}`);
  // Counts across all accounts, so it would notice if the approval also took suggestions that the
  // filter hides.
  const waiting = () => suggestions(world).all((row) => row.event_id === 102 && row.status === "pending").length;
  const before = waiting();
  await press("Approve all for this event");
  await press("Approve 1 suggestion", await findDialog());
  await screen.findByText("1 suggestion approved.");
  expect(waiting()).toBe(before - 1);
});

test("owners set how each job runs; others only read it", async () => {
  // The event in the address has no part in the settings; it is there to show at the end that
  // changing tabs keeps it.
  const { user } = await openScreen(`${PAGE}?tab=settings&event_id=7`);
  await choose("Scams in comments", "Do it by itself");
  // The warning belongs to messages that nobody reads first, so automatic work on comments must
  // not bring it up.
  expect(screen.queryByText(/nobody reads it first/)).toBeNull();
  await choose("Messages to fans", "Do it by itself");
  screen.getByText(/writes the message\. It also sends it, and nobody reads it first\.$/);
  await user.click(screen.getByRole("tab", { name: /Ready/ }));
  // Leaving with unsaved changes asks first, and staying keeps them for the save below. After that
  // save the same tab opens without a question.
  await press("Stay", await findDialog());
  await press("Save changes");
  await screen.findByText("Settings saved");
  await user.click(screen.getByRole("tab", { name: /Ready/ }));
  await waitFor(() => expect(location.search).toBe("?event_id=7"));

  await openScreen(`${PAGE}?tab=settings`, { as: USERS.socialSupport });
  await screen.findByText("Only owners and admins can change these settings.");
});

test("whoever keeps their settings after a conflict keeps the other's too", async () => {
  const { world } = await openScreen(`${PAGE}?tab=settings`);
  await choose("Auto-replies", "Off");
  // This is the world's own object, not a copy: changing it acts as another person's save, and the
  // last check reads the outcome from it.
  const saved = settingsOf(world, "10");
  // The other person changes a different job. Were the conflict settled by sending the whole old
  // form, `comment_safety` would fall back to its former mode.
  Object.assign(saved, { jobs: { ...saved.jobs, comment_safety: { mode: "auto" } }, lock_version: 2 });
  await press("Save changes");
  await press("Keep my changes");
  await screen.findByText("Settings saved");
  expect(saved.jobs).toMatchObject({ comment_safety: { mode: "auto" }, auto_replies: { mode: "off" } });
});

test("a brand without the assistant is told so", async () => {
  await openScreen(PAGE, {
    // The failure is arranged before the page asks for its summary. A 404 counts as having no
    // access to the assistant, not as a passing error.
    before: ({ failNext }) => failNext("GET /api/brand/10/social/assistant/suggestions/summary", { status: 404 }),
  });
  await screen.findByText("The assistant isn't available yet");
  expect(screen.queryByRole("tab")).toBeNull();
});

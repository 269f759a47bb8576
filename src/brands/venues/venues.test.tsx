/*
 * Drives the venue screens against a local API, from claiming a venue to editing its page and
 * inviting somebody to it. The screens are worked by their visible labels, while the outcome is
 * read from the screen, from the API's answers or from the `world` behind it. A test changes that
 * world directly to play a teammate who saves while a dialog is open, and uses `failNext` to have
 * a coming request refused. The steps of a test build on each other, so their order matters.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { venueSections } from "../../../local-api/brands/venues/page.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";

const PAGE = "/brand/10/venues/301";
const item = (name: string) => screen.findByRole("listitem", { name });
/**
 * The names of the cards in the order shown. It doesn't wait, so the screen must have settled
 * before it is called.
 */
const headings = () =>
  within(screen.getByRole("list", { name: "What the page says" }))
    .getAllByRole("listitem")
    .map((card) => card.getAttribute("aria-label"));

test("a venue is claimed with a code sent to its own domain, even after a failed link", async () => {
  const { world, user, failNext } = await openScreen("/brand/10/venues");
  await press("Add a venue");
  const dialog = await findDialog();
  await press("Choose", await item("The Cellar Bar"));
  // This domain ends with the venue's own, so a check of the ending alone would let it through.
  await fill({ "Your email address at cellarbar.example": "mara@notcellarbar.example" }, dialog);
  await press("Send the code");
  await screen.findByText("Use an address at cellarbar.example.");
  await fill({ "Your email address at cellarbar.example": "mara@cellarbar.example" }, dialog);
  await press("Send the code");
  await screen.findByText(/m•••@cellarbar.example. It is good for 10 minutes/);
  await fill({ "The code": "1" }, dialog);
  await press("Confirm");
  await screen.findByText("That isn't the code we sent.");
  // The code is read from the message that the local API sent, as the venue's team would read it.
  await fill({ "The code": lastMessageTo(world, "mara@cellarbar.example")!.code! }, dialog);
  await press("Confirm");

  await user.click(await screen.findByRole("radio", { name: /I run the venue/ }));
  // Fails the link once, after the code has been confirmed. Pressing the same button again must
  // finish the claim without a new code.
  failNext("POST /api/brands/10/venue-claims/link", { status: 500 });
  await press("Add the venue");
  await screen.findByText("We could not finish that. Try again in a moment.");
  await press("Add the venue");
  await press("Open the page");
  await screen.findByText("Nothing on the page yet");
  await screen.findByText("Runs the venue");
  screen.getByText("To take somebody off this page, contact Kestrune support.");
});

test("five wrong codes use a code up, and a page is closed to other roles", async () => {
  const api = signIn();
  const email = "mara@cellarbar.example";
  await api.post("venue-claims/302/code", { email });
  // Each try is awaited, so all five have been counted before the right code is sent.
  for (let tries = 0; tries < 5; tries += 1) await api.post("venue-claims/302/confirm", { email, code: "x" });
  const { code } = lastMessageTo(api.world, email)!;
  // The code is the right one this time, so the refusal comes from the count of tries.
  expect((await api.post("venue-claims/302/confirm", { email, code })).status).toBe(429);
  expect((await api.as(USERS.promoter).get("venues/301/page")).status).toBe(403);
  // The claim of venue 302 never got past its code, so its page stays closed to the user who
  // tried.
  expect((await api.get("venues/302/page")).status).toBe(403);
});

test("sections are moved, unpublished, taken off and put back, and the history tells it", async () => {
  const { world, user, failNext } = await openScreen(PAGE);
  // The first move is refused, and the card must go back by itself; only from its old place can
  // the second press move it down.
  failNext("PUT /api/venues/301/page/order", { status: 422 });
  await press("Move down", await item("About the hall"));
  await press("Move down", await item("About the hall"));
  // Looks in the store, since the screen shows a move before the API has answered.
  await waitFor(() => expect(venueSections(world).find("1")?.sortOrder).toBe(1));
  expect(headings()).toEqual(["Getting here", "About the hall"]);

  await press("Take it off the page", await item("Getting here"));
  await press("Take it off", await findDialog());
  await press("Put it back");
  const restored = within(await item("Getting here")).getByLabelText("On the page");
  // The switch is disabled at first, and a click on it then would do nothing.
  await waitFor(() => expect(restored).toHaveProperty("disabled", false));
  await user.click(restored);
  await press("Show what changed");
  // The section came back published: the click on its switch is what made it a draft.
  await screen.findByText("made a section a draft — Getting here");
  await screen.findByText("put a section back — Getting here");

  // Reads the page from outside on the same world, where the moved section must show and the draft
  // must not.
  const { body } = await signIn(USERS.owner, world).get("/_outside/shop/venue/301");
  expect(body).toContain("About the hall");
  expect(body).not.toContain("Getting here");
});

test("a colliding edit shows their words above mine, and saving again keeps theirs but for heading and words", async () => {
  const { world } = await openScreen(PAGE);
  await press("Edit", await item("Getting here"));
  const dialog = await findDialog();
  await fill({ Words: "Take the ferry." }, dialog);
  // A teammate saves while the dialog is open. Raising the version makes the one that the dialog
  // started from out of date, so the first save collides.
  venueSections(world).change("2", { heading: "By tram", body: "Take the tram.", isPublished: false, version: 2 });
  await press("Save", dialog);
  await within(dialog).findByText("Take the tram.");
  await press("Save", dialog);
  // Heading and words are those of the dialog, even though the teammate changed the heading too,
  // but `isPublished` stays as the teammate set it.
  const saved = { heading: "Getting here", body: "Take the ferry.", isPublished: false };
  await waitFor(() => expect(venueSections(world).find("2")).toMatchObject(saved));
});

test("words for a section that is gone are added as a new one", async () => {
  const { world } = await openScreen(PAGE);
  await press("Edit", await item("Is there a cloakroom?"));
  const dialog = await findDialog();
  await fill({ Answer: "Not in summer." }, dialog);
  // The section goes while its dialog is open, so the typed answer has nothing left to be saved
  // to.
  venueSections(world).change("3", { isRemoved: true });
  await press("Save", dialog);
  await press("Add as a new question", dialog);
  // The new section must be a question like the one it replaces, and hold the answer typed before
  // the save failed.
  await waitFor(() =>
    expect(venueSections(world).all().at(-1)).toMatchObject({ id: "1001", kind: "question", body: "Not in summer." }),
  );
});

test("an invitation's link survives sending again, but not cancelling", async () => {
  const { world } = await openScreen(PAGE);
  const email = "booker@lanternhall.example";
  await press("Invite someone");
  await fill({ Email: email }, await findDialog());
  await press("Send invitation");
  await screen.findByText(`Invitation sent to ${email}.`);
  // Taken from the first message, before anything is sent again, so the checks below are about the
  // old link.
  const { path } = lastMessageTo(world, email)!.link!;
  const open = async () => (await signIn(USERS.owner, world).get(path)).status;

  await press("Send again");
  await screen.findByText(`Sent to ${email} again.`);
  expect(await open()).toBe(200);
  await press("Cancel invitation");
  await press("Cancel invitation", await findDialog());
  await screen.findByText("Invitation cancelled.");
  expect(await open()).toBe(404);
});

/*
 * Drives the applications page the way a user would, then checks both what the screen says and
 * which records the local API holds. Opening a screen gives back that API's world, which the tests
 * read and also change behind the page's back, as a colleague would. Failures are arranged just
 * before the press that should meet them. Because the page works asynchronously, a test waits for
 * a text, a dialog or a record before it relies on the result.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { advances } from "../../../local-api/artists/advances.ts";
import { artists } from "../../../local-api/artists/artists.ts";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { links } from "../../../local-api/portals/links.ts";
import { applicationReviews, applications } from "../../../local-api/site/applications.ts";
import { USERS } from "../../../local-api/seed.ts";
import { venueOffers } from "../../../local-api/venue-operations/offers.ts";
import { World } from "../../../local-api/world.ts";

const PAGE = "/event/101/management/applications";
/**
 * Returns a promise that waits for the dialog with this accessible name, so callers have to await
 * it before looking inside.
 */
const drawer = (name: string) => screen.findByRole("dialog", { name });

test("an accepted act has its booking and advance, and its offer follows once there is a fee", async () => {
  const { world, failNext } = await openScreen(`${PAGE}?application=1`);
  const opened = await drawer("Orla Finch");
  await press("Accept", opened);
  // The request is carried out but its answer is lost, so the page can't know whether the act was
  // added. This has to be set before the press that sends it.
  failNext("POST /api/event/101/applications/1/accept", { status: 0, isCarriedOut: true });
  const dialog = await screen.findByRole("dialog", { name: "Accept Orla Finch?" });
  await press("Accept", dialog);
  await within(dialog).findByText(/may have been/);
  await press("Finish adding it", dialog);

  // Waiting for this text ensures that the second attempt has finished before the records are
  // counted.
  await within(opened).findByText("Some of this hasn't been made yet.");
  within(opened).getByText("No offer yet");
  const made = artists(world).all(({ display_name }) => display_name === "Orla Finch");
  // Two attempts were made and the first was carried out, so a second act here would mean that
  // repeating isn't recognised.
  expect(made).toHaveLength(1);
  // The artist's id is converted because the advance stores it as a number.
  expect(advances(world).all(({ talent_booking_id }) => talent_booking_id === Number(made[0]!.id))).toHaveLength(1);

  await press("Finish adding it", opened);
  const finish = await screen.findByRole("dialog", { name: "Finish adding Orla Finch" });
  await press("Finish adding it", finish);
  // Without a fee, pressing the button must not make an offer. The same dialog is then used again
  // with the fee filled in.
  expect(venueOffers(world).all(({ performer_name }) => performer_name === "Orla Finch")).toEqual([]);
  await fill({ Fee: "450" }, finish);
  await press("Finish adding it", finish);
  await within(opened).findByText("Offer made");
  const [offer] = venueOffers(world).all(({ performer_name }) => performer_name === "Orla Finch");
  // The fee is typed in whole units and kept in cents: 450 becomes 45,000. The offer has to point
  // to the same booking that the lost answer belonged to.
  expect(offer).toMatchObject({ guarantee_cents: 45_000, talent_booking_id: Number(made[0]!.id) });
  expect(artists(world).find(made[0]!.id)).toMatchObject({ fee_amount_cents: 45_000 });
});

test("an application that a colleague has decided meanwhile isn't decided again unseen", async () => {
  const { world } = await openScreen(`${PAGE}?application=3`);
  const opened = await drawer("Build a lantern that floats");
  await press("Decline", opened);
  const dialog = await screen.findByRole("dialog", { name: "Decline Build a lantern that floats?" });
  // Changed directly in the world after the question was opened, so the dialog was opened on an
  // older state than the server now has.
  applications(world).change("3", { version: 7, status: "accepted" });
  // The page hears of it, and the user is still reading the question.
  await queryClient.invalidateQueries();
  // A reason of nothing but spaces counts as none, which the last check sees as null in the
  // history.
  await fill({ "Reason (optional)": "   " }, dialog);
  await press("Decline", dialog);
  await within(dialog).findByText(/This has changed since/);
  // The first press must leave the colleague's decision in place. Only the second, made after the
  // message has been shown, may overrule it.
  expect(applications(world).find("3")?.status).toBe("accepted");
  await press("Decline", dialog);
  await waitFor(() => expect(applications(world).find("3")?.status).toBe("rejected"));
  expect(applications(world).find("3")?.history.at(-1)).toMatchObject({ to: "rejected", reason: null });
});

test("scores that lie apart say so, and nothing that an applicant gives as an address leads elsewhere", async () => {
  // The world is made and changed before the screen opens, so the first load already contains
  // these addresses.
  const world = new World();
  applications(world).change("2", {
    speaker_photo_url: "javascript:alert(1)",
    speaker_links: { website: "javascript:alert(2)", music: "rook.example/live" },
  });
  await openScreen(`${PAGE}?stage=in_review&application=2`, { world });
  const opened = await drawer("How a quay became a stage");
  await within(opened).findByText("Average 4 from 1 score");
  // With the 4 that is there, a 2 gives (4 + 2) / 2 = 3. The scores then lie 2 apart, which is
  // enough for the remark about differing opinions.
  await press("2", opened);
  await press("Save score", opened);
  await within(opened).findByText("Average 3 from 2 scores · opinions differ");
  expect(applicationReviews(world).all(({ applicationId }) => applicationId === "2")).toHaveLength(2);
  // The address is still shown as text, so the moderator can read what was given; it just isn't a
  // link.
  within(opened).getByText("javascript:alert(2)");
  // An address typed without a scheme is expected to become an https link.
  expect(within(opened).getByRole<HTMLAnchorElement>("link", { name: "rook.example/live" }).protocol).toBe("https:");
  expect(within(opened).queryByRole("img", { name: "Speaker headshot" })).toBeNull();
  // Looks at all links in the drawer, not just the speaker's, and compares the protocol as the
  // browser resolves it.
  expect([...opened.querySelectorAll("a")].map(({ protocol }) => protocol)).not.toContain("javascript:");
});

test.each(["0", "-2", "1.5"])("an address with the application %s opens none", async (id) => {
  await openScreen(`${PAGE}?application=${id}`);
  // Waits for the list first; otherwise the missing dialog could simply mean that the page hadn't
  // loaded yet.
  await screen.findByText("Build a lantern that floats");
  expect(screen.queryByRole("dialog")).toBeNull();
});

test("a reviewer gets a link of their own, which stops when they are removed", async () => {
  const { world } = await openScreen(PAGE);
  await press("Forms and reviewers");
  const setup = await drawer("Forms and reviewers");
  await press("Add a reviewer", setup);
  const dialog = await screen.findByRole("dialog", { name: "Add a reviewer" });
  await fill({ Name: "Ned Park", Email: "ned@park.example" }, dialog);
  await press("Add a reviewer", dialog);
  await within(setup).findByText("Ned Park");
  await press("More actions: Ned Park", setup);
  (await screen.findByRole("menuitem", { name: "Send their review link" })).click();
  // The message has to exist before the next line reads its link without a check for null.
  await waitFor(() => expect(lastMessageTo(world, "ned@park.example")).toBeTruthy());
  // Drops the first character of the path; the rest is the key under which the link is stored.
  const address = lastMessageTo(world, "ned@park.example")!.link!.path.slice(1);
  expect(links(world).find(address)).toMatchObject({ person: "Ned Park", stoppedAt: null });
  await press("More actions: Ned Park", setup);
  (await screen.findByRole("menuitem", { name: "Remove" })).click();
  await press("Remove", await screen.findByRole("dialog", { name: "Remove reviewer?" }));
  // The link's record stays after the reviewer is removed and is marked with the time it was
  // stopped, so the test looks for that mark rather than for a missing record.
  await waitFor(() => expect(links(world).find(address)?.stoppedAt).toBeTruthy());
});

test("a talk is filled in from a text about its speaker, and added", async () => {
  const { world, failNext } = await openScreen(PAGE);
  await press("Add a talk");
  const dialog = await findDialog();
  // Pressed with the field still empty, to see the hint that asks for a text.
  await press("Fill in the details", dialog);
  await within(dialog).findByText("Paste a link or some bio text first.");
  const bio = "Ada Moss is Head of Light at Northshade. She has lit halls for ten years.";
  await fill({ "Import from a link or bio": bio, Title: "Dark stages" }, dialog);
  // Fails one request only: the same button, pressed again with the same text, succeeds.
  failNext("POST /api/event/101/speaker-import", { status: 500 });
  await press("Fill in the details", dialog);
  await within(dialog).findByText(/We couldn't read that/);
  await press("Fill in the details", dialog);
  await within(dialog).findByText(/Filled in from what we found/);
  await press("Add talk", dialog);
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());
  const [added] = applications(world).all(({ title }) => title === "Dark stages");
  // Name and company were never typed into their own fields; they come from the text about the
  // speaker. The title was typed by hand and has to survive the filling in.
  expect(added).toMatchObject({ speaker_name: "Ada Moss", speaker_company: "Northshade", status: "submitted" });
  await screen.findByText("Dark stages");
});

test("whoever doesn't manage the programme reads why there is nothing to see", async () => {
  // Opens the page as a crew member, who should get an explanation instead of the list.
  await openScreen(PAGE, { as: USERS.crew });
  await screen.findByText(/for people who manage the event's programme/);
});

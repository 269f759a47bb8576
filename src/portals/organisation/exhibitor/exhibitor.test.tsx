/*
 * Drives the exhibitor's and the sponsor's pages through their visible controls, then checks the
 * screen and the records of a simulated server. Each test opens a page with openScreen and works
 * on the world behind it; handing that world to a second openScreen opens another page over the
 * records as they now stand. failNext makes a chosen request fail, here with isCarriedOut set, so
 * that the write takes effect although its answer is lost.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press, rowOf } from "@/test/screen";
import { messagesOf } from "../../../../local-api/outside/messages.ts";
import { organisations } from "../../../../local-api/people/organisations.ts";
import { exhibitors } from "../../../../local-api/site/exhibitors.ts";
import { boothStaff, leads } from "../../../../local-api/site/leads.ts";
import { exhibitorMeetings, meetings, meetingTimes } from "../../../../local-api/site/networking.ts";
import { World } from "../../../../local-api/world.ts";

/**
 * The const assertion keeps the type at the literal "visitor" instead of widening it to string.
 */
const VISITOR = { as: "visitor" } as const;
/**
 * The exhibitor behind this address is number 7 in the world's records, the id that the checks
 * below use.
 */
const EXHIBITOR = "/organisation/demo-exhibitor";

/**
 * Opens the menu of the named row and clicks one of its entries. The entry is awaited because the
 * menu is rendered after the press.
 */
const pick = async (row: string, name: string) => {
  await press(`More actions: ${row}`);
  (await screen.findByRole("menuitem", { name })).click();
};
test("an exhibitor accepts a meeting at a chosen time, cancels another, and says when it has time", async () => {
  const { world, failNext } = await openScreen(EXHIBITOR, VISITOR);
  // Held across the presses: the check after "Meeting accepted." reads this same object, so it
  // counts on the world changing its records in place.
  const waiting = meetings(world).find("4")!;
  const asked = await rowOf("Time still open");
  await choose("Choose a time", /16:40/, asked);
  // The acceptance reaches the records but the page gets no answer. The success message must still
  // come, which is the case that isDone in useExhibitorMeetingActions describes.
  failNext("bookings/4/accept", { status: 0, isCarriedOut: true });
  await press("Accept", asked);
  await screen.findByText("Meeting accepted.");
  expect(waiting).toMatchObject({ status: "accepted", time_id: 3 });

  // Several bookings can carry this button, so the first one found is used, and its parent limits
  // the press to that booking. The check below expects it to be booking 3.
  await press("Cancel meeting", (await screen.findAllByRole("button", { name: "Cancel meeting" }))[0]!.parentElement!);
  // The question's confirm button has the same words as the one in the row, so the search has to
  // be limited to the dialog.
  await press("Cancel meeting", await findDialog());
  await waitFor(() => expect(meetings(world).find("3")).toMatchObject({ status: "cancelled" }));

  await press("Change");
  await fill({ "How many meetings can you hold at once?": "3" }, await findDialog());
  await press("Save", await findDialog());
  await waitFor(() => expect(exhibitorMeetings(world).find("1")).toMatchObject({ meetings_at_once: 3 }));
  // Counted beforehand so that the check is about the 6 added times and does not depend on how
  // many the world starts with.
  const before = meetingTimes(world).all(({ exhibitor_id }) => exhibitor_id === 7).length;
  await press("Add meeting times");
  await press("Add 6 meeting times", await findDialog());
  await screen.findByText("6 meeting times added.");
  expect(meetingTimes(world).all(({ exhibitor_id }) => exhibitor_id === 7)).toHaveLength(before + 6);
});

test("leads are rated and noted here, and only those who agreed can be reached, until they no longer do", async () => {
  const { world } = await openScreen(EXHIBITOR, VISITOR);
  const nora = leads(world).all(({ name }) => name === "Nora Feld")[0]!;
  const greta = leads(world).all(({ name }) => name === "Greta Holm")[0]!;
  await within(await rowOf("Nora Feld")).findByText(new RegExp(nora.email!));
  // Nora's email has been found by now, so the list is rendered and the absence of Greta's means
  // that it is withheld, not merely late.
  expect(document.body.textContent).not.toContain(greta.email);

  await pick("Nora Feld", "Edit");
  await choose("Rating", "Cold", await findDialog());
  // Somebody of the stand is faster.
  Object.assign(nora, { notes: "Call on Monday", version: 9 });
  // Read after the choice in the form but before any save, so this is the stored rating that must
  // survive the refused saves.
  const rating = nora.rating;
  // The form was opened before the record moved to version 9, so its save is refused. Saving a
  // second time shows that repeating the press does not overwrite the colleague's note either;
  // that takes "Keep my changes".
  for (const _ of ["once", "and again"]) {
    await press("Save", await findDialog());
    await within(await findDialog()).findByRole("button", { name: "Keep my changes" });
  }
  expect(nora).toMatchObject({ rating, notes: "Call on Monday" });
  await press("Keep my changes", await findDialog());
  // The rating changes and the colleague's note stays, because the edit sends the changed fields
  // and not the whole lead.
  await waitFor(() => expect(nora).toMatchObject({ rating: "Cold", notes: "Call on Monday" }));

  await pick("Nora Feld", "Stop contact");
  await press("Stop contact", await findDialog());
  await waitFor(() => expect(document.body.textContent).not.toContain(nora.email));
});

test("emails are drafted for those who agreed, and go out once somebody has read them", async () => {
  const { world, failNext } = await openScreen(EXHIBITOR, VISITOR);
  await press("Draft emails");
  await press("Write drafts", await findDialog());
  await screen.findByText("2 emails drafted.");
  const tunde = leads(world).all(({ name }) => name === "Tunde Ajayi")[0]!;
  // A function, so that the messages are read at the final check and not before the send.
  const written = () => messagesOf(world).all(({ to }) => to === tunde.email);
  // Starts from the Send button and climbs to its list item, so that the menu opened is the
  // draft's and not one with the same name in the list of leads.
  await press(
    "More actions: Tunde Ajayi",
    (await screen.findByRole("button", { name: "Send: Tunde Ajayi" })).closest("li")!,
  );
  (await screen.findByRole("menuitem", { name: "Read and change" })).click();
  await fill({ Subject: " ", Message: " " }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Enter a subject.");
  expect(screen.queryByText("Enter a message.")).toBeNull();
  await fill({ Subject: "The monitors", Message: "Shall we talk?" }, await findDialog());
  await press("Save", await findDialog());
  // The editing dialog must be gone first, or the next findDialog could pick it up instead of the
  // question before sending.
  await waitFor(() => expect(screen.queryByRole("dialog")).toBeNull());

  failNext(/follow-ups.*send/, { status: 0, isCarriedOut: true });
  await press("Send: Tunde Ajayi");
  await within(await findDialog()).findByText(/Shall we talk\?/);
  await press("Send", await findDialog());
  await screen.findByText(`Sent to ${tunde.email}.`);
  // An array in toMatchObject must also agree in length, so a second copy of the email, sent after
  // the lost answer, would fail here.
  expect(written()).toMatchObject([{ subject: "The monitors", text: "Shall we talk?" }]);
});

test("emails can go to those with any rating that the staff have given, also in another language", async () => {
  // Made by hand because the rating has to be in place before the page first reads it.
  const world = new World();
  leads(world).all(({ name }) => name === "Tunde Ajayi")[0]!.rating = "Heiß";
  await openScreen(EXHIBITOR, { ...VISITOR, world });
  await press("Draft emails");
  await choose("To whom", /Heiß/, await findDialog());
  await press("Write drafts", await findDialog());
  await screen.findByText("1 email drafted.");
});

test("the stand's staff get scanners that stop with them, and rate with the exhibitor's own words", async () => {
  const { world } = await openScreen(EXHIBITOR, VISITOR);
  await press("Add stand staff");
  await fill({ Name: "Ida Berg", Email: "ida@fennel.example" }, await findDialog());
  await press("Add", await findDialog());
  const scanner = await screen.findByRole<HTMLAnchorElement>("link", { name: /Open/ });
  // The address is kept as a string, since a new link is shown later and the two are compared.
  const first = scanner.href;
  await press("Done", await findDialog());
  await pick("Ida Berg", "New scanner link");
  await press("Make a new address", await findDialog());
  const { pathname } = new URL((await screen.findByRole<HTMLAnchorElement>("link", { name: /Open/ })).href);
  expect(first).not.toContain(pathname);
  await press("Done", await findDialog());
  await pick("Ida Berg", "Remove");
  await press("Remove", await findDialog());
  await waitFor(() => expect(boothStaff(world).all(({ name }) => name === "Ida Berg")).toEqual([]));

  await press(/^Rating words/);
  // The two words differ in case alone and still count as the same one, so the save is refused.
  await fill({ "Word 1": "hot", "Word 2": "Hot" });
  await press("Save");
  await screen.findByText("Use each word only once.");
  await fill({ "Word 2": "Later" });
  await press("Save");
  // The third word was never touched and comes back as "Cold", so a save carries the whole list
  // and not just the edited words.
  await waitFor(() => expect(exhibitors(world).find("7")!.ratings).toEqual(["hot", "Later", "Cold"]));
  await press("Use the usual words");
  expect(await screen.findByLabelText("Word 2")).toHaveProperty("value", "Warm");
  // This is the renewed address, the one that worked until Ida was removed. Opening it in the same
  // world shows that removal ends the link too.
  await openScreen(pathname, { ...VISITOR, world });
  await screen.findByRole("heading", { name: /turned off|stopped/ });
});

test("a closed page shows its sponsorship and meetings, and offers no change", async () => {
  const { world } = await openScreen("/organisation/demo-sponsor", VISITOR);
  await screen.findByText("2 of 3 done");
  organisations(world).change("5", { archived: true });
  await openScreen(EXHIBITOR, { ...VISITOR, world });
  // Waiting for a booking and a lead makes sure that both sections are rendered. Without that, the
  // list of buttons could be empty and the last check would pass for nothing.
  await screen.findByText("Time still open");
  await screen.findByText("Nora Feld");
  const buttons = screen.getAllByRole("button").map(({ textContent }) => textContent);
  expect(buttons.filter((text) => /accept|decline|cancel|add|save|draft/i.test(text ?? ""))).toEqual([]);
});

/*
 * Tests packs from the list on the screen down to the page that a link opens. Some tests drive the
 * screen with a user, some talk to the local API through a signed-in client, and the last two call
 * the plain rules directly. Screen tests can share their `World` with a second client, which then
 * plays a colleague or a visitor. Time in that world moves by its own clock, so sendings go
 * forward when a test advances it.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen, press } from "@/test/screen";
import { messagesOf } from "../../../local-api/outside/messages.ts";
import { crew, crewFields } from "../../../local-api/people/crew.ts";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";
import { validateDocumentPack } from "./pack-rules";
import { sendStateOf } from "./packs";

const ADDRESS = "/event/101/management/documents?view=packs";

/**
 * Adds `count` crew members to those the world starts with, with ids from 901 on. The first has no
 * email, the second has an address at a domain of its own, and the others are numbered alike.
 */
function worldWithCrew(count: number) {
  const world = new World();
  const base = { ...crewFields, eventId: "101", version: 1, created_at: "", updated_at: "", role: "Rigger" };
  for (let place = 1; place <= count; place++)
    crew(world).add({
      ...base,
      id: String(900 + place),
      name: `Rigger ${place}`,
      email: place === 1 ? null : place === 2 ? "two@silent-post.example" : `rigger${place}@crew.example`,
    });
  return world;
}

test("a pack goes to the whole crew once, and a link opens it until it is stopped", async () => {
  const world = worldWithCrew(22);
  // With the clock stopped, nothing is sent until the test says so, and the progress at 0 can be
  // seen.
  world.clock.stop();
  const { failNext, user } = await openScreen(ADDRESS, { world });
  await user.click(await screen.findByRole("button", { name: "Crew pack" }));
  await press("Send");
  await screen.findByText("1 person has no email address. Share a link with them instead.");
  // Of the 30, eight were there from the start and 22 are added here; the one without an email
  // can't be ticked.
  screen.getByText("29 of 30 ticked");
  // The server carries out the request but the answer is lost, so the screen can't know whether
  // the pack was sent.
  failNext("POST /api/event/101/document-packs/1/send", { status: 0, isCarriedOut: true });
  await press("Send to 29 people");
  await screen.findByText(/may have been saved/);
  // This attempt stops at the check of the links: the lost request has given all 29 a link, which
  // the form hadn't seen yet. The next press goes through, as the form has taken in the new list.
  await press("Send to 29 people");
  expect(await screen.findAllByText("Has a link")).toHaveLength(29);
  await press("Send to 29 people");
  const results = await screen.findByRole("dialog", { name: "Who got the pack" });
  await within(results).findByText("Sent to 0 of 29 so far…");
  world.clock.advance(10_000);
  await within(results).findByText(/^Sent to 28 of 29 on/, {}, { timeout: 4000 });
  const sent = messagesOf(world).all(({ subject }) => subject.startsWith("Crew pack"));
  // Three presses and one lost answer still make one message for each person. All 29 were written,
  // though only 28 count as sent.
  expect(sent).toHaveLength(29);
  expect(new Set(sent.map(({ subject }) => subject)).size).toBe(29);

  // Takes the link out of the message itself, so that what is opened is what the person was given.
  const path = `/api/links${sent.find(({ to }) => to === "rigger5@crew.example")!.link!.path}`;
  const visitor = signIn(USERS.owner, world);
  expect((await visitor.get(path)).data.person.name).toBe("Rigger 5");
  await press("Stop link: Rigger 5", results);
  const question = await screen.findByRole("dialog", { name: "Stop Rigger 5's link?" });
  await user.type(within(question).getByLabelText(/Reason/), "Left the crew");
  await press("Stop link", question);
  await within(results).findByText(/Link stopped · Left the crew/);
  // 410 is HTTP's "Gone": the same path that showed the person's page above has stopped working.
  expect((await visitor.get(path)).status).toBe(410);

  await press("Send again to 1 person", results);
  // Only the person who was missed is ticked, although the others with an email could be too. The
  // total still counts everybody, also the one without an email.
  await screen.findByText("1 of 30 ticked");
});

test("two who send a pack at once write to nobody twice unread", async () => {
  const { user, world, sent } = await openScreen(ADDRESS);
  await user.click(await screen.findByRole("button", { name: "Crew pack" }));
  await press("Send");
  await screen.findByText("8 of 8 ticked");
  // The colleague's request goes straight to the API after the dialog has shown eight people
  // without links, so the user's view is now out of date.
  await signIn(USERS.producer, world).post("event/101/document-packs/1/send", { recipients: ["crew-3", "crew-4"] });
  world.clock.advance(10_000);
  await press("Send to 8 people");
  await screen.findByText(/^This has changed since/);
  expect(await screen.findAllByText("Has a link")).toHaveLength(2);
  // The conflict is found before the sending is asked for, so no such request has left this
  // screen.
  expect(sent("document-packs/1/send")).toEqual([]);
  // All eight are still ticked, including the two with new links. Having been shown the notes, the
  // user may write to them again on purpose.
  await press("Send to 8 people");
  await screen.findByRole("dialog", { name: "Who got the pack" });
});

test("one person's link is told once, also to somebody whom a colleague has just added", async () => {
  const { user, world } = await openScreen(ADDRESS);
  await user.click(await screen.findByRole("button", { name: "Crew pack" }));
  await press("Share a link");
  const dialog = await screen.findByRole("dialog", { name: "Share a link to Crew pack" });
  await user.click(within(dialog).getByRole("combobox"));
  await screen.findByRole("option", { name: "Yusuf Karim" });
  // Added while the options are already open. The next line finds the new person without the
  // dialog being opened again, so the list must follow changes to the crew.
  await signIn(USERS.producer, world).post("event/101/crew", { name: "Ana Ruiz" });
  await user.click(await screen.findByRole("option", { name: "Ana Ruiz" }));
  await press("Get the link", dialog);
  await screen.findByRole("img", { name: "QR code for Ana Ruiz's pack" });
  expect(screen.getByRole("link", { name: "Open link" }).getAttribute("href")).toMatch(/pack\/\w+/);
  await press("Done");
  await screen.findByText(/^Link shared/);
});

test("whoever is removed from the crew opens no pack any more", async () => {
  const client = signIn(USERS.owner);
  // Makes the link at once and gives back a function that opens it, so the same link can be tried
  // after something has changed.
  const openerFor = async (recipient: string) => {
    const made = await client.post("event/101/document-packs/1/links", { recipient });
    return async () => (await client.get(`/api/links${new URL(made.data.url).pathname}`)).status;
  };
  // Both links are made before anybody is removed. The second shows that only the removed person's
  // link stops, not those of the whole pack.
  const [gone, stays] = [await openerFor("crew-3"), await openerFor("crew-4")];
  await client.delete("event/101/crew/3");
  expect([await gone(), await stays()]).toEqual([410, 200]);
});

test("an act finds its own contract and rider in its pack, and nobody else's", async () => {
  const client = signIn(USERS.owner);
  // Neither part names a document: which contract and rider are shown depends on the person who
  // opens the pack.
  const pack = { name: "Acts", audience: "performers", items: [{ kind: "contract" }, { kind: "rider" }] };
  const { data } = await client.post("event/101/document-packs", pack);
  const { data: people } = await client.get(`event/101/document-packs/${data.id}/people`);
  async function pageFor({ ref }: { ref: string }) {
    const made = await client.post(`event/101/document-packs/${data.id}/links`, { recipient: ref });
    return (await client.get(`/api/links${new URL(made.data.url).pathname}`)).data;
  }
  const page = await pageFor(people[0]);
  expect(page.items[0].contracts).toMatchObject([{ status: "fully_signed", signed_copy: expect.any(String) }]);
  expect(page.items[1].files).toMatchObject([{ title: `${people[0].name} rider.pdf` }]);
  // Searches the whole answer as text, so another act's name would be found in whatever field it
  // turned up.
  expect(JSON.stringify(page)).not.toContain(people[1].name);
});

test("a file's newer version takes its place in the packs, and one that is archived leaves them", async () => {
  const client = signIn(USERS.owner);
  const { data: people } = await client.get("event/101/document-packs/1/people");
  const { data: made } = await client.post("event/101/document-packs/1/links", { recipient: people[0].ref });
  // Opens the same link anew at each call, so the later checks show that a link already given out
  // follows the changes to the file.
  const fileInPack = async () => (await client.get(`/api/links${new URL(made.url).pathname}`)).data.items[0].file;
  const { data: filings } = await client.get("event/101/document-subjects");
  // Changes the document's filing if it has one and makes one if not, so callers needn't know
  // which applies. `filings` is read once, before the changes.
  const file = async (id: number, changes: object) => {
    const held = filings.find(({ document_id }: { document_id: number }) => document_id === id);
    await (held
      ? client.patch(`event/101/document-subjects/${held.id}`, changes)
      : client.post("event/101/document-subjects", { document_id: id, ...changes }));
  };
  const { key } = await fileInPack();
  const { data: documents } = await client.get("event/101/documents");
  const { id: newer } = documents.find(({ title }: { title: string }) => title === "Press release.pdf");
  await file(Number(key), { replaced_by_document_id: newer });
  expect(await fileInPack()).toMatchObject({ title: "Press release.pdf" });
  // Archives the newer document, the one now in the pack. The part stays in its place, but its
  // file becomes null.
  await file(newer, { archived: true });
  expect(await fileInPack()).toBeNull();
});

test("a starter becomes a pack once its gaps are filled", async () => {
  const { user } = await openScreen(ADDRESS);
  await press("Make a pack");
  const editor = await screen.findByRole("dialog", { name: "Make a pack" });
  await press("Trader pack", editor);
  await press("Make pack", editor);
  // The starter comes with an empty note and a part without a file, and both faults are shown
  // after one press.
  await within(editor).findByText("Enter the note.");
  within(editor).getByText("Choose a file.");
  await user.type(within(editor).getByLabelText("Note"), "Gates open at 7.");
  // Index 1 is the second part. Removing it is the other way to fill a gap: the missing file is no
  // longer asked for.
  await user.click(within(editor).getAllByRole("button", { name: "Remove this part" })[1]!);
  await press("Make pack", editor);
  await screen.findByRole("dialog", { name: "Trader pack" });
  // The new pack's drawer can be there before the editor has gone, so its closing is waited for.
  await waitFor(() => expect(screen.queryByRole("dialog", { name: "Make a pack" })).toBeNull());
});

test("a pack's faults are told as a whole and by its parts", () => {
  const note = { kind: "note", body: "Hello" };
  // Starts from a pack without faults, so each case names only what it changes.
  const check = (values: object) =>
    validateDocumentPack({ name: "Pack", audience: "traders", linkDays: 7, items: [note], ...values });
  expect(check({})).toEqual({ form: [], parts: [undefined] });
  // One more than `MOST_PARTS`, the smallest number that is refused.
  const many = Array.from({ length: 21 }, () => note);
  expect(check({ name: " ", linkDays: 0, items: many }).form).toEqual([
    "nameRequired",
    "linkDaysInvalid",
    "tooManyItems",
  ]);
  // For traders, a rider and a sheet of "theirs" are refused by audience before anything else is
  // checked. The stage sheet lacks a `scopeId`, the file its document, and the note has only
  // spaces, which are trimmed away.
  const parts = [
    { kind: "rider" },
    { kind: "day_sheet", sheetScope: "theirs" },
    { kind: "day_sheet", sheetScope: "stage" },
    { kind: "file" },
    { kind: "note", body: "  " },
  ];
  const codes = ["notForAudience", "notForAudience", "scopeRequired", "fileRequired", "noteRequired"];
  expect(check({ items: parts }).parts).toEqual(codes);
  // The sheet refused for traders suits crew, and as "theirs" it needs no `scopeId`.
  expect(check({ audience: "crew", items: [parts[1]] }).parts).toEqual([undefined]);
});

test("a finished sending asks for a look while somebody may have missed it", () => {
  // Somebody skipped doesn't count as missed: with one skipped and none failed or uncertain, the
  // sending is simply finished.
  const counts = { waiting: 0, sending: 0, sent: 3, uncertain: 0, failed: 0, skipped: 1 };
  expect(sendStateOf({ status: "finished", counts })).toBe("finished");
  expect(sendStateOf({ status: "finished", counts: { ...counts, uncertain: 1 } })).toBe("needsALook");
  // "delivering" isn't among the statuses named in `SendSummary`. One person still waiting is
  // enough to call it under way.
  expect(sendStateOf({ status: "delivering", counts: { ...counts, waiting: 1 } })).toBe("sending");
  // Here the status is unfamiliar too, but nobody is waiting or being sent to, so the one failure
  // decides.
  expect(sendStateOf({ status: "completed", counts: { ...counts, failed: 1 } })).toBe("needsALook");
});

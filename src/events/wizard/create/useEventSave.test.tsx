/*
 * Drives the event wizard through its screen and checks what ends up in a World, the store that
 * the opened screen and the test share. Most tests put the draft 103 into a known state, open it,
 * change the same data directly in the world as a colleague would, and only then save. That order
 * matters: a change made before the form has loaded would count as part of what was opened. A
 * click doesn't wait for the save to be carried out, so results are polled for or awaited as a
 * message on the screen.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { holdsUnsavedInput } from "@/kit/browser/useHeldTab";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { addOns, ticketTypes } from "../../../../local-api/tickets/inventory.ts";
import { World } from "../../../../local-api/world.ts";

/**
 * The entries are copied when this is called, before the new screen opens, and `before` writes
 * them back for it. So the next screen starts with what the last one kept in the session, while
 * the world goes on unchanged. Keys that the copy lacks aren't removed.
 */
function reload(world: World, eventId = "103") {
  const stored = Object.entries({ ...sessionStorage });
  const before = () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value));
  return openScreen(`/events/new?eventId=${eventId}`, { world, before });
}

test("saving a draft leaves alone what a colleague has changed in it since", async () => {
  const world = new World();
  const draft = world.events.change("103", { flagDraft: true })!;
  const { user } = await openScreen("/events/new?eventId=103", { world });
  await screen.findByDisplayValue(draft.displayName);
  // The colleague's venue differs from the opened one in its name alone, so that a form sending
  // its own venue back would show.
  const venue = { ...draft.venue!, displayName: "The Old Chapel" };
  world.events.change("103", { venue, eventType: { festival: true } });

  // The second round matters because updateFromForm then compares with what the first save sent.
  // The form's old venue is in both, so it's left out again. Compared with the server's answer
  // instead, which has "The Old Chapel", the old venue would look like a change and go over the
  // colleague's.
  for (const name of ["Cellar jazz", "Cellar jazz, late"]) {
    await fill({ "Event Name": name });
    await user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
    await expect.poll(() => world.events.find("103")).toMatchObject({ displayName: name, venue });
  }
  // One check after both rounds is enough, since neither save may touch the type. toEqual also
  // fails if the form's former type were merged into it.
  expect(world.events.find("103")!.eventType).toEqual({ festival: true });
});

test("a draft's logo that is kept as SVG can be taken off", async () => {
  const world = new World();
  world.events.change("103", { flagDraft: true, titleReplacementImageSvg: "/logo.svg" });
  const { user } = await openScreen("/events/new?eventId=103", { world });
  // Asking for a switch that is already on waits for the draft to load and proves that an SVG
  // alone counts as a logo. The click then turns it off.
  await user.click(await screen.findByRole("switch", { name: /logo/i, checked: true }));
  await user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
  await expect.poll(() => world.events.find("103")!.titleReplacementImageSvg).toBe("");
});

test("sales end with the event, also where a colleague has moved the draft meanwhile", async () => {
  const world = new World();
  const { displayName } = world.events.change("103", { flagDraft: true, salesEndDate: "" })!;
  const { user } = await openScreen("/events/new?eventId=103&step=tickets", { world });
  await screen.findByText("Pay What You Can");
  // This comes after the tickets step has appeared, so the form still knows the former end of the
  // event.
  world.events.change("103", { startDate: "2099-03-19 20:00:00", endDate: "2099-03-19 22:30:00" });
  await user.click(screen.getAllByRole("button", { name: "Create Event" })[0]!);
  // The end of sales has to be the colleague's 22:30 on 19 March, not the end that the form was
  // opened with. The name is compared too, since publishing mustn't alter it.
  const event = { displayName, flagDraft: false, salesEndDate: "2099-03-19 22:30:00" };
  await expect.poll(() => world.events.find("103")).toMatchObject(event);
});

test.each(["/events/new?eventId=103&step=tickets", "/event/103/details"])(
  "the assistant asks before she saves a draft on %s",
  async (path) => {
    const world = new World();
    world.events.change("103", { flagDraft: true });
    await openScreen(path, { world });
    // findAllByRole fails when there is no such button, so the empty list expected below can't
    // come from a page that shows none.
    const saves = await screen.findAllByRole("button", { name: /^(Save as Draft|Create Event)$/ });
    expect(saves.filter((button) => !button.hasAttribute("data-confirms"))).toEqual([]);
  },
);

test("input that outlived a reload asks before it goes over what a colleague has saved meanwhile", async () => {
  const world = new World();
  const { displayName } = world.events.change("103", { flagDraft: true })!;
  const { user } = await openScreen("/events/new?eventId=103", { world });
  await screen.findByDisplayValue(displayName);
  // The button is looked up at each call, because every reload renders another screen and an
  // element found earlier would be out of date.
  const save = () => user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);

  await fill({ "Event Name": "Cellar jazz", Street: "Gas Ferry Road" });
  await save();
  await expect.poll(() => world.events.find("103")!.displayName).toBe("Cellar jazz");
  world.events.change("103", { displayName: "Jazz in the cellar" });
  // Only the city is unsaved at the reload. The name "Cellar jazz" was saved before the colleague
  // changed it, so theirs is simply shown and there is nothing to ask.
  await fill({ City: "Leeds" });
  await reload(world);
  await screen.findByDisplayValue("Jazz in the cellar");
  expect(screen.queryByRole("button", { name: "Keep my changes" })).toBeNull();

  // Each round types a name, lets the colleague save "Late jazz" and reloads. Keeping saves
  // "Cellar jazz, late". That makes "Late jazz" a real change again in the second round, where
  // "Cellar jazz again" gives way to it.
  for (const [choice, mine, chosen] of [
    ["Keep my changes", "Cellar jazz, late", "Cellar jazz, late"],
    ["Load their version", "Cellar jazz again", "Late jazz"],
  ] as const) {
    // The city is built from the round's name, such as "Cellar jazz, lateville", so a value left
    // from the round before can't pass for this one.
    await fill({ "Event Name": mine, City: `${mine}ville` });
    world.events.change("103", { displayName: "Late jazz" });
    await reload(world);
    await screen.findByDisplayValue(mine);
    await press(choice);
    await screen.findByDisplayValue(chosen);
    // Nobody else has changed the city.
    await screen.findByDisplayValue(`${mine}ville`);
    await save();
    await expect.poll(() => world.events.find("103")!.displayName).toBe(chosen);
  }
});

test("what was typed after a lost answer is in the new draft too", async () => {
  const world = new World();
  const { user, failNext, sent } = await openScreen("/events/new?brandId=10", { world });
  const save = () => user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
  await press("Start from scratch");
  // The event is made in the world, but the form gets no answer and has to treat the save as
  // failed.
  failNext(/^POST .*\/events\/$/, { status: 0, isCarriedOut: true });
  await fill({ "Event Name": "Cellar jazz" });
  await save();
  await screen.findByText(/couldn’t save your draft/);
  await fill({ "Event Name": "Cellar jazz, late" });
  // The second try learns which event the first one has made, so that the third makes none.
  failNext(/^PATCH .*\/events\/\d+\/$/);
  await save();
  // The repeated POST is answered with the event as first saved, named "Cellar jazz".
  // createFromForm finds that the form is ahead with "Cellar jazz, late" and sends the one PATCH,
  // which fails here.
  await waitFor(() => expect(sent(/^PATCH .*\/events\/\d+\/$/)).toHaveLength(1));
  await screen.findByText(/couldn’t save your draft/);
  const isOurs = ({ displayName }: { displayName: string }) => displayName.startsWith("Cellar jazz");
  // The world still has the name of the first try, so the event is found by the beginning that
  // both names share.
  const again = await reload(world, world.events.all(isOurs)[0]!.id);
  await screen.findByDisplayValue("Cellar jazz, late");
  // Nobody else has changed it.
  expect(screen.queryByRole("button", { name: "Keep my changes" })).toBeNull();
  await save();
  await screen.findByText("Draft saved");
  expect(again.sent(/^POST .*\/events\/$/)).toEqual([]);
  // Matching against an array checks its length as well: three tries have made one event.
  expect(world.events.all(isOurs)).toMatchObject([{ displayName: "Cellar jazz, late" }]);
  // Once all is saved, the tab must no longer count as holding input.
  await expect.poll(holdsUnsavedInput).toBe(false);
});

test("a tab that was duplicated with its form makes an event of its own", async () => {
  const world = new World();
  // An address that names a step passes staysOpenAt even when the form's event exists already.
  // Without the step it would begin another form.
  const address = "/events/new?brandId=10&step=basics";
  const save = async ({ user }: Awaited<ReturnType<typeof openScreen>>) => {
    await user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
    await screen.findByText("Draft saved");
  };
  const first = await openScreen(address, { world });
  await fill({ "Event Name": "Cellar jazz, early" });
  // Copied before the first save, so the duplicate knows the typed input but no event. Copied
  // after it, the second tab could carry on with the first one's event.
  const typed = Object.entries({ ...sessionStorage });
  await save(first);

  const before = () => typed.forEach(([key, value]) => sessionStorage.setItem(key, value));
  const duplicate = await openScreen(address, { world, before });
  await screen.findByDisplayValue("Cellar jazz, early");
  await fill({ "Event Name": "Cellar jazz, late" });
  await save(duplicate);
  const made = world.events.all(({ displayName }) => displayName.startsWith("Cellar jazz"));
  // A single name here would mean that the duplicate had written over the first tab's event.
  // Sorting keeps the order in which the world lists them out of it.
  expect(made.map(({ displayName }) => displayName).sort()).toEqual(["Cellar jazz, early", "Cellar jazz, late"]);
});

test("an event that another tab has put on sale stays as it is", async () => {
  const world = new World();
  const { displayName } = world.events.change("103", { flagDraft: true, status: "draft" })!;
  const { user } = await openScreen("/events/new?eventId=103", { world });
  await screen.findByDisplayValue(displayName);
  await fill({ "Event Name": "Another night" });
  // The form still believes in a draft. updateFromForm fetches the event anew before it sends
  // anything, sees that it is published and throws the conflict message, so "Another night" never
  // reaches the world.
  world.events.change("103", { flagDraft: false, status: "published" });
  await user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
  await screen.findByText(/has changed since you opened it/);
  expect(world.events.find("103")).toMatchObject({ displayName, status: "published" });
});

test("a new ticket type leaves alone a colleague's new one of the same name", async () => {
  const world = new World();
  world.events.change("103", { flagDraft: true });
  const { user } = await openScreen("/events/new?eventId=103&step=tickets", { world });
  await screen.findByText("Pay What You Can");
  await press("Add ticket type");
  await fill({ Name: "Family ticket", Price: "18", "Max number of sales": "30" }, await findDialog());
  await press("Create Ticket Type", await findDialog());
  await screen.findByText("Family ticket");
  // Without the id of 231, the copy is created as a type of its own. Its face value of 2000 tells
  // it from the one typed above for 18.
  const { id: _, ...blank } = ticketTypes(world).find("231")!;
  ticketTypes(world).create({ ...blank, displayName: "Family ticket", faceValue: 2000 });
  const save = () => user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
  // The second try guards against a form that, after the first refusal, takes the colleague's type
  // of that name for its own and updates it.
  for (const _try of [1, 2]) {
    await save();
    await screen.findByText(/The name "Family ticket" is already used/);
  }
  const stored = ticketTypes(world).all(({ displayName }) => displayName === "Family ticket");
  expect(stored).toMatchObject([{ faceValue: 2000 }]);
});

test("an address that is saved as soon as it is typed has its place on the map", async () => {
  const world = new World();
  const { venue } = world.events.find("101")!;
  // The draft begins with a position, 51.45, that differs slightly from the expected 51.4474. An
  // old position saved along with the new street would therefore fail the test.
  world.events.change("103", { flagDraft: true, venue: { ...venue!, latitude: 51.45, longitude: -2.59 } });
  const { user } = await openScreen("/events/new?eventId=103", { world });
  await fill({ Street: "Gas Ferry Road", "Street Number": "7", "Postal Code": "BS1 6UN" });
  // Saving follows the typing at once, so the save itself has to see to it that the position
  // belongs to the new address.
  await user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
  await expect
    .poll(() => world.events.find("103")!.venue)
    .toMatchObject({ street: "Gas Ferry Road", latitude: 51.4474 });
});

test("a date that can't be read holds back the draft until it is mended", async () => {
  const world = new World();
  const { endDate = "", version = 0 } = world.events.change("103", { flagDraft: true })!;
  const { user } = await openScreen("/events/new?eventId=103", { world });
  const save = () => user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
  await fill({ "Event Name": "Cellar jazz", "End Date": "21/1/27 1:00" });
  await save();
  await screen.findByText(/“21\/1\/27 1:00” isn't a date/);

  const day = endDate.slice(0, 10);
  await fill({ "End Date": `${day} 23:45` });
  await save();
  // The version may rise by one only: had the unreadable date let the first attempt through, it
  // would be two higher by now.
  const saved = { endDate: `${day} 23:45:00`, version: version + 1 };
  await expect.poll(() => world.events.find("103")).toMatchObject(saved);
});

test("tickets that follow a draft to another day keep the price that a colleague gives them meanwhile", async () => {
  const world = new World();
  const endDate = "2099-03-14 23:30:00";
  world.events.change("103", { flagDraft: true, startDate: "2099-03-14 20:00:00", endDate, salesEndDate: endDate });
  ticketTypes(world).change("231", { checkInStart: "2099-03-14 19:00:00", checkInEnd: "2099-03-14 21:00:00" });
  const { user } = await openScreen("/events/new?eventId=103", { world });
  // The start moves by seven days, from 14 to 21 March, and check-in has to follow from 19:00 on
  // the 14th to 19:00 on the 21st.
  await fill({ "Start Date": "2099-03-21 20:00" });
  // The form loaded the ticket type before this change. Moving its check-in must therefore write
  // the times alone, as sending the whole type would bring back the old price and description.
  ticketTypes(world).change("231", { faceValue: 1800, description: "Unreserved" });
  await user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
  await screen.findByText("Draft saved");
  const saved = { faceValue: 1800, description: "Unreserved", checkInStart: "2099-03-21 19:00:00" };
  expect(ticketTypes(world).find("231")).toMatchObject(saved);
});

test("a ticket type that a colleague has deleted can be taken off a draft that has moved since", async () => {
  const world = new World();
  const endDate = "2099-03-14 23:30:00";
  world.events.change("103", { flagDraft: true, startDate: "2099-03-14 20:00:00", endDate, salesEndDate: endDate });
  const doors = { checkInStart: "2099-03-14 19:00:00", checkInEnd: "2099-03-14 21:00:00" };
  const { displayName } = ticketTypes(world).change("231", doors);
  const { user } = await openScreen("/events/new?eventId=103", { world });
  await fill({ "Start Date": "2099-03-21 20:00", "Event Name": "Cellar jazz" });
  // The moved start makes the save update this type's check-in, which can't work once the type is
  // gone. The failure is shown with the type's name in front.
  ticketTypes(world).remove("231");
  const save = () => user.click(screen.getAllByRole("button", { name: "Save as Draft" })[0]!);
  await save();
  await screen.findByText(new RegExp(`${displayName}: `));
  await press("Next step");
  // Waiting for this step to appear keeps the second press from landing on the step before it.
  await screen.findByText("Sales start");
  await press("Next step");
  await press(`Remove ${displayName}`);
  await press("Delete", await findDialog());
  // The world has no such type to delete any more, yet its row must still go, or each further save
  // would fail on it.
  await waitFor(() => expect(screen.queryByRole("button", { name: `Remove ${displayName}` })).toBeNull());
  await save();
  await screen.findByText("Draft saved");
});

test("whoever deletes a draft's ticket type reads which add-on is then for everybody", async () => {
  const world = new World();
  world.events.change("103", { flagDraft: true });
  // 231 is the add-on's only prerequisite, so deleting that type leaves no condition on who can
  // buy it. The warning has to be there before the deletion is confirmed.
  const { name } = addOns(world).change("401", { eventId: "103", prerequisiteTicketTypeIds: ["231"] })!;
  await openScreen("/events/new?eventId=103&step=tickets", { world });
  await press(`Remove ${ticketTypes(world).find("231")!.displayName}`);
  await screen.findByText(`Everybody can then buy: ${name}.`);
});

test("a ticket type that is added while another is being deleted stays", async () => {
  const world = new World();
  world.events.change("103", { flagDraft: true });
  const { hold } = await openScreen("/events/new?eventId=103&step=tickets", { world });
  const { displayName } = ticketTypes(world).find("231")!;
  await press(`Remove ${displayName}`);
  // Set up before "Delete" is pressed, so that the request is still under way while the other
  // ticket type is added.
  const release = hold(/^DELETE /);
  await press("Delete", await findDialog());
  await press("Add ticket type");
  const dialog = await findDialog();
  await fill({ Name: "Front row", Price: "20", "Max number of sales": "10" }, dialog);
  await press(/^(Add|Save|Create)/, dialog);
  await screen.findByText("Front row");
  release();
  await waitFor(() => expect(screen.queryByRole("button", { name: `Remove ${displayName}` })).toBeNull());
  // Checked only after the deleted row has gone. A list restored from the state before the
  // deletion began would have lost "Front row" at that moment, and getByText throws if it isn't
  // there.
  screen.getByText("Front row");
});

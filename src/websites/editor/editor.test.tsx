/*
 * Runs the website editor on a whole screen, as a user would, against the records of a `World`. A
 * test opens an address, presses and types by the names that the screen shows, then compares what
 * is on the screen with what stands in the records. A colleague's work is played by changing the
 * records directly once the screen is open, and a lost connection by `failNext` with status 0.
 * Records are read live from the world, so checks on saved data wait until the write has arrived.
 */
import { act, fireEvent, screen, waitFor, within } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { widgets } from "../../../local-api/assistant/concierge/widgets.ts";
import { blocks, pages } from "../../../local-api/websites/records.ts";
import { World } from "../../../local-api/world.ts";
import { MEDIA_DRAG_TYPE } from "./editor-view";

/**
 * Opens the page with id 104 by the `shown` parameter. Without that parameter the site's home page
 * opens, whose sections the tests read by page id 101.
 */
const HIRE = "/brand/10/websites/1?shown=104";
const inspector = (name: string) => screen.findByRole("complementary", { name });
/**
 * Curried, so that the result can go to `all` as its filter: `ofPage("104")` keeps the blocks
 * whose `pageId` is "104".
 */
const ofPage = (pageId: string) => (block: { pageId: string }) => block.pageId === pageId;

test("unsaved changes are lost only after a question", async () => {
  const { world } = await openScreen(HIRE);
  await press("Price table");
  await fill({ Heading: "Our prices" }, await inspector("Price table"));

  // No dialog is answered between these two presses. Cancelling the question that stands after
  // them must leave both the form and the typed heading in place.
  await press("Pages");
  await press("Visit");
  await press("Cancel", await findDialog());
  expect(screen.getByLabelText("Heading")).toHaveProperty("value", "Our prices");
  await press("Design");
  await press("Discard changes", await findDialog());
  // `queryByLabelText` doesn't wait, so the new panel has to be there before the old field can be
  // said to be gone.
  await screen.findByRole("complementary", { name: "Design" });
  expect(screen.queryByLabelText("Heading")).toBeNull();
  // Discarding sends nothing: the record keeps the heading that it had before the typing.
  expect(blocks(world).all(ofPage("104"))[0]!.content.heading).toBe("Hire the hall");
});

test("a reload asks first while a text is being typed where it stands", async () => {
  await openScreen("/brand/10/websites/1");
  await press("Edit text: Nights that glow");
  // `fireEvent` returns false once a handler has called `preventDefault`, which is how a page
  // makes the browser ask. The event has to be cancelable, or the result would be true in both
  // cases.
  const reload = () => fireEvent(window, new Event("beforeunload", { cancelable: true }));
  // Opening the text for editing isn't a change yet. Only a differing value makes the reload ask.
  expect(reload()).toBe(true);
  fireEvent.change(screen.getByLabelText("Edit text"), { target: { value: "Nights that shine" } });
  expect(reload()).toBe(false);
});

test("a new page opens, and its settings are saved without touching the others", async () => {
  const { world } = await openScreen("/brand/10/websites/1");
  await press("Add page");
  const dialog = await findDialog();
  await fill({ Title: "Press" }, dialog);
  await press("Add page", dialog);
  await screen.findByText("This page is still empty.");
  const page = pages(world).all(({ title }) => title === "Press")[0]!;
  // Puts a search title into the record that the form below never fills in. Saving a description
  // has to merge into `seo` and not replace it, so both are there at the end.
  Object.assign(page, { seo: { title: "Kept" } });

  await press("More actions: Press");
  await screen.findByRole("menu");
  (await screen.findByRole("menuitem", { name: "Page settings" })).click();
  const settings = await inspector("Page settings");
  await fill({ "Name in the menu": "For the press", "Search description": "Pictures and facts" }, settings);
  await press("Save changes", settings);
  // Polls the object that was taken from the world above, so it relies on a save changing the
  // record in place.
  await waitFor(() => expect(page.nav_label).toBe("For the press"));
  expect(page).toMatchObject({ title: "Press", seo: { title: "Kept", description: "Pictures and facts" } });
});

test("a hidden page that becomes the home page is visible from then on", async () => {
  const world = new World();
  // Done before the screen opens, so that the editor's first read already has the page as a draft.
  Object.assign(pages(world).find("103")!, { status: "draft" });
  await openScreen("/brand/10/websites/1?shown=103", { world });
  await press("More actions: Visit");
  (await screen.findByRole("menuitem", { name: "Page settings" })).click();
  const settings = await inspector("Page settings");
  await choose("Type", "Home page", settings);
  // Whoever thinks better of it still has a hidden page.
  await choose("Type", "Page", settings);
  // `getByText` throws when nothing matches, so this line is a check by itself: going back to an
  // ordinary page must bring back the draft status.
  within(settings).getByText("Draft");
  await choose("Type", "Home page", settings);
  await press("Save changes", settings);
  await waitFor(() => expect(pages(world).find("103")).toMatchObject({ page_type: "home", status: "published" }));
});

test("saving a page that a colleague has deleted says so, and it leaves the list", async () => {
  const { world } = await openScreen("/brand/10/websites/1?shown=103");
  await press("More actions: Visit");
  (await screen.findByRole("menuitem", { name: "Page settings" })).click();
  const settings = await inspector("Page settings");
  await fill({ "Search description": "Late" }, settings);
  // Removed only after the form is open and filled in, so it is the save that meets the missing
  // page.
  pages(world).remove("103");
  await press("Save changes", settings);
  await screen.findByText("This doesn't exist any more");
  expect(screen.queryByRole("button", { name: "More actions: Visit" })).toBeNull();
  // A deletion is final, so it mustn't also be shown as a write that is still to be saved.
  expect(screen.queryByText("Not saved")).toBeNull();
});

test("a page that couldn't be sent is added once the network is back, and its dialog closes", async () => {
  const { world, failNext } = await openScreen("/brand/10/websites/1");
  // Matches both titles used below, "Press" and "Press and", so a page added under either one
  // would be counted.
  const added = () => pages(world).all(({ title }) => title.startsWith("Press"));
  failNext("POST /api/brands/10/sites/1/pages", { status: 0, times: 2 });
  await press("Add page");
  const dialog = await findDialog();
  await fill({ Title: "Press" }, dialog);
  await press("Add page", dialog);
  await within(dialog).findByRole("alert");

  // The title now differs from the one that failed to go out. Coming back online must add nothing
  // while the dialog says something else, and must add the page once the title is "Press" again.
  await fill({ Title: "Press and" }, dialog);
  // `void` drops the boolean that `dispatchEvent` returns, as `act` expects a callback that gives
  // back nothing or a promise.
  act(() => void dispatchEvent(new Event("online")));
  expect(added()).toEqual([]);
  await fill({ Title: "Press" }, dialog);
  act(() => void dispatchEvent(new Event("online")));
  await screen.findByText("This page is still empty.");
  expect(screen.queryByRole("dialog")).toBeNull();
  // Exactly one: the failed attempts and the later one mustn't add the page twice.
  expect(added()).toHaveLength(1);
});

test.each([
  ["with their copy", false],
  ["with nothing but its status", true],
])("two people's changes to one price table both stay, each tier once, after a conflict %s", async (_, isBare) => {
  const { world, failNext } = await openScreen(HIRE);
  const table = blocks(world).all(ofPage("104"))[0]!;
  await press("Price table");
  const editor = await inspector("Price table");
  await press("Add a tier", editor);
  // The table starts with two tiers, so the added one has index 2 in the form's `rows`.
  fireEvent.change(editor.querySelector("[name='rows.2.name']")!, { target: { value: "Morning" } });

  // Plays the colleague: the evening's price becomes £950 and the version goes up by one, which
  // leaves the version that the form was opened with behind.
  const [evening, day] = table.content.tiers as { name: string; price: string }[];
  table.content = { ...table.content, tiers: [{ ...evening!, price: "£950" }, day] };
  table.lock_version += 1;
  // The plain case lets the server's own conflict answer come through. Here the answer has only a
  // status and a message, so the colleague's copy can't be taken from it.
  if (isBare) failNext("PATCH", { status: 409, message: "Conflict" });
  await press("Save changes", editor);
  await press("Keep my version");
  // `toMatchObject` also compares the length of arrays, so a tier that was merged in twice would
  // fail. Evening has the colleague's price, and Morning comes from the form.
  await waitFor(() =>
    expect(table.content.tiers).toMatchObject([
      { name: "Evening", price: "£950" },
      { name: "Whole day" },
      { name: "Morning" },
    ]),
  );
});

test.each([
  ["", {}],
  [", nor where the server answers without a body", { answersWritesEmpty: true }],
])("a text that is edited on the canvas doesn't get in the way of the section's form%s", async (_, options) => {
  const { world, user } = await openScreen(HIRE, options);
  const table = blocks(world).all(ofPage("104"))[0]!;
  await press("Price table");
  const editor = await inspector("Price table");
  await fill({ Subheading: "All prices include heating" }, editor);
  // The subheading is still unsaved in the form at this point. The click puts the focus on the
  // heading where it stands, which is why the next line clears the active element.
  await user.click(screen.getByText("Hire the hall"));
  await user.clear(document.activeElement!);
  await user.paste("Your own night");
  await user.keyboard("{Enter}");
  // Enter saves the heading alone, ahead of the form.
  await waitFor(() => expect(table.content.heading).toBe("Your own night"));
  await press("Save changes", editor);
  await waitFor(() => expect(table.content.subheading).toBe("All prices include heating"));
  // The form was opened with "Hire the hall" as its heading. Saving the subheading mustn't write
  // that old value back.
  expect(table.content.heading).toBe("Your own night");
});

test("a text that is typed on the canvas without a connection stays in sight, and is saved later", async () => {
  const { world, user, failNext } = await openScreen(HIRE);
  failNext("PATCH", { status: 0, times: 2 });
  await user.click(await screen.findByText("Hire the hall"));
  await user.clear(document.activeElement!);
  await user.paste("Your own night");
  await user.keyboard("{Enter}");
  await screen.findByText("Not saved");
  // Looked for once the failure shows, so this is the text that still waits and not one that was
  // saved.
  await screen.findByText("Your own night");
  act(() => void dispatchEvent(new Event("online")));
  await screen.findByText("Saved");
  expect(blocks(world).all(ofPage("104"))[0]!.content.heading).toBe("Your own night");
});

test("a picture that is dropped between two sections becomes one, and a replaced one can be put back", async () => {
  const { world } = await openScreen("/brand/10/websites/1");
  // A function, since sections are added later, and sorted because the order on the page is that
  // of `sort_order`.
  const home = () =>
    blocks(world)
      .all(ofPage("101"))
      .toSorted((one, other) => one.sort_order - other.sort_order);
  const [banner] = home();
  // The banner's picture stands under `image_url`, while a dropped one is written to `url`. The
  // replacement has to clear the first key, and undoing it has to restore that key and clear the
  // second.
  banner!.content = { heading: "Hello", image_url: "/api/posters/101.svg" };
  const places = await screen.findAllByRole("button", { name: "Add a section here" });
  // Offers just what `droppedPicture` reads. A type without data gives an empty string, as in a
  // browser, and the search then goes on to the empty list of files.
  const drop = (target: Element, data: Record<string, string>) =>
    fireEvent.drop(target, { dataTransfer: { getData: (type: string) => data[type] ?? "", files: [] } });

  // Plain words are no picture, so this drop must add nothing. If it did, the count below would be
  // seven and not six.
  drop(places[1]!, { "text/plain": "Only words" });
  drop(places[1]!, { [MEDIA_DRAG_TYPE]: "/api/posters/107.svg" });
  await waitFor(() =>
    expect(home()[1]).toMatchObject({ block_type: "image", content: { url: "/api/posters/107.svg" } }),
  );
  expect(home()).toHaveLength(6);

  drop(screen.getByRole("button", { name: "Main banner" }), { [MEDIA_DRAG_TYPE]: "/api/posters/102.svg" });
  await waitFor(() => expect(banner!.content).toEqual({ heading: "Hello", url: "/api/posters/102.svg" }));
  await press("Undo");
  await waitFor(() => expect(banner!.content).toEqual({ heading: "Hello", image_url: "/api/posters/101.svg" }));
});

test("Orin's text goes into the field once it is taken", async () => {
  await openScreen(HIRE);
  await press("Contact form");
  const editor = await inspector("Contact form");
  // Several fields offer this help. The first button is the heading's, as the check of the field's
  // value shows.
  const [help] = within(editor).getAllByRole("button", { name: "Write with Orin" });
  help!.click();
  await press("Write a new text");
  await press("Use this text");
  expect(within(editor).getByLabelText("Heading")).toHaveProperty("value", "See you at Lantern Hall");
  await choose("Questions", "Your own questions", editor);
  // The new question is left without a text, so the form's check has to stop the save and show its
  // message.
  await press("Add a question", editor);
  await press("Save changes", editor);
  await screen.findByText("Enter the question");
});

test("a section with the concierge says when visitors can't chat", async () => {
  const world = new World();
  blocks(world).all(ofPage("104"))[0]!.block_type = "concierge";
  for (const widget of widgets(world).all()) widget.enabled = false;
  // One widget is enabled, but for event 102 only. It mustn't count for this site, so the notice
  // still has to appear.
  widgets(world).create({ ...widgets(world).find("1")!, scope: "event", event_id: "102", enabled: true });
  await openScreen(HIRE, { world });
  await press("Concierge");
  await screen.findByText(/^Your concierge is disabled/);
});

test("a section can be about any of the upcoming events that the site lists, and about no other", async () => {
  const world = new World();
  const block = blocks(world).all(ofPage("104"))[0]!;
  block.block_type = "single_event";
  const event = { ...world.events.find("101")!, startDate: "2027-03-04T20:00:00", endDate: "2027-03-04T23:00:00" };
  for (let place = 1; place <= 60; place++)
    world.events.create({ ...event, displayName: `Night ${place}`, slug: `night-${place}` });
  // This name also begins with "Night 60". `findByRole` throws when two options match, so the test
  // fails if the private event is offered.
  world.events.create({ ...event, displayName: "Night 60, private", slug: "private", flagPrivate: true });
  const { user } = await openScreen(HIRE, { world });
  await press("One event");
  const editor = await inspector("One event");
  const picker = await within(editor).findByRole("combobox", { name: "Event" });
  await user.type(picker, "night 60");
  await user.click(await screen.findByRole("option", { name: /^Night 60/ }));
  await within(editor).findByText("Night 60");
  await press("Save changes", editor);
  // The section remembers the event by its slug, not by its id or name.
  await waitFor(() => expect(block.content.event_slug).toBe("night-60"));
  await screen.findByRole("heading", { name: "Night 60" });
});

test("a section that a colleague has deleted keeps what one was typing into it", async () => {
  const { world } = await openScreen(HIRE);
  await press("Price table");
  const editor = await inspector("Price table");
  await fill({ Heading: "Our prices" }, editor);
  blocks(world).remove(blocks(world).all(ofPage("104"))[0]!.id);
  await press("Save changes", editor);
  await waitFor(() => expect(screen.queryByRole("button", { name: "Price table" })).toBeNull());
  // The canvas has dropped the section by now, yet its inspector must stay open with the typed
  // heading. `getByDisplayValue` throws if that is lost.
  within(await inspector("Price table")).getByDisplayValue("Our prices");
});

test("sections can be moved again once a colleague's new one shows", async () => {
  const { world } = await openScreen("/brand/10/websites/1");
  const onPage = () =>
    blocks(world)
      .all(ofPage("101"))
      .toSorted((one, other) => one.sort_order - other.sort_order);
  const [first, second] = onPage();
  await press("News");
  // Goes straight into the records, so the list on the screen doesn't have it yet. The first move
  // is therefore refused with a message, and the second one works on the list as it now is.
  blocks(world).add({ ...first!, id: "77", sort_order: 99 });
  await press("Move up");
  await screen.findByText("The list has changed meanwhile");
  await press("Move up");
  // Moving News up puts it before the second section, which thereby goes from index 1 to index 2.
  await waitFor(() => expect(onPage()[2]!.id).toBe(second!.id));
});

test("a section moves on by another place at each press, however fast", async () => {
  const { world } = await openScreen("/brand/10/websites/1");
  const [banner] = blocks(world).all(ofPage("101"));
  await press("Main banner");
  // `detail` is the browser's count of clicks in quick succession, 2 for the second half of a
  // double click. That press must count as well: the banner's `sort_order` goes to 1, then to 2.
  for (const detail of [1, 2]) {
    fireEvent.click(await screen.findByRole("button", { name: "Move down" }), { detail });
    await waitFor(() => expect(banner!.sort_order).toBe(detail));
  }
});

test("where the inspector covers the canvas, it holds the section's tools", async () => {
  // Set before the screen opens, so that the first drawing already has the narrow window.
  vi.stubGlobal("innerWidth", 380);
  const { world } = await openScreen(HIRE);
  const { id } = blocks(world).all(ofPage("104"))[0]!;
  await press("Price table");
  // Sought within the inspector, so the test fails if the tools stay on the canvas.
  await press("Delete section", await inspector("Price table"));
  await press("Delete section", await findDialog());
  await waitFor(() => expect(blocks(world).find(id)).toBeUndefined());
});

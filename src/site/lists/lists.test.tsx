/*
 * Drives the event's lists through their screens and then checks the local API's `World`, so each
 * test covers the form, the request and what is stored. `openScreen` gives back that world and
 * `failNext`, which makes a named request fail. Notices and dialogs are awaited before the stored
 * records are read, because saving goes on after the click. Names, ids and counts in the
 * expectations depend on the records that the world starts with.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test } from "vitest";
import { choose, chooseFile, fill, findDialog, openScreen, press } from "@/test/screen";
import { autographSessions } from "../../../local-api/site/bookable-sessions.ts";
import { exhibitors } from "../../../local-api/site/exhibitors.ts";
import { pressAccreditations } from "../../../local-api/site/press.ts";
import { sponsors } from "../../../local-api/site/sponsors.ts";
import { vendorAllocations } from "../../../local-api/site/vendor-allocations.ts";
import { tasks } from "../../../local-api/workspace/tasks.ts";
import { World } from "../../../local-api/world.ts";

/**
 * Opens the row's menu by a pattern for its button's name and picks an entry by its name. The
 * entry is awaited since it exists only once the menu is open; `delay: null` drops user-event's
 * pause between actions.
 */
const menu = async (row: RegExp, entry: string) => {
  await press(row);
  await userEvent.click(await screen.findByRole("menuitem", { name: entry }), { delay: null });
};

test("thirty press accreditations are imported, and one gets its badge", async () => {
  const { world } = await openScreen("/event/101/management/press");
  // Counted before the import, so the expectation holds however many accreditations the world
  // starts with.
  const before = pressAccreditations(world).all().length;
  await press("Import CSV");
  // `n` starts at 0, so the rows run from "Reporter 1" to "Reporter 30", each with an address of
  // its own.
  const rows = Array.from({ length: 30 }, (_, n) => `Reporter ${n + 1},Daily Echo,reporter${n + 1}@echo.example`);
  await chooseFile("press.csv", ["Full name,Outlet,Email", ...rows].join("\n"));
  const importing = await findDialog();
  await within(importing).findByText("Added");
  await press(/^Close$/, importing);
  expect(pressAccreditations(world).all()).toHaveLength(before + 30);

  await menu(/More actions.*Orla Finnegan/, "Issue badge");
  const dialog = await findDialog();
  // A lone space counts as no number: the message appears, and the same dialog then takes a real
  // one.
  await fill({ Badge: " " }, dialog);
  await press("Issue badge", dialog);
  await within(dialog).findByText("Enter the badge's number.");
  await fill({ Badge: "P-77" }, dialog);
  await press("Issue badge", dialog);
  await screen.findByText("Badge P-77 issued");
  // The name is compared too, to show that issuing a badge leaves it as it was.
  expect(pressAccreditations(world).find("1")).toMatchObject({ badge_number: "P-77", full_name: "Orla Finnegan" });
});

test("a refused change says so, and the list shows what the server has", async () => {
  const { failNext } = await openScreen("/event/101/management/press");
  await screen.findByText("Sofie Brandt");
  // Set before the menu is used, because the change is sent as soon as its entry is clicked. The
  // path names record 3, so the row below has to be that record's.
  failNext("PATCH /api/event/101/press-accreditations/3", { status: 403, message: "No" });
  await menu(/More actions.*Sofie Brandt/, "Mark as approved");
  await screen.findByText(/^You don't have permission/);
  // Both rows with this status have to be there after the refusal; had the change stayed on
  // screen, one would be gone.
  await waitFor(() => expect(screen.getAllByText("Applied")).toHaveLength(2));
  // `queryByText` returns null for a missing text, where `getByText` would throw.
  expect(screen.queryByText("Accreditation status updated")).toBeNull();
});

test("an exhibitor is marked as cancelled once somebody is sure that its meetings can go", async () => {
  const { world } = await openScreen("/event/101/management/exhibitors");
  await screen.findByText("Fennel Audio");
  // A function, so that each call reads the stored status afresh and not the one from before the
  // click.
  const statusNow = () => exhibitors(world).find("7")!.status;
  await menu(/More actions.*Fennel Audio/, "Mark as cancelled");
  const question = await findDialog();
  within(question).getByText(/meetings are called off/);
  // Opening the question must not change anything yet; only the confirming button does.
  expect(statusNow()).toBe("confirmed");
  await press("Mark as cancelled", question);
  await waitFor(() => expect(statusNow()).toBe("cancelled"));
});

test("an exhibitor's form says what its cancelling ends, until that is saved", async () => {
  await openScreen("/event/101/management/exhibitors");
  const open = async () => {
    await menu(/More actions.*Fennel Audio/, "Edit");
    return findDialog();
  };
  const form = await open();
  // Checked first, so that the warning found further down is known to come from choosing the
  // status.
  expect(within(form).queryByText(/meetings are called off/)).toBeNull();
  await choose("Status", "Cancelled", form);
  within(form).getByText(/meetings are called off/);
  await press("Save", form);
  await screen.findByText("Changes saved");
  // Opened again after saving, the form starts out as cancelled. There is nothing left to warn
  // about, though the status is the same as when the warning showed.
  const again = await open();
  within(again).getByText("Cancelled");
  expect(within(again).queryByText(/meetings are called off/)).toBeNull();
});

test("a refused record stays in its form, with what was typed", async () => {
  const { failNext } = await openScreen("/event/108/management/exhibitors");
  await press("Add exhibitor");
  const dialog = await findDialog();
  // "ivy" is stopped by the form's own check, which leaves the dialog open for a correction.
  await fill({ Company: "Moss & Fern", Stand: "30", "Contact's email": "ivy" }, dialog);
  await press("Save", dialog);
  await within(dialog).findByText(/valid email address/);
  await fill({ "Contact's email": "ivy@moss.example" }, dialog);
  // Armed only once the email is valid, so the second save meets the error. It applies to one
  // request, which is why the third save goes through with the same values.
  failNext("POST /api/event/108/exhibitors", { status: 500 });
  await press("Save", dialog);
  await within(dialog).findByRole("alert");
  expect(screen.queryByText("Exhibitor added")).toBeNull();
  within(dialog).getByDisplayValue("Moss & Fern");
  await press("Save", dialog);
  await screen.findByText("Exhibitor added");
});

test("a convention's schedule has its autograph sessions, with an act's name taken over", async () => {
  const world = new World();
  // The world is built and changed before the screen opens, so the first load already sees a
  // convention.
  world.events.find("101")!.eventType = { convention: true };
  await openScreen("/event/101/management/schedule?view=autographs", { world });
  await press("Add autograph session");
  const dialog = await findDialog();
  await choose("From the line-up", "Juniper Vale", dialog);
  await fill({ Places: "40", Price: "12.50" }, dialog);
  await press("Save", dialog);
  await screen.findByText("Autograph session added");
  const [session] = autographSessions(world).all();
  // The typed price of 12.50 is stored in minor units as 1250, and the places as a number.
  expect(session).toMatchObject({ capacity: 40, price_cents: 1250, price_currency: "GBP", status: "scheduled" });
  expect(session).toMatchObject({ guest_name: "Juniper Vale", talent_booking_id: expect.any(Number) });
});

test("an allocation needs a vendor and a product, and an amount that is no number counts as 0", async () => {
  const { world } = await openScreen("/event/107/management/accreditation?view=allocations");
  await press("Add allocation");
  const dialog = await findDialog();
  // The vendor is only spaces, which the form trims to nothing, so the button stays disabled
  // although a product is given.
  await fill({ "Vendor Name": "  ", "Product Name": "Perry", "Allocated Amount": "plenty" }, dialog);
  expect(within(dialog).getByRole<HTMLButtonElement>("button", { name: "Add Allocation" }).disabled).toBe(true);
  await fill({ "Vendor Name": "Orchard & Pike" }, dialog);
  await press("Add Allocation", dialog);
  await screen.findByText("Allocation added");
  // "plenty" has no digit and is stored as 0. The unit wasn't touched, so it is the one the form
  // starts with, and the empty notes are stored as null.
  expect(vendorAllocations(world).all().at(-1)).toMatchObject({
    vendor_name: "Orchard & Pike",
    allocated_amount: 0,
    unit: "kegs",
    notes: null,
  });
});

test("what a sponsor was promised becomes tasks, each once", async () => {
  const { world } = await openScreen("/event/101/management/sponsors");
  const ofSponsor = () => tasks(world).all((task) => task.subject_kind === "sponsor" && task.subject_id === "2");
  // The same steps run twice: the first round adds the task, the second finds nothing to add.
  // `toMatchObject` also compares an array's length, so a second copy of the task would fail the
  // test.
  for (const notice of ["Added 1 task to your board.", /^Nothing to add/]) {
    await menu(/More actions.*Tidewater Radio/, "Create tasks from deliverables");
    await press("Create tasks", await findDialog());
    await screen.findByText(notice);
    expect(ofSponsor()).toMatchObject([{ title: "Interview with the headliner" }]);
  }
});

test("a new sponsor keeps the logo that was uploaded", async () => {
  const { world } = await openScreen("/event/101/management/sponsors");
  await press("Add sponsor");
  const dialog = await findDialog();
  await fill({ Name: "Severn Brewery", Website: "severn.example" }, dialog);
  await chooseFile("logo.png", "picture");
  // The upload has to finish before saving, or the form would be sent without the logo's address.
  await waitFor(() => within(dialog).getByDisplayValue(/logo\.png$/));
  await press("Save", dialog);
  // No notice is awaited here, so the stored sponsors are polled until the last one matches. The
  // website was typed without a scheme and is stored with https.
  await expect
    .poll(() => sponsors(world).all().at(-1))
    .toMatchObject({ logo_url: expect.stringMatching(/logo\.png$/), website_url: "https://severn.example" });
});

test("whoever gives an exhibitor a stand reads whose it is already", async () => {
  const { world } = await openScreen("/event/101/management/exhibitors");
  const stand = exhibitors(world).find("7")!.booth_number!;
  await press("Add exhibitor");
  const dialog = await findDialog();
  // Typed in lower case, so the hint has to find the other exhibitor whatever the case of the
  // letters.
  await fill({ Stand: stand.toLowerCase() }, dialog);
  await within(dialog).findByText("This is also the stand of Fennel Audio.");
});

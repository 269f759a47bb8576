/*
 * Checks the night, policy and date helpers with fixed values, then drives the accommodation
 * screens by their labels. openScreen gives back the world behind the screen, and the stored rows
 * are read from it once a toast shows that the write is done. Passing that world to a second
 * openScreen carries earlier changes over. Later steps rely on dialogs and rows that earlier ones
 * opened, so their order matters.
 */
import { screen, waitFor, within } from "@testing-library/react";
import { getI18n } from "react-i18next";
import { expect, test, vi } from "vitest";
import { appConfig } from "@/kernel/config";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { seededDay } from "../../../../local-api/seed.ts";
import { bookings } from "../../../../local-api/travel/stays/bookings.ts";
import { properties, roomTypes } from "../../../../local-api/travel/stays/rooms.ts";
import { bulkResultMessages, nightsInScope } from "./bulk-nights";
import { isInOrder, policyDraft } from "./cancellation-policy";
import { formatServerDateTime } from "./server-date-time";

const PAGE = "/event/101/accommodation";

// Both ends count, so 1 to 10 January is ten nights. The Fridays and Saturdays are the 1st, 2nd,
// 8th and 9th; both Sundays fall to the weekdays, which leaves six.
test.each([
  ["All", 10],
  ["Weekends", 4],
  ["Weekdays", 6],
] as const)("%s from a Friday to the Sunday of the next week are %i nights", (scope, count) =>
  expect(nightsInScope("2027-01-01", "2027-01-10", scope)).toHaveLength(count),
);

// A date parser may refuse 30 February or roll it over to 2 March; comparing the parsed day with
// the text catches both.
test("a server's date that doesn't exist is shown as it came", () => {
  expect(formatServerDateTime("2026-02-30 10:00:00", "en-GB")).toBe("2026-02-30 10:00:00");
  expect(formatServerDateTime("0000-00-00 00:00:00", "en-GB")).toBe("0000-00-00 00:00:00");
  expect(formatServerDateTime(null)).toBe("—");
});

test("the part that is paid back ends no earlier than free cancellation", () => {
  // The figures are days before check-in, so a higher one ends sooner. With free cancellation
  // until 7 days before, a part paid back until 7 or 2 days before is in order, and until 8 isn't.
  const policy = { ...policyDraft(), freeCancelDays: 7 };
  expect([7, 2, 8].map((partialRefundDays) => isInOrder({ ...policy, partialRefundDays }))).toEqual([
    true,
    true,
    false,
  ]);
});

test("ten nights are changed, of which a block holds some: both is said, and the figures are cleared", async () => {
  const { world } = await openScreen(`${PAGE}/availability`);
  const day = (days: number) =>
    new Date(seededDay(world, "101", days)).toLocaleDateString("en-GB", { timeZone: "UTC" });
  await screen.findByText("Quayside Grand: Double room");
  await fill({ "First night": day(-1), "Last night": day(8), "Rooms on sale": "12" });
  await press("Apply to 10 nights");
  await screen.findByText("Updated 8 nights.");
  await screen.findByText(/^2 nights are held by a hotel block for ticket buyers/);
  await waitFor(() => expect(screen.getByLabelText("Rooms on sale")).toHaveProperty("value", ""));
  // getByRole throws when nothing matches, so this checks that the nights are kept while the
  // figures are cleared.
  screen.getByRole("button", { name: "Apply to 10 nights" });

  const t = getI18n().getFixedT("en-GB", "accommodation");
  // With 6 skipped and 4 of them held, 2 remain for other reasons, so the first message is the
  // warning that also gives the updated count. With nothing updated and a night held, the success
  // message is left out.
  const texts = (updatedCount: number, skippedCount: number, held?: number) =>
    bulkResultMessages({ updatedCount, skippedCount, skippedReasons: held ? { in_hotel_block: held } : {} }, t).map(
      ({ text }) => text.slice(0, 18),
    );
  expect(texts(4, 6, 4)).toEqual(["Updated 4 nights. ", "4 nights are held "]);
  expect(texts(0, 0)).toEqual(["Updated 0 nights."]);
  expect(texts(0, 1, 1)).toEqual(["1 night is held by"]);
});

test("a property and its first room type are added, and removed after a question", async () => {
  const { user, world } = await openScreen(PAGE);
  await press("Add property");
  // Saving the empty form has to leave the dialog open, as the name is then filled in there.
  await press("Save", await findDialog());
  await within(await findDialog()).findByText(/^Give the property a name/);
  await fill({ Name: "Harbour Hostel" }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Property added");
  expect(properties(world).all().at(-1)).toMatchObject({ name: "Harbour Hostel", cancellation_policy: null });

  await user.click(screen.getByRole("tab", { name: "Room types" }));
  await choose("Property", "Harbour Hostel");
  await screen.findByText("No room types yet");
  await press("Add room type");
  await fill({ Name: "Dorm", "How many available": "8", "Price per night (GBP)": "24.50" }, await findDialog());
  await press("Save", await findDialog());
  await screen.findByText("Room type added");
  expect(roomTypes(world).all().at(-1)).toMatchObject({ total_units: 8, base_price: "24.50" });

  await user.click(screen.getByRole("tab", { name: "Properties" }));
  await press(/Harbour Hostel/);
  await user.click(await screen.findByRole("menuitem", { name: "Remove property" }));
  await press("Remove property", await findDialog());
  await screen.findByText("Property removed");
});

test("a guest is checked in, and another's stay cancelled after a question", async () => {
  const { user, world } = await openScreen(`${PAGE}/bookings?booking=1`);
  await press("Check in", await findDialog());
  await screen.findByText("Guest checked in");
  await within(await findDialog()).findByText("Checked in", { selector: "span, div" });
  expect(bookings(world).find("1")).toMatchObject({ status: "checked_in" });
  await openScreen(`${PAGE}/bookings`, { world });
  // The row has to be a confirmed booking, since stepsOf offers the cancellation for no other
  // status, and its property needs a policy for the question to name a refund.
  const [, , row] = await screen.findAllByRole("row", { name: /Confirmed|Checked in/ });
  await press(/more actions/i, row);
  await user.click(await screen.findByRole("menuitem", { name: "Cancel booking" }));
  await within(await findDialog()).findByText(/Then a 50% refund until 2 days before .+ under "Partial amount"\.$/);
  await press("Cancel booking", await findDialog());
  await screen.findByText("Booking cancelled");
});

test("whoever hasn't been given it yet is told so, and isn't led there by the menu", async () => {
  // The getter is replaced before the screen opens, so that even the first render finds the
  // feature off.
  vi.spyOn(appConfig, "ROLLOUT_FLAGS_OFF", "get").mockReturnValue("eventAccommodation");
  await openScreen(PAGE);
  await screen.findByText("Accommodation isn't available yet.");
  expect(screen.queryByRole("link", { name: "Accommodation" })).toBeNull();
});

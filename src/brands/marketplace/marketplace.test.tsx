/*
 * Drives the marketplace screens against the local API and judges them by what the user sees, by
 * what the API then returns and by which requests went out. Each screen test opens its own screen
 * with `openScreen`. Where a second user is needed, the `world` from that call is handed to
 * `signIn`, so that both users work on the same data. The one test without a screen checks how
 * edited values become a request body.
 */
import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import type { Network } from "@/test/network";
import { fill, openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { toVendorProfileBody } from "./vendor";

const EDITOR = "/marketplace/manage?brand=11&type=catering";
const PROFILE = "brands/11/vendor-profiles/catering";

test("an update holds only what was given, and clears a choice with null", () => {
  // The two empty strings part ways: a headline may be stored empty, whereas an empty choice has
  // to go out as null. No other field may turn up with a value, since sending one that wasn't
  // given would overwrite what is stored.
  expect(toVendorProfileBody({ headline: "", teamSize: "", servesRemote: false })).toEqual({
    headline: "",
    team_size: null,
    serves_remote: false,
  });
});

test("staff list a vendor, and organisers find it by a place that it serves", async () => {
  const { world, user } = await openScreen(EDITOR, { as: USERS.platformStaff });
  await user.click(await screen.findByRole("combobox", { name: "Listing status" }));
  await user.click(await screen.findByRole("option", { name: "Listed" }));
  await press("Save changes");
  // Waiting for this line makes sure that the save is done before an area is added. The path for
  // areas holds the profile's id, which is empty until the first save.
  await screen.findByText("No service areas yet.");
  // The code is typed as "no" but has to come back as "NO", both in the row and in the directory's
  // `country=NO` search.
  await fill({ "Place name": " Norway ", "Country code, two letters": "no" });
  await press("Add area");
  await screen.findByText("Country · NO");

  const organiser = signIn(USERS.owner, world);
  expect((await organiser.get("marketplace/vendors?country=NO")).data).toMatchObject([
    { display_name: "Northlight Festivals" },
  ]);
  // The API refuses this write by itself, so the rule holds even for a request that doesn't come
  // from the editor's screen.
  expect((await organiser.put(PROFILE, { version: 1 })).status).toBe(403);
});

// Both answers mean that no profile exists yet: a 404, and a success whose data is null.
// `profileQuery` turns either into an empty profile, so the form opens instead of an error.
test.each([
  ["not found", ({ failNext }: Network) => failNext(`GET /api/${PROFILE}`, { status: 404 })],
  ["null", ({ answerWith }: Network) => answerWith(`GET /api/${PROFILE}`, { data: null })],
])("a profile that is answered with %s is made by the first save", async (_, before) => {
  const { sent } = await openScreen(EDITOR, { as: USERS.platformStaff, before });
  await screen.findByLabelText("Headline");
  await fill({ Headline: "Hot meals" });
  await press("Save changes");
  await screen.findByText("No service areas yet.");
  expect(sent(`PUT /api/${PROFILE}`)).toMatchObject([{ headline: "Hot meals" }]);
});

test("the second of two editors is told, and gets what is stored", async () => {
  const { world } = await openScreen(EDITOR, { as: USERS.platformStaff });
  await screen.findByLabelText("Headline");
  await fill({ Headline: "Mine" });
  // This save lands between the opening of the form and its submission. The form was loaded before
  // it, so the version that the form sends is out of date by then.
  await signIn(USERS.platformSupport, world).put(PROFILE, { version: 0, headline: "Theirs" });
  await press("Save changes");
  await screen.findByText(/This was just updated by someone else/);
  await screen.findByDisplayValue("Theirs");
});

test("picking another vendor type asks before unsaved edits are dropped", async () => {
  const { user } = await openScreen(EDITOR, { as: USERS.platformStaff });
  await screen.findByLabelText("Headline");
  await fill({ Headline: "Mine" });
  async function pickTransport(answer: string) {
    await user.click(await screen.findByRole("combobox", { name: "Vendor type" }));
    await user.click(await screen.findByRole("option", { name: "Transport" }));
    await press(answer);
  }
  await pickTransport("Stay");
  screen.getByDisplayValue("Mine");
  await pickTransport("Leave");
  // The headline field is there both before and after the switch, so the test waits for its value
  // to change, not for the field to appear.
  await waitFor(() => expect(screen.getByLabelText<HTMLInputElement>("Headline").value).toBe(""));
  expect(location.search).toContain("type=transport");
});

test("the directory filters, and leads to a vendor's deals and reviews", async () => {
  const { user } = await openScreen("/marketplace");
  await screen.findByText("Field Kitchen");
  expect(screen.queryByText("Manage your listings")).toBeNull();
  await press("Has deals");
  // The vendor's disappearance is the sign that the filter has been applied, so the link is looked
  // for only in the filtered list.
  await waitFor(() => expect(screen.queryByText("Field Kitchen")).toBeNull());
  await user.click(screen.getByRole("link", { name: "Brightside Sound & Light" }));
  await screen.findByText("Midweek rigs");
  await screen.findByText("4.0 out of 5");
});

test("a paused vendor isn't shown", async () => {
  await openScreen("/marketplace/vendors/405");
  await screen.findByText("Vendor not available");
});

test("an organiser is sent home from the editor", async () => {
  await openScreen(EDITOR);
  await waitFor(() => expect(location.pathname).toBe("/"));
});

import { screen, waitFor, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, openScreen, press } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { USERS } from "../../../local-api/seed.ts";
import { mapPlaces } from "../../../local-api/site/map-places.ts";
import { traders } from "../../../local-api/site/traders.ts";

const ADDRESS = "/event/101/management/traders";

async function openTrader(name: string) {
  const row = await screen.findByText(name);
  row.click();
  return screen.findByRole("dialog", { name });
}

test("an application is accepted, and the trader told in the organiser's words", async () => {
  const { world } = await openScreen(ADDRESS);
  await press("Approve", await openTrader("Dough & Co"));
  const question = await screen.findByRole("dialog", { name: "Approve Dough & Co?" });
  await fill({ Message: "Come at eight." }, question);
  await press("Approve", question);
  await screen.findByText("Dough & Co is approved");
  expect(lastMessageTo(world, "maisie@dough-co.example")).toMatchObject({
    subject: "Your place at Winter Lights: Opening Night",
    text: "Come at eight.",
  });
  // The drawer stays, and now has the pitch.
  expect(await screen.findByText("Not on the site map yet.")).toBeTruthy();
});

test("a pitch that somebody has is taken from them only when the organiser says so", async () => {
  const { world } = await openScreen(`${ADDRESS}?view=pitches`);
  const drawer = await openTrader("Churro Club");
  const pitchOf = (id: number) => mapPlaces(world).all(({ sales_vendor_id }) => sales_vendor_id === id)[0]?.name;
  const churros = Number(traders(world).all(({ business_name }) => business_name === "Churro Club")[0]!.id);

  await choose("Pitch to give them", "Pitch A1 · Ember & Ash Pizza", drawer);
  await press("Place Churro Club on Pitch A1", drawer);
  const question = await screen.findByRole("dialog", { name: "Pitch A1 is taken" });
  expect(pitchOf(churros)).toBeUndefined();
  await press("Put them there", question);
  await within(drawer).findByText("On Pitch A1 in Food yard");
  expect([pitchOf(churros), pitchOf(1)]).toEqual(["Pitch A1", undefined]);

  await press("Take off the pitch", drawer);
  await press("Take off the pitch", await screen.findByRole("dialog", { name: "Take Churro Club off their pitch?" }));
  await within(drawer).findByText("Not on the site map yet.");
  expect(pitchOf(churros)).toBeUndefined();
});

test("whoever may not run the event reads the list", async () => {
  await openScreen(ADDRESS, { as: USERS.crew });
  const drawer = await openTrader("Dough & Co");
  expect(within(drawer).queryByRole("button", { name: "Approve" })).toBeNull();
  expect(screen.queryByRole("button", { name: "Add a trader" })).toBeNull();
});

test("applications are opened for as long as the organiser wants, and a trader can be added by hand", async () => {
  const { world } = await openScreen(ADDRESS);
  await press("Open applications");
  await screen.findByRole("button", { name: "Copy the application link" });
  await press("Close applications");
  await waitFor(() => expect(screen.queryByRole("button", { name: "Copy the application link" })).toBeNull());

  await press("Add a trader");
  const form = await screen.findByRole("dialog", { name: "Add a trader" });
  await fill({ "Business name": "Soup Stop", "Power needed (amps)": "16" }, form);
  await press("Add trader", form);
  await waitFor(() =>
    expect(traders(world).all(({ business_name }) => business_name === "Soup Stop")).toMatchObject([
      { power_amps: 16, status: "approved" },
    ]),
  );
});

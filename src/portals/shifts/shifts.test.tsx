import { screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, findDialog, openScreen, press } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { availability } from "../../../local-api/people/offers.ts";
import { personOf } from "../../../local-api/people/person.ts";
import { offerShift } from "../../../local-api/people/rota/staffing.ts";
import { placesOf } from "../../../local-api/people/shift-places.ts";
import { shifts } from "../../../local-api/people/shifts.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { World } from "../../../local-api/world.ts";

const ANN = { person_kind: "crew" as const, person_id: 5 };
const BEN = { person_kind: "crew" as const, person_id: 4 };

test("the first to accept an offer gets the shift, although the answer is lost", async () => {
  const world = new World();
  const shift = shifts(world).find("5")!;
  Object.assign(shift, { headcount_needed: 2, min_age: 18 });
  offerShift(world, shift, [ANN, BEN]);
  const pageOf = (person: typeof ANN) => lastMessageTo(world, personOf(world, person)!.email!)!.link!.path;

  const { failNext } = await openScreen(pageOf(ANN), { as: "visitor", world });
  expect(await screen.findByRole("button", { name: "Accept" })).toHaveProperty("disabled", true);
  screen.getByRole("checkbox", { name: "I am 18 or older" }).click();
  failNext("POST /api/links", { status: 0, isCarriedOut: true });
  await press("Accept");
  await screen.findByText(/may have been saved/);
  await press("Accept");
  await screen.findByText("You took this shift");
  expect(placesOf(world, ANN).filter(({ shift_id }) => shift_id === 5)).toHaveLength(1);

  await openScreen(pageOf(BEN), { as: "visitor", world });
  await screen.findByText("Someone else took it");
});

test("somebody gives a shift back, and says when they can work", async () => {
  const { world } = await openScreen("/my-shifts/demo", { as: "visitor" });
  const held = () => placesOf(world, { person_kind: "crew", person_id: 7 }).map(({ status }) => status);
  expect(held()).toEqual(["confirmed", "invited"]);
  const calendar = screen.getByRole("link", { name: "Add all your shifts to your calendar" }).getAttribute("href")!;
  const { body } = await signIn(undefined, world).get(calendar.replace("/api/", ""));
  expect(body.match(/SUMMARY:/g)).toHaveLength(2);
  await press("Confirm");
  await waitFor(() => expect(held()).toEqual(["confirmed", "confirmed"]));
  screen.getAllByRole("button", { name: "I can't make it" })[0]!.click();
  await press("I can't make it", await findDialog());
  await waitFor(() => expect(held()).toContain("declined"));

  const [day] = screen.getAllByText(/^Can you work on /);
  await choose(day!.textContent, "I can't work");
  await press("Save");
  await screen.findByText("Your days are saved.");
  expect(availability(world).all()).toMatchObject([{ person_id: 7, days: [{ can_work: false }] }]);
});

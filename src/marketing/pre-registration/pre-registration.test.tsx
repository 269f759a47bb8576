/*
 * Checks the order of the dates directly through validateDates, and the rest through the open page
 * against the local API's data. The page tests rely on seeded events: one whose rewards already
 * lock the switch, and one whose ticket sales start before the end date that is typed.
 */
import { screen } from "@testing-library/react";
import type { TFunction } from "i18next";
import { expect, test } from "vitest";
import { fill, openScreen, press } from "@/test/screen";
import { preRegistrationOf } from "../../../local-api/marketing/pre-registration.ts";
import { validateDates } from "./pre-registration";

test.each([
  [true, "1 2 3 4", []],
  [true, "2 2 3 3", ["preRegEndDateAfterStart", "preSaleEndDateAfterStart"]],
  [true, "1 2 2 4", ["preSaleAfterPreReg"]],
  [false, "5 4 1 2", []],
])("with pre-registration %s, the days %s give %j", (flagPreRegEnabled, days, problems) => {
  // Turns "1 2 3 4" into four days at noon, in the order pre-registration start and end, then
  // pre-sale start and end. With the hour fixed, the days alone decide.
  const [preRegStartDate = "", preRegEndDate = "", preSalesStartDate = "", preSalesEndDate = ""] = days
    .split(" ")
    .map((day) => `2030-05-0${day}T12:00:00`);
  const dates = { preRegStartDate, preRegEndDate, preSalesStartDate, preSalesEndDate };
  // Gives back the key itself, so that the expected problems can be written as keys.
  const t = ((key: string) => key) as TFunction<"events", "preRegistration">;
  const errors = validateDates({ ...dates, version: 1, flagPreRegEnabled, flagPreSaleEnabled: true }, t);
  // Dates in order leave false, which is filtered out. For "2 2 3 3" both ends equal their starts
  // and are reported, while the pre-sale's start on day 3 is after day 2 and passes.
  expect(Object.values(errors).filter(Boolean)).toEqual(problems);
});

test("an action needs points and an address, and only those that are on are saved", async () => {
  const { user, world } = await openScreen("/event/101/pre-registration");
  // Taken before the save, to prove that the date survives the way to the field's clock and back.
  const dates = preRegistrationOf(world, "101").preRegEndDate;
  await screen.findByText("Cannot disable while rewards are active");
  // Switches this action off, which leaves the Instagram one as the only action in the saved list.
  await user.click(screen.getByRole("switch", { name: "Sharing Event with Personal Link" }));
  // Both values are wrong at once, and one attempt to save must report both.
  await fill({ Points: "0", URL: "not an address" });
  await press(/^Save changes/i);
  await screen.findByText(/at least 1/);
  await screen.findByText(/web address|URL\./i);
  await fill({ Points: "7", URL: "pictures.example/hall" });
  await press(/^Save changes/i);
  await screen.findByText("Pre-registration saved");
  expect(preRegistrationOf(world, "101")).toMatchObject({
    preRegEndDate: dates,
    actions: [{ action: "instagram_follow", point: 7, socialUrl: "pictures.example/hall" }],
  });
});

test("whoever lets people register while tickets are on sale reads that nobody needs to", async () => {
  const { user } = await openScreen("/event/103/pre-registration");
  await user.click(await screen.findByRole("switch", { name: "Enable Pre-Registration" }));
  await fill({ "Pre-Registration End Date": "2027-01-10 12:00", "Pre-Registration Start Date": "2027-01-07 12:00" });
  await screen.findByText(/people can buy without registering/);
});

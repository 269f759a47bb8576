/*
 * Creates a link through the whole screen and checks both the name shown in the list and the body
 * that was sent.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";

test.each([
  ["  ", "Ines Ferreira"],
  [" Flyer ", "Flyer"],
])("a promoter's link that is named %j is called %s", async (typed, name) => {
  const { sent } = await openScreen("/event/101/tracking-links");
  await press("Create Tracking Link");
  const dialog = await findDialog();
  // The name has to be typed before the promoter is chosen, because that choice looks at what the
  // field holds at that moment.
  await fill({ Name: typed }, dialog);
  await choose(/^Varivuvi/, "Ines Ferreira", dialog);
  await press("Create Tracking Link", dialog);
  await screen.findByText("Tracking link created successfully");
  await screen.findByRole("button", { name: `Copy link: ${name}` });
  // Exactly one request is expected, with the name trimmed and the promoter's id as a number.
  expect(sent("POST /api/events/101/tracking-links")).toEqual([{ name, promoterId: 3 }]);
});

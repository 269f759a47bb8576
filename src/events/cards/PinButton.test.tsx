/*
 * Checks that the first pin button on the events screen carries the data-confirms attribute.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen } from "@/test/screen";

test("the assistant asks before she pins an event", async () => {
  await openScreen("/events");
  const [star] = await screen.findAllByRole("button", { name: "Pin" });
  expect(star?.hasAttribute("data-confirms")).toBe(true);
});

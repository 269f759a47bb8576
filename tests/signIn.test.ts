import { expect, test } from "vitest";
import { DEMO } from "../local-api/seed.ts";
import { signInThroughForm, useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

test("an organiser signs in and sees their events", async () => {
  const page = await dashboard.open("/");
  await signInThroughForm(page);
  await page.getByText("The Velvet Foxes").first().waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("a wrong password says so and keeps the typed address", async () => {
  const page = await dashboard.open("/signin");
  await signInThroughForm(page, DEMO.email, "wrong");
  await page.getByRole("alert").getByText("Wrong email or password").waitFor();
  expect(await page.getByLabel("Email").inputValue()).toBe(DEMO.email);
});

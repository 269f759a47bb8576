import { expect, test } from "vitest";
import { DEMO } from "../local-api/seed.ts";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

test("an organiser signs in and sees their events", async () => {
  const page = await dashboard.open("/");
  await page.getByLabel("Email").fill(DEMO.email);
  await page.getByLabel("Password", { exact: true }).fill(DEMO.password);
  await page.getByRole("button", { name: "Continue" }).click();
  await page.getByText("The Velvet Foxes").first().waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("a wrong password says so and keeps the typed address", async () => {
  const page = await dashboard.open("/signin");
  await page.getByLabel("Email").fill(DEMO.email);
  await page.getByLabel("Password", { exact: true }).fill("wrong");
  await page.getByRole("button", { name: "Continue" }).click();
  await page.getByRole("alert").getByText("Wrong email or password").waitFor();
  expect(await page.getByLabel("Email").inputValue()).toBe(DEMO.email);
});

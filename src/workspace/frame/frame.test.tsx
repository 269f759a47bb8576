import { screen, within } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";

const sections = () => screen.findByRole("navigation", { name: "Operations" });

test("the section list stays while its sections change", async () => {
  const { user } = await openScreen("/event/101/management/stages");
  const list = await sections();
  await user.click(within(list).getByRole("link", { name: "Volunteers" }));
  await screen.findByRole("heading", { level: 1, name: "Volunteers" });
  expect(within(list).getByRole("link", { name: "Volunteers" }).getAttribute("aria-current")).toBe("page");
});

test.each([
  ["an older address", "management/films?x=1", "applications?x=1"],
  ["an address of no section", "management/elsewhere", "today"],
])("%s leads on", async (_, from, to) => {
  await openScreen(`/event/101/${from}`);
  await sections();
  expect(location.pathname + location.search).toBe(`/event/101/management/${to}`);
});

test("door staff have no part in the workspace", async () => {
  await openScreen("/event/101/management/stages", { as: USERS.doorStaff });
  await screen.findByRole("heading", { name: /^permission denied$/i });
  expect(screen.queryByRole("navigation", { name: "Operations" })).toBeNull();
});

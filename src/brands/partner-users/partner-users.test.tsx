/*
 * Gives one user the curator role on the users screen, takes it back, and then compares the two
 * requests that were sent.
 */
import { screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { openScreen, press } from "@/test/screen";
import { USERS } from "../../../local-api/seed.ts";

test("staff make a user a curator, and take it back", async () => {
  // The search is needed because the list without one holds only curators, and this user isn't one
  // yet.
  const { sent } = await openScreen("/users?search=ines@promoters", { as: USERS.platformStaff });
  await press("Give curator access");
  await screen.findByText("Ines Ferreira is now a curator");
  await press("Remove curator access");
  await screen.findByText("Ines Ferreira is no longer a curator");
  // Roles are sent as a whole list, so taking back the only role sends an empty array.
  expect(sent("PATCH /api/customers/3")).toEqual([
    { data: { attributes: { vlRoles: ["curator"] } } },
    { data: { attributes: { vlRoles: [] } } },
  ]);
});

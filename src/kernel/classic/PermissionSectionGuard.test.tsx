/*
 * Checks for whom `PermissionSectionGuard` disables a section, with the user taken from a store
 * and the role from the open event. A disabled section must come with a note that says so.
 */
import { configureStore } from "@reduxjs/toolkit";
import { render, screen } from "@testing-library/react";
import { Provider } from "react-redux";
import { expect, test } from "vitest";
import { testEvent } from "@/test/events";
import { loadTexts, withTexts } from "@/test/texts";
import { testUser } from "@/test/users";
import { OpenEventContext } from "../events/useOpenEvent";
import { PermissionSectionGuard } from "./PermissionSectionGuard";

// The guard is drawn without `permission`, so its default `isAdminOrOwner` decides. An unknown
// role is refused like a promoter's, and staff pass without a role.
test.each([
  ["an admin", "admin", false, false],
  ["a promoter", "promoter", false, true],
  ["somebody whose role is unknown", undefined, false, true],
  ["the platform's staff", undefined, true, false],
])("the section of %s", async (_, role, ksStaff, isDisabled) => {
  // The reducer returns this same state for every action.
  const state = { auth: { user: testUser({ ksStaff }) } };
  render(
    <Provider store={configureStore({ reducer: () => state })}>
      <OpenEventContext value={testEvent("1", { self: { id: "1", role } })}>
        <PermissionSectionGuard>Embeds</PermissionSectionGuard>
      </OpenEventContext>
    </Provider>,
    { wrapper: withTexts(await loadTexts()) },
  );
  expect(screen.getByRole("group").hasAttribute("disabled")).toBe(isDisabled);
  expect(!!screen.queryByRole("note")).toBe(isDisabled);
});

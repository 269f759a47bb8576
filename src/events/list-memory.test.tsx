/*
 * Checks that a remembered events search is given only to the user it belongs to. Each call mounts
 * the hook afresh with its own store, while sessionStorage carries over from call to call.
 */
import { configureStore } from "@reduxjs/toolkit";
import { renderHook } from "@testing-library/react";
import { Provider } from "react-redux";
import { expect, test } from "vitest";
import { useStoredSearch } from "./list-memory";

test("who signs in after another's session expired doesn't find their search", () => {
  const searchOf = (id: string) => {
    const store = configureStore({ reducer: () => ({ auth: { realUser: { id } } }) });
    const wrapper = ({ children }: { children: React.ReactNode }) => <Provider store={store}>{children}</Provider>;
    return renderHook(useStoredSearch, { wrapper }).result.current[0];
  };
  // Records user 1 as the owner; without this call "velvet" would be dropped as somebody else's.
  expect(searchOf("1")).toBe("");
  sessionStorage.setItem("EventPagesSearchQuery", "velvet");
  // User 2's visit wipes the search, so user 1 finds nothing on coming back.
  expect([searchOf("1"), searchOf("2"), searchOf("1")]).toEqual(["velvet", "", ""]);
});

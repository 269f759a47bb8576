/*
 * Tests three hooks without a screen: the search in a page's rows, the delayed value and the
 * manager of open dialogs. Each test drives its hook through `renderHook` and reads the latest
 * result.
 */
import { act, renderHook } from "@testing-library/react";
import { expect, it, vi } from "vitest";
import { useDebouncedValue } from "./useDebouncedValue";
import { useModalManager } from "../classic/useModalManager";
import { usePageSearch } from "../table/usePageSearch";

// Blank text is no search, spaces and case don't matter, "20" is found inside 1200, and "null"
// must not find the empty amount.
it.each([
  { search: "  ", names: ["Mara", "Olu"], isSearching: false },
  { search: " MAR", names: ["Mara"], isSearching: true },
  { search: "20", names: ["Olu"], isSearching: true },
  { search: "null", names: [], isSearching: true },
])("searches a page for '$search'", ({ search, names, isSearching }) => {
  const rows = [
    { name: "Mara", spent: null },
    { name: "Olu", spent: 1200 },
  ];
  const { result } = renderHook(() => usePageSearch(rows, Object.values));
  act(() => result.current.setSearchValue(search));
  expect(result.current).toMatchObject({ isSearching, matchingRows: names.map((name) => ({ name })) });
});

it("settles on the last of quick changes, and doesn't wait anew for an equal record", () => {
  vi.useFakeTimers();
  const { result, rerender } = renderHook((filter) => useDebouncedValue(filter, 300), { initialProps: { text: "" } });
  // The second change restarts the wait at 200 ms, so it is due at 500. The third is a new but
  // equal object: were the wait restarted at 400, the value would still be empty at 600.
  const seen = ["l", "la", "la"].map((text) => {
    rerender({ text });
    act(() => void vi.advanceTimersByTime(200));
    return result.current.text;
  });
  expect(seen).toEqual(["", "", "la"]);
});

it("keeps one payload for each kind of dialog, with functions that never change", () => {
  const { result } = renderHook(() => {
    const dialogs = useModalManager<{ kind: "edit"; id: number } | { kind: "share" }>();
    return { ...dialogs, edited: dialogs.payloadFor("edit")?.id, isSharing: dialogs.isOpen("share") };
  });
  // Taken from the first render on purpose: the last check shows that this old `payloadFor` still
  // reads the present state.
  const { open, close, closeAll, payloadFor } = result.current;
  act(() => {
    open({ kind: "edit", id: 1 });
    open({ kind: "share" });
    open({ kind: "edit", id: 2 });
  });
  expect(result.current).toMatchObject({ edited: 2, isSharing: true, payloadFor });
  act(() => close("share"));
  expect(result.current).toMatchObject({ edited: 2, isSharing: false });
  act(closeAll);
  expect(payloadFor("edit")).toBeNull();
});

/*
 * Checks that a removed row outlives its removal only while a form is open. Each test mounts
 * `useCountedForm` as a second hook to stand for somebody's form, and unmounts it to close that
 * form; rerendering the page's hook without the row plays the colleague's removal.
 */
import { act, renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import { useCountedForm } from "../form/open-forms";
import { useOpenRow, useStayingRows } from "./useStaying";

test("a record that a colleague removes stays open under somebody's form, until they close that or go back", () => {
  const row = { id: "1" };
  const show = (rows: (typeof row)[], id: string | null) => ({ rows, id });
  const page = renderHook(({ rows, id }) => useOpenRow(rows, id), { initialProps: show([row], "1") });
  const form = renderHook(useCountedForm);
  page.rerender(show([], "1"));
  expect(page.result.current).toBe(row);
  page.rerender(show([], null));
  expect(page.result.current).toBeUndefined();
  // Asking for the id again brings the remembered row back while the form is mounted, so the
  // undefined below comes from closing the form.
  page.rerender(show([], "1"));
  act(() => form.unmount());
  expect(page.result.current).toBeUndefined();
});

test("a row that a colleague removes under a form stays in its place beside the others as they are by now", () => {
  const rows = ["1", "2"].map((id) => ({ id, name: "" }));
  const newer = [
    { id: "2", name: "Renamed" },
    { id: "3", name: "" },
  ];
  const page = renderHook((data) => useStayingRows({ data }).data, { initialProps: rows });
  const form = renderHook(useCountedForm);
  page.rerender(newer);
  expect(page.result.current).toEqual([rows[0], ...newer]);
  act(() => form.unmount());
  expect(page.result.current).toBe(newer);
});

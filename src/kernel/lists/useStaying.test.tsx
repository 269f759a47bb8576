import { act, renderHook } from "@testing-library/react";
import { expect, test } from "vitest";
import { useCountedForm } from "../form/open-forms";
import { useOpenRow } from "./useStaying";

test("a record that a colleague removes stays open under somebody's form, until they close that or go back", () => {
  const row = { id: "1" };
  const show = (rows: (typeof row)[], id: string | null) => ({ rows, id });
  const page = renderHook(({ rows, id }) => useOpenRow(rows, id), { initialProps: show([row], "1") });
  const form = renderHook(useCountedForm);
  page.rerender(show([], "1"));
  expect(page.result.current).toBe(row);
  page.rerender(show([], null));
  expect(page.result.current).toBeUndefined();
  page.rerender(show([], "1"));
  act(() => form.unmount());
  expect(page.result.current).toBeUndefined();
});

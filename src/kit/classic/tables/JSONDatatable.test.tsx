/*
 * Checks the table through what it draws: streamed and timed loads, failures, paging, expansion
 * and the remembered search. `fedStream` stands in for a server whose loads move only when the
 * test calls `send`, `end` or `fail`, and `shown` turns the drawn rows into a short string to
 * compare. A load can be fed only after rendering, because its entry appears when the table calls
 * `read`.
 */
import { act, fireEvent, render, screen } from "@testing-library/react";
import { createRef } from "react";
import { expect, it, vi } from "vitest";
import { loadTexts, withTexts } from "@/test/texts";
import type { JSONDatatableProps, JSONTable } from "./json-table/json-table";
import { LOAD_DONE, LOAD_FAILED, type RowStream } from "./json-table/useLoadedRows";
import { JSONDatatable } from "./JSONDatatable";

/**
 * Loaded once, before any test runs; every first render needs it for the translated texts.
 */
const wrapper = withTexts(await loadTexts());
type Mail = { subject: string };
/**
 * One mail per character: "cbx" gives the subjects c, b and x.
 */
const mails = (subjects: string) => [...subjects].map((subject) => ({ subject }));

const screenProps = {
  sort: { index: 0, asc: true },
  // Without a search the table passes an empty list, hence the default "".
  getFilteredRows: (rows, [text = ""]) => rows.filter(({ subject }) => subject.includes(text.trim())),
  // Sorts in place, which the table allows by handing over a copy.
  getSortedRows: (rows) => rows.sort((a, b) => a.subject.localeCompare(b.subject)),
  // Each row reads as subject plus id, so "c0" is the mail c with id 0. That makes both order and
  // identity visible in `shown`.
  getTableData: (table, rows) =>
    rows.map(({ id, subject }) => (
      <button key={id} data-testid="row" onClick={() => table.processDetail(id)}>{`${subject}${id}`}</button>
    )),
} satisfies Partial<JSONDatatableProps<Mail>>;
const shown = () =>
  screen
    .queryAllByTestId("row")
    .map((row) => row.textContent)
    .join(" ");

/** A list whose loads the test feeds and ends. */
function fedStream(key = "mails") {
  // Gains an entry per call of `read`, so its length counts the loads begun.
  const loads: { send: (subjects: string) => void; end: () => void; fail: (error: Error) => void }[] = [];
  const data: RowStream<Mail> = {
    key,
    read: (onRow) => new Promise((end, fail) => loads.push({ send: (each) => mails(each).forEach(onRow), end, fail })),
  };
  return { data, loads };
}

it("shows batches as they arrive, and orders the list once it is whole", async () => {
  const { data, loads } = fedStream();
  const fetchCallback = vi.fn();
  const validateData = (mail: Mail) => (mail.subject === "x" ? null : mail);
  render(<JSONDatatable type="url" {...{ ...screenProps, data, fetchCallback, validateData }} cacheSize={2} />, {
    wrapper,
  });
  act(() => loads[0]?.send("cbx"));
  // Still in order of arrival, with x dropped by `validateData`.
  expect(shown()).toBe("c0 b1");
  await act(async () => (loads[0]?.send("a"), loads[0]?.end()));
  // The mail a is the fourth to arrive and has id 3: the dropped x still used up id 2.
  expect(shown()).toBe("a3 b1 c0");
  expect(fetchCallback.mock.calls).toMatchObject([[{ length: 3 }, LOAD_DONE, undefined]]);
});

it("tells of a load, and has the shown rows' CSV material only once they are all there", async () => {
  const { data, loads } = fedStream();
  const [onRef, onDataChange] = [createRef<JSONTable>(), vi.fn()];
  const getCSVData = (rows: readonly Mail[]) => rows.map(({ subject }) => subject);
  const props = { ...screenProps, data, onRef, onDataChange, getCSVData };
  render(<JSONDatatable type="url" {...props} cacheSize={1} />, { wrapper });
  act(() => loads[0]?.send("ba"));
  expect(onRef.current?.csvData).toBeUndefined();
  await act(async () => loads[0]?.end());
  // Follows the order on screen, not that of arrival.
  expect(onRef.current?.csvData).toEqual(["a", "b"]);
  expect(onDataChange.mock.calls).toEqual([[data]]);
});

it("keeps its rows through a timed load that is slow, then fails, and tries again", async () => {
  vi.useFakeTimers();
  const { data, loads } = fedStream();
  const fetchCallback = vi.fn();
  render(<JSONDatatable type="url" {...{ ...screenProps, data, fetchCallback }} cacheSize={1} autoRefresh={2000} />, {
    wrapper,
  });
  await act(async () => (loads[0]?.send("a"), loads[0]?.end()));
  // Three intervals of 2000 ms pass, yet only one more load begins, because none starts while
  // another is running.
  await act(() => vi.advanceTimersByTimeAsync(6000));
  expect(loads).toHaveLength(2);
  act(() => loads[1]?.send("z"));
  // The new row z is held back until its load is whole.
  expect(shown()).toBe("a0");

  await act(async () => loads[1]?.fail(new Error("The line dropped")));
  expect(shown()).toBe("a0");
  expect(screen.getByRole("alert").textContent).toContain("The line dropped");
  expect(fetchCallback.mock.lastCall?.[1]).toBe(LOAD_FAILED);

  await act(() => vi.advanceTimersByTimeAsync(2000));
  await act(async () => (loads[2]?.send("b"), loads[2]?.end()));
  expect(shown()).toBe("b0");
  // Fake timers would otherwise carry over into the tests below.
  vi.useRealTimers();
});

it("never shows one list's late rows in another", async () => {
  const [first, second] = [fedStream("first"), fedStream("second")];
  const { rerender } = render(<JSONDatatable type="url" data={first.data} {...screenProps} />, { wrapper });
  rerender(<JSONDatatable type="url" data={second.data} {...screenProps} />);
  await act(async () => (second.loads[0]?.send("b"), second.loads[0]?.end()));
  // The first list's load ends after the switch to the second and must change nothing.
  await act(async () => (first.loads[0]?.send("a"), first.loads[0]?.end()));
  expect(shown()).toBe("b0");
});

it("expands a row on a later page, and remembers its search", () => {
  const table = (
    <JSONDatatable
      type="array"
      data={mails("abcd")}
      {...screenProps}
      usePagination
      paginationPageSize={2}
      saveSearchKey="mails"
    />
  );
  const { unmount } = render(table, { wrapper });
  fireEvent.click(screen.getByRole("button", { name: "Next page" }));
  fireEvent.click(screen.getByText("c2"));
  // Page two holds c2 and d3; the detail row comes on top of the page size of two.
  expect(shown()).toBe("c2 c2_detail d3");
  fireEvent.change(screen.getByRole("searchbox"), { target: { value: " b " } });
  // Searching from page two leads back to page one, and the spaces around b don't matter.
  expect(shown()).toBe("b1");
  unmount();
  // A fresh mount has no state left, so the search can only come from storage under "mails".
  render(table, { wrapper });
  expect(shown()).toBe("b1");
});

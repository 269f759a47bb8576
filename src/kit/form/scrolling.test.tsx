/*
 * Checks on a fake clock when scrolling starts, where it ends and which element gets the focus.
 * `wait` moves the time on by hand, so that glides and retries run without a real delay, and a
 * mocked rectangle says where the field stands.
 */
import { act, render, renderHook } from "@testing-library/react";
import { MemoryRouter } from "react-router";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { useHashScroll } from "../browser/useHashScroll";
import { focusField } from "./first-error";
import { useScrollToFirstError } from "./useScrollToFirstError";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});
const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms));

test("the page glides to just above the field that the server refused, once the submit has ended", () => {
  const { container } = render(<div data-field-name="venue" />);
  vi.spyOn(container.firstElementChild!, "getBoundingClientRect").mockReturnValue(new DOMRect(0, 900));
  const beforeScroll = vi.fn();
  const idle = { errors: {}, values: { venue: "" }, submitCount: 0, isSubmitting: false, isValidating: false };
  const { rerender } = renderHook((formik) => useScrollToFirstError({ formik, beforeScroll }), { initialProps: idle });

  const refused = { ...idle, submitCount: 1, errors: { venue: "Taken" } };
  // The error is already there while the submit still runs, and nothing may scroll yet.
  rerender({ ...refused, isSubmitting: true });
  expect(beforeScroll).not.toHaveBeenCalled();
  rerender(refused);
  wait(1000);
  // The wait outlasts the 800 ms glide, which ends at 900 - 120 = 780.
  expect(document.documentElement.scrollTop).toBe(780);

  // A later validation leaves the submit count at 1, so the same error must not scroll again.
  rerender({ ...refused, isValidating: true });
  rerender(refused);
  expect(beforeScroll).toHaveBeenCalledOnce();
});

test("a refused field has the focus where it is answered, past buttons and what a press on them fills in", () => {
  const { container } = render([
    <button key="upload">Upload</button>,
    <input key="file" type="file" hidden />,
    <input key="answer" />,
  ]);
  // The button and the hidden file input come first, but `focusField` looks for a usable input
  // before it settles for a button.
  focusField(container);
  expect(document.activeElement).toBe(container.lastChild);
});

test.each([
  [1500, 1],
  [2100, 0],
])("a fragment whose element comes after %i ms is reached %i times", (delay, times) => {
  const scroll = vi.spyOn(Element.prototype, "scrollIntoView");
  renderHook(() => useHashScroll(), {
    wrapper: ({ children }) => <MemoryRouter initialEntries={["/#fees"]}>{children}</MemoryRouter>,
  });
  // The element is added only after this wait: at 1500 ms it is still looked for, at 2100 ms no
  // longer.
  wait(delay);
  render(<div id="fees" />);
  wait(1000);
  expect(scroll).toHaveBeenCalledTimes(times);
});

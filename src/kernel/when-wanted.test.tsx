/*
 * Checks what becomes of a component whose code fails to load or comes too late. The presence of
 * onClose decides: with it a failure closes the component, without it the component stays and goes
 * on waiting.
 */
import { render, screen, waitFor } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import { whenWanted } from "./when-wanted";

test("a dialog whose code doesn't come closes, and comes when it is wanted again", async () => {
  const load = vi
    .fn()
    .mockRejectedValueOnce(new TypeError("Failed to fetch"))
    .mockResolvedValue(() => "Here");
  const Dialog = whenWanted<{ onClose: () => void }>(load);
  const onClose = vi.fn();
  const { unmount } = render(<Dialog onClose={onClose} />);
  await waitFor(() => expect(onClose).toHaveBeenCalledOnce());
  unmount();
  // The failed load stored nothing, so mounting anew calls `load` a second time.
  render(<Dialog onClose={onClose} />);
  await screen.findByText("Here");
});

test("Escape calls off a dialog whose code is still on its way, and which then closes no other", async () => {
  let fail = () => {};
  const Dialog = whenWanted<{ onClose: () => void }>(() => new Promise((_, reject) => (fail = reject)));
  const onClose = vi.fn();
  const { unmount } = render(<Dialog onClose={onClose} />);
  await userEvent.keyboard("{Escape}");
  unmount();
  fail();
  // Lets the rejection reach its handlers first; otherwise a second onClose would come too late to
  // be counted.
  await new Promise((passed) => setTimeout(passed));
  expect(onClose).toHaveBeenCalledOnce();
});

test("a part of a page whose code doesn't come waits for the connection", async () => {
  const load = vi
    .fn()
    .mockRejectedValueOnce(new TypeError("Failed to fetch"))
    .mockResolvedValue(() => "Here");
  const Part = whenWanted<object>(load);
  // With no onClose to call, the first failure must lead to another load, for which the longer
  // timeout leaves room.
  render(<Part waiting="Loading" />);
  await screen.findByText("Here", {}, { timeout: 5000 });
});

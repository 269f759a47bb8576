/*
 * Checks how the publish panel handles leaving the designer: repeated requests, the wording of
 * failures, and a refusal by the user. A stub designer draws nothing and just hands out the exit
 * handler, which the tests call themselves.
 */
import { act, screen, waitFor } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { showPiece } from "@/test/piece";
import { SeatChartPublishPanel } from "./SeatChartPublishPanel";

const refusal = (data: object) => ({ response: { data } });

// Explained codes show their message, whether the body sits under `response` or directly on the
// failure. A missing message or an unlisted code gives the generic text, and a plain string is
// shown as it is.
test.for<[unknown, RegExp]>([
  [refusal({ code: "SEAT_MAP_DRAWING_INVALID", message: "Two seats are A-1" }), /^Two seats are A-1$/],
  [{ data: { code: "SEAT_MAP_CHANGED_DURING_PUBLISH", message: "It changed" } }, /^It changed$/],
  [refusal({ code: "SEAT_MAP_DRAWING_INVALID" }), /went wrong/i],
  [refusal({ code: "INTERNAL", message: "Stack trace" }), /went wrong/i],
  ["Plain words", /^Plain words$/],
])("two requests to leave publish once, and the failure %j is told", async ([failure, words]) => {
  const publish = vi.fn<() => Promise<void>>(() => Promise.reject(failure));
  const onPublished = vi.fn<() => Promise<void>>();
  let exit = () => {};
  await showPiece(
    <SeatChartPublishPanel
      {...{ publish, onPublished }}
      renderDesigner={(options) => void (exit = options.onExitRequested)}
    />,
  );
  // Both calls happen before React renders again, so state alone couldn't stop the second.
  act(() => void [exit(), exit()]);
  expect((await screen.findByRole("alert")).textContent).toMatch(words);
  expect([publish.mock.calls.length, onPublished.mock.calls.length]).toEqual([1, 0]);
});

test("a chart that the user doesn't let the assistant publish stays as it is, without an error", async () => {
  window.__ksMayChange = () => Promise.resolve(false);
  onTestFinished(() => void delete window.__ksMayChange);
  const publish = vi.fn<() => Promise<void>>();
  const onBusyChange = vi.fn<(isBusy: boolean) => void>();
  let exit = () => {};
  await showPiece(
    <SeatChartPublishPanel
      {...{ publish, onBusyChange }}
      onPublished={() => Promise.resolve()}
      renderDesigner={(options) => void (exit = options.onExitRequested)}
    />,
  );
  act(() => exit());
  // Waiting for the final false proves that the run has ended; otherwise the absence checks below
  // could pass too early.
  await waitFor(() => expect(onBusyChange.mock.lastCall).toEqual([false]));
  expect(publish).not.toHaveBeenCalled();
  expect(screen.queryByRole("alert")).toBeNull();
});

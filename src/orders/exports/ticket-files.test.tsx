/*
 * Checks that the frame added for printing is not hidden, has a width and lies off screen; the
 * mocked append keeps it out of the document.
 */
import { expect, test, vi } from "vitest";
import { printTickets } from "./ticket-files";

test("tickets are printed from a frame that browsers draw, out of sight", () => {
  const append = vi.spyOn(document.body, "append").mockImplementation(() => {});
  printTickets({ name: "tickets.pdf", bytes: new Uint8Array() });
  const { hidden, style } = append.mock.lastCall![0] as HTMLIFrameElement;
  expect([hidden, style.width, style.left]).toEqual([false, "600px", "-9999px"]);
});

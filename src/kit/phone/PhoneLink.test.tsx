/*
 * Checks that a phone link works and shows the stored number even when the formatting code fails
 * to load.
 */
import { act, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { callTo } from "./call-to";
import { PhoneLink } from "./PhoneLink";

vi.mock("./phone-numbers", () => Promise.reject(new TypeError("Failed to fetch")));

test("a number can be called where the code that writes it nicely doesn't come", async () => {
  render(<PhoneLink phone="+447700900123" />);
  // Waiting inside `act` for the same failing import lets the link settle before it is read.
  await act(() => import("./phone-numbers").catch(() => {}));
  const link = screen.getByRole("link", { name: "+447700900123" });
  expect(link.getAttribute("href")).toBe("tel:+447700900123");
});

test("a number written with the zero that is dialled at home only is called without it", () => {
  expect(callTo("+44 (0)117 496-0142")).toBe("tel:+441174960142");
  // Only "(0)" right behind a dial code goes; the zero in "(0117)" stays.
  expect(callTo("(0117) 496 0142")).toBe("tel:01174960142");
});

/*
 * Checks that a lazily loaded part recovers from a failed fetch without disturbing the field
 * beside it.
 */
import { render, screen } from "@testing-library/react";
import { Suspense } from "react";
import { expect, test, vi } from "vitest";
import { lazyPart } from "./lazy-part";

test("a part that the line held back comes later, and what was typed beside it is still there", async () => {
  const load = vi.fn(async () => () => "Calendar");
  // Only the first call fails; the next one gets the component.
  load.mockRejectedValueOnce(new TypeError("Failed to fetch dynamically imported module"));
  const Part = lazyPart(load);
  render(
    <>
      <input defaultValue="typed" />
      <Suspense fallback="Waiting">
        <Part />
      </Suspense>
    </>,
  );
  // The first retry comes after a pause of a second, so the usual wait of `findByText` would be
  // too short.
  await screen.findByText("Calendar", {}, { timeout: 5000 });
  expect(screen.getByRole<HTMLInputElement>("textbox").value).toBe("typed");
});

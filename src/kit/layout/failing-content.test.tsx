/*
 * Checks that a failure while drawing stays inside its own frame, and that an error boundary tries
 * again once its `resetKey` changes. Both tests use a small component that throws on null.
 */
import { render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { loadTexts, withTexts } from "@/test/texts";
import { ErrorBoundary } from "../status/ErrorBoundary";
import { Card } from "./Card";
import { CollapsibleCard } from "./CollapsibleCard";
import { DashboardPanel } from "../classic/DashboardPanel";

const wrapper = withTexts(await loadTexts());

/**
 * The `!` only quiets the type checker: null throws during the render, while 7 gives "7.0".
 */
function Figure({ of }: { of: number | null }) {
  return of!.toFixed(1);
}

// Runs once for each kind of frame.
test.each([Card, CollapsibleCard, DashboardPanel])("a card that can't be drawn leaves its neighbour (%#)", (Frame) => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const cards = [null, 7].map((figure) => (
    <Frame key={String(figure)} title="Sales">
      <Figure of={figure} />
    </Frame>
  ));
  render(cards, { wrapper });
  // `getByRole` also fails on a second alert, so the healthy card must show none.
  expect(screen.getByRole("alert").textContent).toContain("This section didn't load");
  expect(screen.queryByText("7.0")).not.toBeNull();
});

test("what has failed is drawn again for another record", () => {
  vi.spyOn(console, "error").mockImplementation(() => {});
  const show = (figure: number | null) => (
    <ErrorBoundary resetKey={figure}>
      <Figure of={figure} />
    </ErrorBoundary>
  );
  render(show(null), { wrapper }).rerender(show(7));
  expect(screen.queryByText("7.0")).not.toBeNull();
});

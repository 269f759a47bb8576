import { act, render, screen } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import type { CardProps } from "./cards/card";
import { LazyPerformanceCard } from "./LazyPerformanceCard";

test("a card waits until it is near the screen of a visible page, and then stays", () => {
  let tell: (entries: { isIntersecting: boolean }[]) => void;
  vi.stubGlobal(
    "IntersectionObserver",
    class {
      constructor(listener: typeof tell) {
        tell = listener;
      }
      observe() {}
      disconnect() {}
    },
  );
  // Set before rendering, because the page's visibility is already read in the first render.
  const hidden = vi.spyOn(document, "hidden", "get").mockReturnValue(true);
  const Card = ({ isCardVisible }: CardProps) => <p>{isCardVisible ? "Card watched" : "Card resting"}</p>;
  render(<LazyPerformanceCard {...({} as CardProps)} card={Card} />);

  act(() => tell([{ isIntersecting: true }]));
  expect(screen.queryByText(/^Card/)).toBeNull();
  hidden.mockReturnValue(false);
  act(() => void document.dispatchEvent(new Event("visibilitychange")));
  screen.getByText("Card watched");
  // Out of view again, the card must stay mounted and only learn that it is not visible.
  act(() => tell([{ isIntersecting: false }]));
  screen.getByText("Card resting");
});

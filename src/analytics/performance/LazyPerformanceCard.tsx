import { useCallback, useState, useSyncExternalStore, type ComponentType } from "react";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import type { CardProps } from "./cards/card";

function onVisibilityChange(redraw: () => void) {
  document.addEventListener("visibilitychange", redraw);
  return () => document.removeEventListener("visibilitychange", redraw);
}

/** How far from the window's edge a card counts as in view. */
const NEAR = 200;

function isNear(box: HTMLElement): boolean {
  const { top, bottom } = box.getBoundingClientRect();
  return top < innerHeight + NEAR && bottom > -NEAR;
}

/** Mounts a card once it comes near the screen, and from then on tells it whether somebody can see it. */
export function LazyPerformanceCard({
  card: Card,
  ...props
}: { card: ComponentType<CardProps> } & Omit<CardProps, "isCardVisible">) {
  const canWatch = typeof IntersectionObserver === "function";
  const isPageVisible = useSyncExternalStore(onVisibilityChange, () => !document.hidden);
  const [isInView, setInView] = useState(!canWatch);
  const [wasSeen, setSeen] = useState(false);
  const isCardVisible = isInView && isPageVisible;
  if (isCardVisible && !wasSeen) setSeen(true);

  const watch = useCallback((box: HTMLElement | null) => {
    if (!box) return undefined;
    // The observer answers only after the page has been drawn without the card.
    setInView(isNear(box));
    const observer = new IntersectionObserver((entries) => setInView(!!entries.at(-1)?.isIntersecting), {
      rootMargin: `${NEAR}px 0px`,
    });
    observer.observe(box);
    return () => observer.disconnect();
  }, []);

  return (
    <div ref={canWatch ? watch : undefined} className="tw:flex tw:min-h-80 tw:min-w-0 tw:flex-col tw:gap-4">
      {wasSeen ? <Card {...props} isCardVisible={isCardVisible} /> : <LoadingPanel rows={4} />}
    </div>
  );
}

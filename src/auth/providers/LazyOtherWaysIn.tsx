import { lazy, Suspense } from "react";
import type { OtherWaysInProps } from "./OtherWaysIn";

// A password is enough to get in, so the page neither waits for the other ways nor fails without them.
const Loaded = lazy(async () => {
  const module = await import("./OtherWaysIn").catch(() => undefined);
  return { default: module?.OtherWaysIn ?? (() => null) };
});

const ROW_HEIGHT = 48;
const DIVIDER_HEIGHT = 24;

export function LazyOtherWaysIn(props: OtherWaysInProps) {
  return (
    <Suspense fallback={<div style={{ height: DIVIDER_HEIGHT + props.ways.length * ROW_HEIGHT }} />}>
      <Loaded {...props} />
    </Suspense>
  );
}

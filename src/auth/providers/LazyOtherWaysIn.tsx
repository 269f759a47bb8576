import { Suspense } from "react";
import { lazyPart } from "@/kit/lazy-part";
import type { OtherWaysInProps } from "./OtherWaysIn";

// A password is enough to get in, so the page doesn't wait for the other ways.
const Loaded = lazyPart(async () => (await import("./OtherWaysIn")).OtherWaysIn);

const ROW_HEIGHT = 48;
const DIVIDER_HEIGHT = 24;

export function LazyOtherWaysIn(props: OtherWaysInProps) {
  return (
    <Suspense fallback={<div style={{ height: DIVIDER_HEIGHT + props.ways.length * ROW_HEIGHT }} />}>
      <Loaded {...props} />
    </Suspense>
  );
}

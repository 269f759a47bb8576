import { useEffect, useState, type ReactNode } from "react";

/** Comes once the browser has drawn the page and rests, so that what nobody waits for holds nothing up. */
export function AfterDrawing({ children }: { children: ReactNode }) {
  const [isDrawn, setIsDrawn] = useState(false);
  useEffect(() => {
    const draw = () => setIsDrawn(true);
    if (!globalThis.requestIdleCallback) return void setTimeout(draw);
    const idle = requestIdleCallback(draw, { timeout: 3000 });
    return () => cancelIdleCallback(idle);
  }, []);
  return isDrawn && children;
}

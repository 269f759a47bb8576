import { useEffect, useState, type ReactNode } from "react";
import { afterPaint } from "@/kit/browser/after-paint";

/** Whether the browser has drawn the page that the component came with. */
export function useIsDrawn(): boolean {
  const [isDrawn, setIsDrawn] = useState(false);
  useEffect(() => afterPaint(() => setIsDrawn(true)), []);
  return isDrawn;
}

/** Comes once the page is drawn, so that what nobody waits for holds nothing up. */
export const AfterDrawing = ({ children }: { children: ReactNode }) => useIsDrawn() && children;

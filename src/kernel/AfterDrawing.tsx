import { useEffect, useState, type ReactNode } from "react";
import { afterPaint } from "@/kit/browser/after-paint";

/** Comes once the page is drawn, so that what nobody waits for holds nothing up. */
export function AfterDrawing({ children }: { children: ReactNode }) {
  const [isDrawn, setIsDrawn] = useState(false);
  useEffect(() => afterPaint(() => setIsDrawn(true)), []);
  return isDrawn && children;
}

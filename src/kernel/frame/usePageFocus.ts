import { useEffect, useRef } from "react";
import { useLocation } from "react-router";

/** Gives the focus to a page that was opened from a menu, so that Tab goes on inside it. Returns the page's ref. */
export function usePageFocus(isCovered: boolean) {
  const page = useRef<HTMLElement>(null);
  const { pathname } = useLocation();
  const served = useRef(pathname);
  useEffect(() => {
    if (isCovered || served.current === pathname) return;
    served.current = pathname;
    const isTaken = document.activeElement?.closest("main, [role=dialog]:not([inert])");
    if (!isTaken) page.current?.focus({ preventScroll: true });
  }, [pathname, isCovered]);
  return page;
}

import { useLayoutEffect } from "react";
import { leaveAccountLinkResult } from "../account-link";

/** Where an outside service returns to in its pop-up window. */
export function ZoomResponseComponent() {
  useLayoutEffect(() => {
    if (leaveAccountLinkResult(location.search)) window.close();
  }, []);
  return <div aria-hidden className="tw:m-6 tw:h-3 tw:rounded-full tw:bg-sunken" />;
}

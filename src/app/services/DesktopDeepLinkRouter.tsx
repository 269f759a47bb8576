import { useEffect } from "react";
import { useNavigate } from "react-router";
import { getDesktop, isDesktop } from "@/kernel/desktop";
import { deepLinkTarget } from "./deep-link";

/** Opens the pages that links from outside the desktop application name. */
export function DesktopDeepLinkRouter() {
  const navigate = useNavigate();
  useEffect(() => {
    if (!isDesktop()) return undefined;
    return getDesktop()?.on("deep-link", (address) => {
      const target = deepLinkTarget(address);
      if (target) void navigate(target);
    });
  }, [navigate]);
  return null;
}

import { useEffect, useEffectEvent, useRef, useState } from "react";
import { refresh } from "@/kernel/cache/refresh";
import { browserStorage } from "@/kit/browser/stored";
import { toDate } from "../page/wording";
import { sitePath } from "../sites/site-queries";
import type { Site } from "../sites/site-records";
import { readAiFill } from "../sites/site-settings";

export type AiFillPhase = "working" | "slow" | "failed" | "skipped";

/** How long the filling may take where the server sets no limit. */
const ALLOWANCE_MS = 3 * 60_000;

/** How far Orin's filling of a new site has come. The editor shows what she built as soon as she stops. */
export function useAiFillStatus(brandId: string, site: Site) {
  const fill = readAiFill(site);
  const isRunning = !!fill?.isRunning;
  const slowAt = toDate(fill?.slowAt ?? "")?.getTime();
  const [isSlow, setIsSlow] = useState(false);
  const reload = useEffectEvent(() => void refresh({ path: sitePath(brandId, site.id) }));

  useEffect(() => {
    if (!isRunning) return;
    const becomeSlow = () => {
      setIsSlow(true);
      reload();
    };
    const timer = setTimeout(becomeSlow, Math.max(0, slowAt === undefined ? ALLOWANCE_MS : slowAt - Date.now()));
    return () => {
      clearTimeout(timer);
      setIsSlow(false);
    };
  }, [isRunning, slowAt]);

  const wasRunning = useRef(isRunning);
  useEffect(() => {
    if (wasRunning.current && !isRunning) reload();
    wasRunning.current = isRunning;
  }, [isRunning]);

  const phase: AiFillPhase | undefined = isRunning ? (isSlow ? "slow" : "working") : fill?.outcome;
  // A later filling has another moment, and so shows again.
  const name = `ksr_site_fill_${phase}:${site.id}:${toDate(fill?.requestedAt ?? "")?.getTime() ?? ""}`;
  const [dismissed, setDismissed] = useState<string>();
  const isDismissed = !isRunning && (dismissed === name || browserStorage.read(name) === "1");
  return {
    phase: isDismissed ? undefined : phase,
    reload: () => void refresh({ path: sitePath(brandId, site.id) }),
    dismiss() {
      setDismissed(name);
      browserStorage.write(name, "1");
    },
  };
}

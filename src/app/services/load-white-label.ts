/*
 * Fetches the partner's configuration, completes its route names, hands it to the white-label
 * module and then marks in the store which domain it is. A refused answer, a network failure,
 * unreadable JSON and the deadline all become null, and so false, with nothing applied.
 */
import { appConfig } from "@/kernel/config";
import { ROUTE_ALIASES } from "@/kernel/frame/route-aliases";
import { applyWhiteLabelLook, setWhiteLabelConfig, type WhiteLabelConfig } from "@/kernel/frame/white-label";
import { SET_SHARED_STATE } from "@/kernel/store/shared-state";
import { appStore } from "@/kernel/store/store";
import { SERVICE_DEADLINE_MS } from "@/kit/browser/load-script";

/** On a partner's domain, reads its configuration. False when that fails: it says who may see which page. */
export async function loadWhiteLabel(): Promise<boolean> {
  if (!appConfig.WHITE_LABEL_URL) {
    applyWhiteLabelLook();
    return true;
  }
  const config: WhiteLabelConfig | null = await fetch(appConfig.WHITE_LABEL_URL, {
    signal: AbortSignal.timeout(SERVICE_DEADLINE_MS),
  })
    .then((answer) => (answer.ok ? answer.json() : null))
    .catch(() => null);
  if (!config) return false;
  // A value under the older name wins. `??=` fills only null or undefined, so an explicit `false`
  // stays.
  for (const [older, current] of Object.entries(ROUTE_ALIASES)) config[older] ??= config[current];
  setWhiteLabelConfig(config);
  applyWhiteLabelLook();
  const domain = config["*"]?.domain;
  appStore.dispatch(SET_SHARED_STATE({ isVlDomain: domain === "velmora", isQhDomain: domain === "quillhaven" }));
  return true;
}

import { matchPath, useLocation, useNavigate } from "react-router";
import { commissionAddress } from "../commission-paths";
import { useTeamTenant } from "./useTeamTenant";

/** The views over the commission tab. Each has its address, and the lists beneath keep their page and filters. */
export function useCommissionViews() {
  const tenant = useTeamTenant();
  const navigate = useNavigate();
  const { pathname, search } = useLocation();
  const go = (view: string[], options: { replace?: boolean; state?: object } = {}) =>
    void navigate({ pathname: commissionAddress(tenant, ...view), search }, { preventScrollReset: true, ...options });
  return {
    /** The parameters of the open view, if it has this pattern. */
    at: (pattern: string) => matchPath(`${commissionAddress(tenant)}/${pattern}`, pathname)?.params,
    open: (...view: string[]) => go(view),
    newStructure: (starter?: string) => go(["structures", "new"], { state: { starter } }),
    backTo: (...view: string[]) => go(view, { replace: true }),
    close: () => go([], { replace: true }),
  };
}

import { lazy, type ComponentType } from "react";
import { useFrameNavigation } from "../frame/navigation/navigation";
import type { AppRoute } from "../frame/route";
import { getRouteConfig } from "../frame/white-label";
import { useAppSelector } from "../store/store";
import { decideAccess, decideRouteVisibility, type Decision } from "./route-visibility";

const RefusedRoute = lazy(async () => ({ default: (await import("./RefusedRoute")).RefusedRoute }));

/** Shows a route's page to those who hold its right and whom the domain's white-label configuration admits. */
export function withRouteVisibility(Page: ComponentType, { path, right, refusal }: AppRoute): ComponentType {
  const show = (decision: Decision) =>
    decision === "show" ? (
      <Page />
    ) : (
      <RefusedRoute
        messages={{ ...(refusal && { permissionDeniedSubHeader: refusal }), ...getRouteConfig(path).messages }}
        mustVerify={decision === "verify"}
      />
    );

  if (right)
    return function PageInFrame() {
      return show(decideAccess({ path, right }, useFrameNavigation().viewer));
    };
  return function PageOutsideFrame() {
    const user = useAppSelector((state) => state.auth.user);
    return show(decideRouteVisibility({ appearance: getRouteConfig(path).appearance, user }));
  };
}

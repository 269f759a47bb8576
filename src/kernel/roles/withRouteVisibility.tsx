import { lazy, type ComponentType } from "react";
import { loadTexts } from "@/i18n/config";
import { useFrameNavigation } from "../frame/navigation/navigation";
import type { AppRoute } from "../frame/route";
import { getRouteConfig } from "../frame/white-label";
import { useAppSelector } from "../store/store";
import { decideAccess, decideRouteVisibility, type Decision } from "./route-visibility";

/** Shows a route's page to those who hold its right and whom the domain's white-label configuration admits. */
export function withRouteVisibility(
  Page: ComponentType,
  { path, right, refusal, catalogues = [] }: AppRoute,
): ComponentType {
  // A refusal is among the page's texts, which don't come before the page where the user had to sign in first.
  const RefusedRoute = lazy(async () => {
    const [refused] = await Promise.all([import("./RefusedRoute"), loadTexts(catalogues)]);
    return { default: refused.RefusedRoute };
  });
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

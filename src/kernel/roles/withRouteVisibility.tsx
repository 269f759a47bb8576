import { lazy, type ComponentType } from "react";
import type { AppRoute } from "../frame/route";
import { getRouteConfig } from "../frame/white-label";
import { useAppSelector } from "../store/store";
import { decideRouteVisibility } from "./route-visibility";

const RefusedRoute = lazy(async () => ({ default: (await import("./RefusedRoute")).RefusedRoute }));

/** Shows a route's page to those whom the domain's white-label configuration admits to it. */
export function withRouteVisibility<Props extends object>(
  Page: ComponentType<Props>,
  route: Pick<AppRoute, "path" | "isEvent" | "isTour">,
) {
  return function VisiblePage(props: Props) {
    const { appearance, messages } = getRouteConfig(route.path);
    const decision = useAppSelector(({ auth, events }) =>
      decideRouteVisibility({ ...route, appearance, user: auth.user, eventRole: events.selected?.self?.role }),
    );
    // Until the event is there, the user's role on it is unknown rather than none.
    const awaitsRole = useAppSelector(
      ({ events, loading }) => !!route.isEvent && !events.selected && loading.has("FETCH_EVENT"),
    );
    if (decision === "show") return <Page {...props} />;
    return awaitsRole ? null : <RefusedRoute messages={messages} mustVerify={decision === "verify"} />;
  };
}

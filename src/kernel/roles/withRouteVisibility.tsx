import { lazy, type ComponentType } from "react";
import { useParams } from "react-router";
import type { AppRoute } from "../frame/route";
import { getRouteConfig } from "../frame/white-label";
import { useAppSelector } from "../store/store";
import { decideRouteVisibility } from "./route-visibility";

const RefusedRoute = lazy(async () => ({ default: (await import("./RefusedRoute")).RefusedRoute }));

/** Shows a route's page to those whom the domain's white-label configuration admits to it. */
export function withRouteVisibility<Props extends object>(
  Page: ComponentType<Props>,
  { path }: Pick<AppRoute, "path">,
) {
  const [isEvent, isTour] = [path.startsWith("/event/"), path.startsWith("/tour/")];
  return function VisiblePage(props: Props) {
    const { appearance, messages } = getRouteConfig(path);
    const { id } = useParams();
    const decision = useAppSelector(({ auth: { user }, events: { selected, selectedId }, loading }) => {
      // The event that was open before says nothing of this one.
      const event = isEvent && selected?.id !== id ? null : selected;
      const answer = decideRouteVisibility({ appearance, user, eventRole: event?.self?.role, isEvent, isTour });
      const awaitsRole = isEvent && !event && (selectedId !== id || loading.has("FETCH_EVENT"));
      return answer !== "show" && awaitsRole ? "wait" : answer;
    });
    if (decision === "show") return <Page {...props} />;
    return decision === "wait" ? null : <RefusedRoute messages={messages} mustVerify={decision === "verify"} />;
  };
}

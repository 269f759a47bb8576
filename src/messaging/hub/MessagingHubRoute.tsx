/*
 * Guards the hub's pages and gives them their paths. `inHub` wraps a screen in a component that
 * reads the brand from the scope. `MessagingHubRoute` then checks the event's access or, without
 * an event, the brand's, and either redirects or renders the screen inside the paths context.
 */
import { useMemo, type ComponentType, type ReactNode } from "react";
import { Navigate, useLocation } from "react-router";
import { isCalledOff, isEventOver } from "@/kernel/events/event-time";
import { MessagingSuiteSlots } from "../classic/MessagingSuiteSlots";
import { MessagingPathsContext, pathsOf } from "./design-editor-slot";
import { useBrandMessagingAccess, useEventMessagingAccess, useMessagingScope } from "../use-messaging-access";

function MessagingHubRoute({ children }: { children?: ReactNode }) {
  const { brandId, event } = useMessagingScope();
  const [ofBrand, ofEvent] = [useBrandMessagingAccess(), useEventMessagingAccess()];
  const { id, name = "" } = event ?? {};
  const isOff = !!ofEvent.event && isCalledOff(ofEvent.event);
  const isOver = !!ofEvent.event && isEventOver(ofEvent.event);
  const hasTimeSlots = !!ofEvent.event?.flagTimeSlotsEnabled;
  // The memo depends on plain values, not on the event object, so a refetched event with the same
  // details keeps the same `paths`.
  const paths = useMemo(
    () => pathsOf(brandId, id ? { id, name, isCalledOff: isOff, isOver, hasTimeSlots } : null),
    [brandId, id, name, isOff, isOver, hasTimeSlots],
  );
  const { pathname } = useLocation();
  if (!(event ? ofEvent : ofBrand).hasAccess) return <Navigate replace to={`${paths.basePath}/classic`} />;
  if (!children) return <Navigate replace to={`${paths.basePath}/overview`} />;
  return (
    <MessagingPathsContext key={pathname} value={paths}>
      <MessagingSuiteSlots>{children}</MessagingSuiteSlots>
    </MessagingPathsContext>
  );
}

/** A screen as a page of the hub; it starts afresh for each event and record. Without a screen the overview opens. */
export function inHub(Screen?: ComponentType<{ brandId: string }>): ComponentType {
  // Call `inHub` outside of rendering: each call makes a new component type, which React would
  // mount afresh.
  return function HubPage() {
    const { brandId } = useMessagingScope();
    return <MessagingHubRoute>{Screen && <Screen brandId={brandId} />}</MessagingHubRoute>;
  };
}

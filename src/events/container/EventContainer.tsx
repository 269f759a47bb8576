import { useQuery } from "@tanstack/react-query";
import { Suspense } from "react";
import { Outlet, useLocation } from "react-router";
import { isForbiddenError, isNotFoundError } from "@/kernel/api/http-errors";
import { MissingSection } from "@/kernel/frame/MissingSection";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { NotFoundPage } from "@/kernel/frame/NotFoundPage";
import { useCurrentRoute } from "@/kernel/frame/route";
import { PermissionDeniedPage } from "@/kernel/roles/PermissionDeniedPage";
import { useAppSelector } from "@/kernel/store/store";
import { eventQuery } from "@/kernel/events/event-query";
import { PhoneCountryContext } from "@/kit/phone/phone-country";
import { ErrorBoundary } from "@/kit/status/ErrorBoundary";
import { isEventAccessDenied } from "./event-access";
import { EventHeaderActions } from "./EventHeaderActions";
import { OpenEventContext } from "@/kernel/events/useOpenEvent";

/** Stands around every page of an event. The frame loads the event; its pages are shown once it is there. */
export function EventContainer() {
  const { pathname } = useLocation();
  const { section, viewer } = useFrameNavigation();
  const { hideEventActions } = useCurrentRoute()?.options ?? {};
  const user = useAppSelector((state) => state.auth.user);
  const { data: event } = useQuery({ ...eventQuery(section?.id ?? ""), enabled: false });

  if (!section || isNotFoundError(section.failure)) return <NotFoundPage />;
  if (isForbiddenError(section.failure)) return <PermissionDeniedPage />;
  // Rights are decided on the frame's copy, which may come a moment after this one.
  if (!event || !viewer.event) return <MissingSection section={section} />;
  if (isEventAccessDenied(event, pathname, user))
    // The bare address leads on to the first page that the user may open, or refuses.
    return /^\/event\/[^/]+\/?$/.test(pathname) ? <Outlet /> : <PermissionDeniedPage />;

  return (
    <OpenEventContext key={event.id} value={event}>
      <PhoneCountryContext value={event.venue?.country}>
        <ErrorBoundary resetKey={pathname}>
          <Suspense>{!hideEventActions && <EventHeaderActions event={event} />}</Suspense>
        </ErrorBoundary>
        <Outlet />
      </PhoneCountryContext>
    </OpenEventContext>
  );
}

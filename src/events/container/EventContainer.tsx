import { Suspense } from "react";
import { Outlet, useLocation } from "react-router";
import { isForbiddenError, isNotFoundError } from "@/kernel/api/http-errors";
import { queryClient } from "@/kernel/cache/query-client";
import { MissingSection } from "@/kernel/frame/MissingSection";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { NotFoundPage } from "@/kernel/frame/NotFoundPage";
import { PermissionDeniedPage } from "@/kernel/roles/PermissionDeniedPage";
import { useAppSelector } from "@/kernel/store/store";
import type { Event } from "@/kernel/events/event";
import { eventKeys } from "@/kernel/events/event-service";
import { isEventAccessDenied } from "./event-access";
import { EventHeaderActions } from "./EventHeaderActions";
import { OpenEventContext } from "@/kernel/events/useOpenEvent";

/** Stands around every page of an event. The frame loads the event; its pages are shown once it is there. */
export function EventContainer() {
  const { pathname } = useLocation();
  const { section } = useFrameNavigation();
  const user = useAppSelector((state) => state.auth.user);
  const selected = useAppSelector(({ events }) => (events.selected?.id === section?.id ? events.selected : null));

  if (!section || isNotFoundError(section.failure)) return <NotFoundPage />;
  if (isForbiddenError(section.failure)) return <PermissionDeniedPage />;
  // Without a connection, the copy from an earlier visit will do.
  const event = selected ?? (section.failure ? queryClient.getQueryData<Event>(eventKeys.detail(section.id)) : null);
  if (!event) return <MissingSection section={section} />;
  if (isEventAccessDenied(event, pathname, user)) return <PermissionDeniedPage />;

  return (
    <OpenEventContext key={event.id} value={event}>
      <Suspense>
        <EventHeaderActions event={event} />
      </Suspense>
      <Outlet />
    </OpenEventContext>
  );
}

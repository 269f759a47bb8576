import { useTranslation } from "react-i18next";
import { Outlet, useLocation } from "react-router";
import { failureMessage } from "@/kernel/api/failures";
import { isForbiddenError, isNotFoundError } from "@/kernel/api/http-errors";
import { queryClient } from "@/kernel/cache/query-client";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { NotFoundPage } from "@/kernel/frame/NotFoundPage";
import { PageNotice } from "@/kernel/frame/PageNotice";
import { PermissionDeniedPage } from "@/kernel/roles/PermissionDeniedPage";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/Button";
import { LoadingBar } from "@/kit/LoadingBar";
import type { Event } from "../event";
import { eventKeys } from "../event-service";
import { isEventAccessDenied } from "./event-access";
import { OpenEventContext } from "./useOpenEvent";

/** Stands around every page of an event. The frame loads the event; its pages are shown once it is there. */
export function EventContainer() {
  const { t } = useTranslation();
  const { pathname } = useLocation();
  const { section } = useFrameNavigation();
  const user = useAppSelector((state) => state.auth.user);
  const selected = useAppSelector(({ events }) => (events.selected?.id === section?.id ? events.selected : null));

  if (!section || isNotFoundError(section.failure)) return <NotFoundPage />;
  if (isForbiddenError(section.failure)) return <PermissionDeniedPage />;
  // Without a connection, the copy from an earlier visit will do.
  const event = selected ?? (section.failure ? queryClient.getQueryData<Event>(eventKeys.detail(section.id)) : null);
  if (!event && section.failure) {
    const retry = <Button onClick={section.retry}>{t("tryAgain")}</Button>;
    return (
      <PageNotice iconName="warning" title={t("errorPage.title")} actions={retry}>
        {failureMessage(section.failure)}
      </PageNotice>
    );
  }
  if (!event) return <LoadingBar size="sm" className="tw:min-h-[60vh]" />;
  if (isEventAccessDenied(event, pathname, user)) return <PermissionDeniedPage />;

  return (
    <OpenEventContext key={event.id} value={event}>
      <Outlet />
    </OpenEventContext>
  );
}

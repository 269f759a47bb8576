/*
 * Switches between a list of the brand's events and the report of one event, with the query string
 * deciding which. The picker, the back action and the address all change that one value, so no
 * separate selection state exists. Inside a report, two queries load the figures and the viewer's
 * subscription, and two writes record a print and turn the subscription on or off.
 */
import { useQuery } from "@tanstack/react-query";
import { useRef, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useLocation, useSearchParams } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useWrite } from "@/kernel/form/useWrite";
import { EventPicker } from "@/kernel/pickers/EventPicker";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { LoadState } from "@/kit/status/LoadState";
import { writePostUpdateParam } from "../post-update-address";
import { EventUpdateBanner } from "../updates/EventUpdateBanner";
import { FocusedItemUnavailable } from "../frame/focused-item";
import { SocialLayout } from "../frame/SocialLayout";
import { EventReportService } from "./event-report";
import { EventReport } from "./EventReport";
import { eventIdIn } from "./events-overview";
import { EventsOverview } from "./EventsOverview";

export function EventReportPage() {
  const { t } = useTranslation("socialEventReport");
  const brandId = useOpenBrand().id;
  const [address, setAddress] = useSearchParams();
  const eventId = eventIdIn(address);
  // Built once and placed in both branches, so an event can be chosen or cleared from either view.
  // Clearing sets an empty query string, which leads back to the list.
  const picker = (
    <EventPicker
      className="tw:w-full tw:sm:w-96"
      brandId={brandId}
      ariaLabel={t("chooseEvent")}
      placeholder={t("chooseEvent")}
      isClearable
      value={eventId ? String(eventId) : ""}
      onChange={(id) => setAddress(id ? { event_id: id } : {})}
    />
  );
  // The key remounts the report when another event is picked, so a pending print or subscription
  // write of one event doesn't show on the next.
  if (eventId)
    return (
      <ChosenReport key={eventId} brandId={brandId} eventId={eventId} onBack={() => setAddress({})}>
        {picker}
      </ChosenReport>
    );
  return (
    <SocialLayout section="event-report" subtitle={t("subtitle")}>
      {picker}
      <EventsOverview brandId={brandId} />
    </SocialLayout>
  );
}

interface ChosenReportProps {
  brandId: string;
  eventId: number;
  onBack: () => void;
  children: ReactNode;
}

function ChosenReport({ brandId, eventId, onBack, children }: ChosenReportProps) {
  const { t } = useTranslation("socialEventReport");
  const { t: updates } = useTranslation("socialEventUpdate", { keyPrefix: "entry" });
  const { pathname, search } = useLocation();
  const mayPublish = useMay("brand.social.publish");
  const report = useQuery(EventReportService.get(brandId, eventId));
  const subscription = useQuery(EventReportService.subscription(brandId, eventId));
  const paper = useRef<HTMLElement>(null);

  // Printing takes two steps: the print is recorded first, and the browser's dialog opens only
  // once that has succeeded. A failed record shows the failure text and prints nothing.
  const print = useWrite({
    write: (reportAsOf: string, { key }) => EventReportService.recordPrint(brandId, eventId, reportAsOf, key),
    failure: t("print.failed"),
    onSuccess() {
      const sheet = paper.current;
      if (!sheet) return;
      // Puts an empty data-print-authorised attribute on the report for the length of the print.
      // The listener has to be added before window.print(), which can block until the dialog
      // closes, and `once` keeps listeners from piling up over repeated prints.
      sheet.dataset.printAuthorised = "";
      addEventListener("afterprint", () => delete sheet.dataset.printAuthorised, { once: true });
      window.print();
    },
  });
  const subscribe = useWrite({
    write: (on: boolean) => EventReportService.setSubscribed(brandId, eventId, on),
    refreshes: { queryKey: EventReportService.subscription(brandId, eventId).queryKey },
    // The message follows the value that was sent, not the subscription query, which this write
    // also refreshes.
    success: (_, on) => t(on ? "subscription.on" : "subscription.off"),
    failure: t("subscription.failed"),
  });
  // Undefined until the subscription has loaded, which keeps the toggle out of the menu; false is
  // a real answer and offers "start".
  const isSubscribed = subscription.data?.subscribed;
  return (
    <SocialLayout
      section="event-report"
      subtitle={t("subtitle")}
      secondaryActions={[
        mayPublish &&
          report.data &&
          report.data.event.state !== "ended" && {
            label: updates("postUpdate"),
            to: pathname + writePostUpdateParam(search, eventId),
          },
        isSubscribed !== undefined && {
          label: t(isSubscribed ? "subscription.stop" : "subscription.start"),
          isLoading: subscribe.isPending,
          onClick: () => subscribe.start(!isSubscribed),
        },
      ]}
      actions={
        <Button
          startIcon={<Icon name="printer" />}
          disabled={!report.data}
          isLoading={print.isPending}
          onClick={() => print.start(new Date(report.dataUpdatedAt).toISOString())}
        >
          {t("print.action")}
        </Button>
      }
    >
      {children}
      <EventUpdateBanner brandId={brandId} eventId={String(eventId)} placement="page" />
      {!report.data && failureStatus(report.error) === 404 ? (
        <FocusedItemUnavailable onBack={onBack} />
      ) : (
        <LoadState of={report} failedTitle={t("loadFailed")}>
          {(figures) => <EventReport ref={paper} report={figures} asOf={report.dataUpdatedAt} />}
        </LoadState>
      )}
    </SocialLayout>
  );
}

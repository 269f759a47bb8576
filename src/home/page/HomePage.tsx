/*
 * Lays out the signed-in home: a welcome title, notices, management cards, then the event list
 * beside the quick actions. The event list is fetched once here and handed to both HomeEvents and
 * QuickActionsPanel, so the two work from the same data. HelpLine, in the header, runs the booking
 * of an onboarding call and reports a failed attempt in its own text.
 */
import { useMutation } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { bookOnboardingCall } from "@/kernel/frame/sidebar/meeting-booking";
import { appConfig } from "@/kernel/config";
import { useClientName } from "@/kernel/client-name";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Icon } from "@/kit/icons/Icon";
import { dashboardHomeWalkthrough } from "@/kit/walkthrough/definitions/account";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { DashboardFeedbackBanner } from "../feedback/DashboardFeedbackBanner";
import { HomeEvents } from "./HomeEvents";
import { GetTheAppTip, HomeNotices } from "./HomeNotices";
import { useEventList } from "@/events/useEventList";
import { sentenceGap, sentences } from "@/kit/values/sentences";
import { ManageCards } from "./ManageCards";
import { QuickActionsPanel } from "../quick-actions/QuickActionsPanel";
import { useQuickActionBrands } from "../quick-actions/useQuickActionBrands";

export function HomePage() {
  const { t } = useTranslation(["home", "events"]);
  const clientName = useClientName();
  const list = useEventList();
  // The brands matter to the layout only when the event list is empty. With one event or more the
  // panel is drawn without waiting for them; with none it waits for isLoading to end, and until
  // then an empty block of the same width holds its column in the wide layout.
  const { brands, isLoading } = useQuickActionBrands(true, "quick-actions", false);
  // An empty list is still truthy, so the walkthrough is also enabled for somebody without events;
  // it waits only for the data to arrive.
  useWalkthrough(dashboardHomeWalkthrough, { enabled: !!list.data });

  return (
    <DashboardSectionShell
      title={
        <span data-walkthrough={dashboardHomeWalkthrough.anchors.welcome}>
          {sentences(t("welcomeLine1"), t("welcomeLine2").replace("Kestrune", clientName))}
        </span>
      }
      documentTitle={t("common:documentTitles.home")}
      actions={<HelpLine />}
    >
      <HomeNotices />
      <ManageCards />
      <div className="tw:@container tw:mt-2">
        <div className="tw:flex tw:flex-col tw:gap-7 tw:@min-[1020px]:flex-row tw:@min-[1020px]:gap-5">
          <HomeEvents list={list} />
          {list.data && (list.data.length > 0 || !isLoading) ? (
            <QuickActionsPanel events={list.data} brands={brands} />
          ) : (
            !list.isError && <div className="tw:hidden tw:w-82 tw:shrink-0 tw:@min-[1020px]:block" />
          )}
        </div>
      </div>
      <GetTheAppTip />
      <DashboardFeedbackBanner />
    </DashboardSectionShell>
  );
}

function HelpLine() {
  const { t } = useTranslation("home");
  const user = useAppSelector((state) => state.auth.user);
  // Holds the state of one booking attempt: pending drives the button's spinner, and an error
  // swaps the help text for the unavailable message, which the aria-live paragraph announces.
  // Pressing the button again clears the error while the new attempt runs.
  const booking = useMutation({
    mutationFn: async () => {
      // Throwing turns a missing user or setting into the same error state as a failed booking, so
      // the button needs no separate disabled case.
      if (!user || !appConfig.MEETING_BOOKING_SCRIPT) throw new Error("No booking service is set up");
      await bookOnboardingCall(user);
    },
  });
  return (
    <>
      <p aria-live="polite" className="tw:text-sm tw:text-ink-soft tw:max-sm:grow tw:max-sm:basis-40">
        <strong className="tw:font-medium tw:text-ink">{t("needHelp")}</strong>
        {sentenceGap()}
        {t(booking.isError ? "bookingUnavailable" : "bookOnboardingTraining")}
      </p>
      <Button
        variant="tertiary"
        size="sm"
        startIcon={<Icon name="phone-call" size={14} />}
        isLoading={booking.isPending}
        onClick={() => booking.mutate()}
      >
        {t("bookNow")}
      </Button>
    </>
  );
}

/*
 * Frames the payouts page: tabs choose a view, and a statement or sign-off drawer may lie over it.
 * Nearly all state sits in the address, so opening, closing and switching are navigations, and the
 * render follows from the route's parameters. The exception is a refusal, which a view reports
 * upwards and which then replaces the whole page.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, useLocation, useNavigate, useParams } from "react-router";
import { readRecord } from "@/kernel/api/loose-values";
import { OVER_LIST, useCloseToList } from "@/kernel/lists/useStepBack";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { commissionPayoutsWalkthrough, commissionSignOffsWalkthrough } from "@/kit/walkthrough/definitions/promoters";
import { WalkthroughTrigger } from "@/kit/walkthrough/WalkthroughTrigger";
import { parsePayoutFailure, payoutErrorText } from "../commission/commission-failures";
import { commissionAddress, commissionPath } from "../commission-paths";
import { PayoutsNotAvailable } from "./PayoutsNotAvailable";
import { useTeamTenant } from "../commission/useTeamTenant";
import { BrandStatementDrawer } from "./BrandStatementDrawer";
import { EventsView } from "./EventsView";
import { PeopleView } from "./PeopleView";
import { SignOffDrawer } from "./SignOffDrawer";
import { StatementsView } from "./StatementsView";

/**
 * The keys serve as tab values, as address segments and as part of the label keys, and their order
 * is the order of the tabs.
 */
const VIEWS = { people: PeopleView, statements: StatementsView, events: EventsView };
type View = keyof typeof VIEWS;
const NAMES = Object.keys(VIEWS) as View[];
/**
 * Turns loose input from the address or the history state into a known view, or undefined for
 * anything else.
 */
const viewNamed = (name: unknown) => NAMES.find((view) => view === name);

/** What the brand owes its promoters. The address names the view, and the record whose drawer is open over it. */
export function PayoutsPanel() {
  const { t } = useTranslation("promoterCommission");
  const brand = useTeamTenant();
  const navigate = useNavigate();
  const closeToList = useCloseToList();
  const { search, state } = useLocation();
  const { view, recordId } = useParams();
  const [refusal, setRefusal] = useState<unknown>();

  // Only digits count as a statement id: "statements/12a" shows the list without a drawer.
  const statementId = view === "statements" && /^\d+$/.test(recordId ?? "") ? recordId : undefined;
  const eventId = view === "events" ? recordId : undefined;
  // A statement has one address whichever list it was opened from. Opened from "people", it shows
  // "statements/12" while the history state says "people", so that list stays beneath the drawer.
  // Without such a state the address decides, and an unknown view falls back to "people".
  const shownView = (statementId && viewNamed(readRecord(state).from)) || (viewNamed(view) ?? "people");
  // "people" is the default view and has no segment of its own, so an id passed along with it is
  // dropped.
  const addressOf = (to: View, ...id: string[]) =>
    commissionAddress(brand, "payouts", ...(to === "people" ? [] : [to, ...id]));
  // The search keeps the list's page and filters while a drawer is open.
  const open = (id: string) =>
    void navigate(addressOf(shownView === "events" ? "events" : "statements", id) + search, {
      state: { ...OVER_LIST, from: shownView },
      preventScrollReset: true,
    });
  // Returns to the list that was showing, which for a statement opened from "people" isn't the one
  // its address names.
  const close = () => closeToList(addressOf(shownView) + search);

  const frame = { title: t("payouts.title"), back: { to: commissionAddress(brand), label: t("payouts.back") } };
  // A brand without payouts and a server that answers "not_available" end in the same page. Other
  // refusals keep the frame below and show their own text.
  if (!brand.hasPayouts || parsePayoutFailure(refusal).code === "not_available")
    return <PayoutsNotAvailable title={frame.title} />;
  if (refusal)
    return (
      <DashboardSectionShell {...frame}>
        <EmptyState iconName="bank" title={frame.title} description={payoutErrorText(refusal)} />
      </DashboardSectionShell>
    );

  const Shown = VIEWS[shownView];
  return (
    <DashboardSectionShell
      {...frame}
      subtitle={t("payouts.intro")}
      actions={
        <Button
          as={Link}
          to={commissionAddress(brand, "payouts", "bank-details")}
          variant="tertiary"
          startIcon={<Icon name="bank" />}
        >
          {t("bankDetails.open")}
        </Button>
      }
    >
      <TabsGroup
        variant="sections"
        aria-label={t("payouts.views.label")}
        data-walkthrough="commission-payouts-views"
        tabs={NAMES.map((value) => ({ value, label: t(`payouts.views.${value}`) }))}
        selectedValue={shownView}
        onChange={(to) => void navigate(addressOf(to))}
      />
      <Shown brand={brand} onOpen={open} onRefused={setRefusal} />
      {shownView === "people" && <WalkthroughTrigger config={commissionPayoutsWalkthrough} enabled={!recordId} />}
      {shownView === "events" && <WalkthroughTrigger config={commissionSignOffsWalkthrough} enabled={!recordId} />}
      {statementId && (
        <BrandStatementDrawer key={statementId} brand={brand} statementId={statementId} onClose={close} />
      )}
      {eventId && <SignOffDrawer key={eventId} path={commissionPath(brand, "sign-offs", eventId)} onClose={close} />}
    </DashboardSectionShell>
  );
}

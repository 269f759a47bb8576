/*
 * Shows the commission tab of a brand's or event's team page. The panel loads the library of
 * structures and the current default, and the manager below it is rendered once both are there.
 * What stands open over the tab is read from the address through `useCommissionViews`, so opening
 * and closing a dialog means moving between addresses rather than setting local state. The
 * library's `canManage` decides whether the controls for changing things are offered.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import {
  brandTeamCommissionWalkthrough,
  eventTeamCommissionWalkthrough,
} from "@/kit/walkthrough/definitions/promoters";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { CommissionTermsSummary } from "./commission-blocks";
import { commissionErrorText, isCommissionRefused } from "./commission-failures";
import { commissionAddress } from "../commission-paths";
import { commissionDefaultQuery, libraryQuery } from "./commission-queries";
import type { CommissionAssignment, LibraryFacts } from "./commission-records";
import { PromoterChangeDialog } from "../CommissionChangeDialog";
import { structureName } from "./describe-commission";
import { PayoutsNotAvailable } from "../payouts/PayoutsNotAvailable";
import { PromoterTeamTabs } from "../PromoterTeamTabs";
import { useTeamTenant } from "./useTeamTenant";
import { DefaultCommissionDialog } from "./DefaultCommissionDialog";
import { PromoterDrawer } from "./PromoterDrawer";
import { PromotersCard } from "./PromotersCard";
import { StructureDialog, StructureEditor } from "./StructureEditor";
import { StructureLibrary } from "./StructureLibrary";
import { useCommissionViews } from "./useCommissionViews";

/** The commission tab of a team page. Its children stand over it, as its own dialogs do. */
export function CommissionPanel({ children }: { children?: ReactNode }) {
  const { t } = useTranslation("promoterCommission");
  const tenant = useTeamTenant();
  const views = useCommissionViews();
  // Neither query runs for a tenant without commission. Both stand above the early return below,
  // as hooks must be called in the same order on each render.
  const library = useQuery({ ...libraryQuery(tenant), enabled: tenant.hasCommission });
  const assignment = useQuery({ ...commissionDefaultQuery(tenant), enabled: tenant.hasCommission });

  // Payouts are not offered at an event, so such an address replaces the whole tab, `children`
  // included.
  if (tenant.scope === "event" && views.at("payouts/*")) return <PayoutsNotAvailable />;

  // The first refusal found, with the library's before the default's. It gets an explanation in
  // place of the content; other errors are left to `LoadState`.
  const refusal = [library.error, assignment.error].find(isCommissionRefused);
  const paysHere = tenant.scope === "brand" && tenant.hasPayouts;
  // Turns a label and the steps of a view into an action. For brand 10, "payouts" and
  // "bank-details" lead to "/brand/10/team/commission/payouts/bank-details".
  const link = (label: string, ...view: string[]) => ({
    label: t(label),
    to: commissionAddress(tenant, ...view),
  });
  // The create button waits for the library, as `canManage` is unknown until then. The two
  // `LoadState`s are nested so that the manager can rely on having both the library and the
  // default. `children` stand outside the choice and are rendered even when access was refused.
  return (
    <PromoterTeamTabs
      tab="commission"
      secondaryActions={[
        paysHere && link("payouts.title", "payouts"),
        paysHere && link("bankDetails.open", "payouts", "bank-details"),
        tenant.scope === "event" && tenant.hasSignOff && link("tab.signOff", "sign-off"),
      ]}
      actions={
        library.data?.canManage && (
          <Button
            startIcon={<Icon name="plus" />}
            data-walkthrough="commission-new-structure"
            onClick={() => views.newStructure()}
          >
            {t("structures.create")}
          </Button>
        )
      }
    >
      {refusal ? (
        <EmptyState title={commissionErrorText(refusal)} />
      ) : (
        <LoadState of={library} failedTitle={t("tab.loadFailedTitle")}>
          {(facts) => (
            <LoadState of={assignment} failedTitle={t("tab.loadFailedTitle")}>
              {(current) => <CommissionManager library={facts} current={current} />}
            </LoadState>
          )}
        </LoadState>
      )}
      {children}
    </PromoterTeamTabs>
  );
}

/**
 * The default, the library and the promoters, with the dialog, editor or drawer the address names
 * on top. The lists stay rendered underneath while one is open.
 */
function CommissionManager({ library, current }: { library: LibraryFacts; current: CommissionAssignment }) {
  const { t } = useTranslation("promoterCommission");
  const tenant = useTeamTenant();
  const { at, open, backTo, close } = useCommissionViews();
  // Travels in the router's state, not in the address, so it is undefined when the editor is
  // reached by a plain link. Only the editor for a new structure uses it.
  const starter: string | undefined = useLocation().state?.starter;
  // The structure that applies in the end, which may come from the brand when the mode is
  // "follow_brand". It may be missing, so the summary's terms and currencies are read with `?.`.
  const { structure } = current.effective;
  // May also be the word "new", which matches the same pattern. It has to be told apart before the
  // value is used as an id, or the dialog would look for a structure called "new".
  const structureId = at("structures/:id")?.id;
  const shownId = at("promoters/:id")?.id;
  // Closing this dialog leads back to the promoter's own address, where the drawer shows them, and
  // not to the bare tab as the other dialogs do.
  const changedId = at("promoters/:id/change")?.id;
  const tour = tenant.scope === "brand" ? brandTeamCommissionWalkthrough : eventTeamCommissionWalkthrough;
  // The tour points at parts of the tab itself, so it is held back while a view is open over them.
  useWalkthrough(tour, { enabled: !at(":view/*") });
  // The ids serve as keys so that moving from one structure or promoter to another mounts a fresh
  // component; without them, state from the one before could carry over. The text of the default
  // may come out empty, and its paragraph is then hidden by its `empty` class.
  return (
    <>
      <Card
        title={t("defaultDialog.title")}
        subtitle={t("defaultCard.body")}
        data-walkthrough="commission-default"
        rightAction={
          library.canManage && (
            <Button variant="tertiary" onClick={() => open("default")}>
              {t("defaultCard.change")}
            </Button>
          )
        }
      >
        <p className="tw:font-medium tw:empty:hidden">
          {labelled(
            current.mode === "follow_brand" && t("defaultDialog.useBrand"),
            structure && structureName(structure),
          )}
        </p>
        <CommissionTermsSummary
          terms={structure?.terms}
          currencies={structure?.currencies}
          uncoveredCurrencies={current.uncoveredCurrencies}
        />
      </Card>
      <StructureLibrary library={library} />
      <PromotersCard canManage={library.canManage} />

      {at("default") && <DefaultCommissionDialog current={current} onClose={close} />}
      {structureId === "new" ? (
        <StructureEditor library={library} starter={starter} onClose={close} />
      ) : (
        structureId && <StructureDialog key={structureId} library={library} structureId={structureId} onClose={close} />
      )}
      {shownId && <PromoterDrawer key={shownId} customerId={shownId} canManage={library.canManage} />}
      {changedId && (
        <PromoterChangeDialog tenant={tenant} customerId={changedId} onClose={() => backTo("promoters", changedId)} />
      )}
    </>
  );
}

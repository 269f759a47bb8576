/*
 * Keeps one value that says which capital modal is open, so the two can't show together. The
 * page's buttons, a row's button and the links in the notices set it, and closing a modal clears
 * it. The caller has to render `notices` as well as the actions, since the modals live there and a
 * click would otherwise show nothing.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/status/Callout";
import { sentenceGap } from "@/kit/values/sentences";
import type { Beneficiary } from "../recipients/beneficiary";
import { usePendingCapitalAgreements } from "./agreement-service";
import { accountRecovery, findAgreementRecovery, openRollouts } from "./capital-recovery";
import { CapitalProviderAccountsModal } from "./CapitalProviderAccountsModal";
import { CapitalRepaymentAgreementsModal } from "./CapitalRepaymentAgreementsModal";

/**
 * `beneficiary` is set only when the dialog was opened from a row.
 */
type Open = { dialog: "accounts" } | { dialog: "agreements"; beneficiary?: Beneficiary };

/** The ways into capital from the recipients' page. `notices` says what waits there, and holds the dialogs. */
export function useCapitalDialogs(brandId: string) {
  const { t } = useTranslation("banking");
  const [open, setOpen] = useState<Open>();
  // Counts as 0 while the read is pending or has failed without data, so the notice stays away
  // until there is something to show.
  const waiting = usePendingCapitalAgreements(brandId).data?.length ?? 0;
  const close = () => setOpen(undefined);
  const openAccounts = () => setOpen({ dialog: "accounts" });
  const openAgreements = () => setOpen({ dialog: "agreements" });

  const notice = (text: string, action: string, onClick: () => void) => (
    <Callout iconName="money">
      <p>
        {text}
        {sentenceGap()}
        <button type="button" className="tw:link" onClick={onClick}>
          {action}
        </button>
      </p>
    </Callout>
  );
  // Used by both notices about unfinished work. They check the recovery records during render and
  // hide while a dialog is open; closing it renders again and so checks afresh.
  const finish = t("capitalRepayment.finish");

  return {
    pageActions: [
      { label: t("capitalRepayment.title"), onClick: openAgreements },
      { label: t("capitalProviderAccounts.title"), onClick: openAccounts },
    ],
    rowAction: (beneficiary: Beneficiary) => ({
      label: t("capitalRepayment.title"),
      // Carries the row's recipient into the modal, which `openAgreements` leaves undefined.
      onClick: () => setOpen({ dialog: "agreements", beneficiary }),
    }),
    notices: (
      <>
        {waiting > 0 &&
          notice(t("capitalRepayment.waiting", { count: waiting }), t("capitalRepayment.review"), openAgreements)}
        {!open &&
          (accountRecovery.read() ?? openRollouts.all()[0]) &&
          notice(t("capitalProviderAccounts.unfinished"), finish, openAccounts)}
        {!open && findAgreementRecovery(brandId) && notice(t("capitalRepayment.unfinished"), finish, openAgreements)}
        {open?.dialog === "accounts" && <CapitalProviderAccountsModal brandId={brandId} onClose={close} />}
        {open?.dialog === "agreements" && (
          <CapitalRepaymentAgreementsModal brandId={brandId} beneficiary={open.beneficiary} onClose={close} />
        )}
      </>
    ),
  };
}

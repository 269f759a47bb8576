/*
 * Takes a conversion from the form to its confirmation, and gives the page an `open` function and
 * the `dialog` to render. `view` is the whole state: closed, the form, or the booked conversion
 * itself, which a successful write puts there through `setView`. While the write offers
 * `checkAgain`, the outcome of an earlier try is unclear, and submitting asks after that try
 * instead of booking anew.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormFailure } from "@/kernel/form/Form";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import { vaultConvertWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { isRequestIdReused } from "../../banking-errors";
import { UnclearRequestNotice } from "../../requests/UnclearRequestNotice";
import { useBankingWrite } from "../../useBankingWrite";
import { failureText } from "../failure-text";
import { useBalances } from "../useBalances";
import { bookConversion, conversionIdentity, problemOf, type ConversionDraft, type FxConversion } from "./conversion";
import { ConversionDoneView } from "./ConversionDoneView";
import { ConvertFields } from "./ConvertFields";

/** The write lives in the page, so a conversion without a clear outcome is still there when the dialog opens again. */
export function useConvertDialog(brandId: string) {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "convert" });
  // Without this right the form still opens and shows rates, but submit is disabled and the box to
  // agree is not drawn.
  const mayManage = useMay("brand.moveMoney");
  const [view, setView] = useState<"closed" | "form" | FxConversion>("closed");
  const { currencies } = useBalances(brandId);
  useWalkthrough(vaultConvertWalkthrough, { enabled: view === "form" && mayManage, skipIfActive: true });

  const convert = useBankingWrite({
    brandId,
    creates: "vfx",
    identity: conversionIdentity,
    madeAt: ({ createdAt }: FxConversion) => createdAt,
    write: (draft: ConversionDraft, attempt) => bookConversion(brandId, draft, attempt),
    // The sold amount is taken from the agreed quote, because the user may have typed the bought
    // one.
    summary: ({ agreed, buyCurrency }) => ({
      kind: "convertCurrency",
      toCurrency: buyCurrency,
      amounts: agreed?.sell ? [agreed.sell] : [],
    }),
    onSuccess: setView,
    failure: (failure, { sellCurrency }) =>
      // A reused id means that the earlier try was booked: "start again" would convert twice.
      isRequestIdReused(failure)
        ? undefined
        : (failureText(failure, {
            QUOTE_EXPIRED: t("errors.rateRanOut"),
            EVENT_NOT_FOUND: t("errors.eventNotFound"),
            VALIDATION_FAILED: t("errors.checkDetails"),
            400: t("errors.checkDetails"),
            403: t("errors.notAllowed"),
            409: t("errors.startAgain"),
          }) ?? t("errors.failed", { currency: sellCurrency })),
  });

  const open = () => setView("form");
  const close = () => setView("closed");
  // The first two currencies of the balances are preselected. A brand with just one starts with an
  // empty `buyCurrency`, which `problemOf` reports as still to be chosen.
  const [sellCurrency = "", buyCurrency = ""] = currencies;

  const form = (
    <FormDialog<ConversionDraft>
      title={t("title")}
      submitLabel={t("submit")}
      draftName={false}
      staysWhileSubmitting
      initialValues={{ sellCurrency, buyCurrency, side: "sell", amount: "", agreed: null, eventId: "", reason: "" }}
      validate={(draft) => {
        // The fields are not on screen during a check, so an error on one of them would block the
        // submit without being seen.
        if (convert.checkAgain) return undefined;
        const problem = problemOf(draft);
        // "enterAmount" and "invalidAmount" mark the side that was typed, such as `sellAmount`;
        // the two currency problems mark `buyCurrency`.
        const field = problem?.endsWith("Amount") ? `${draft.side}Amount` : "buyCurrency";
        return problem && { [field]: t(`problem.${problem}`) };
      }}
      isSubmitDisabled={!mayManage || !!convert.checkAgain}
      onSubmit={(draft, { keepEditing }) => {
        keepEditing();
        // The dialog's own submit button is disabled during a check, but the one in the notice
        // submits the same form and arrives here. Calling `convert` at that point could book a
        // second conversion.
        return convert.checkAgain ? convert.checkAgain() : convert(draft);
      }}
      isTrifle={() => !!convert.checkAgain}
      onClose={close}
    >
      {!mayManage && <Callout>{t("ownersOnly")}</Callout>}
      {convert.checkAgain ? (
        <Callout role="alert" iconName="warning">
          <strong>{t("checking.title")}</strong>
          <p>{t("checking.body")}</p>
          <FormFailure isSaid />
          <Button type="submit" variant="tertiary" isLoading={convert.isPending}>
            {t("checking.checkAgain")}
          </Button>
        </Callout>
      ) : (
        <>
          <UnclearRequestNotice of={convert} />
          <ConvertFields brandId={brandId} mayManage={mayManage} />
        </>
      )}
    </FormDialog>
  );

  // An object in `view` can be nothing but the booked conversion. "Another" sets the view back to
  // the form, which mounts anew with its initial values.
  const done = typeof view === "object" && (
    <BaseModal
      isOpen
      title={t("title")}
      onClose={close}
      actions={
        <>
          <Button variant="tertiary" onClick={open}>
            {t("done.another")}
          </Button>
          <Button onClick={close}>{t("done.close")}</Button>
        </>
      }
    >
      <ConversionDoneView result={view} />
    </BaseModal>
  );

  // While closed, `dialog` is false and renders nothing. The hook itself stays mounted with the
  // page and keeps the write.
  return { open, dialog: view === "form" ? form : done };
}

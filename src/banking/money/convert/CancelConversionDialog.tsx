/*
 * Shows what cancelling a conversion costs, has the user agree to it, and sends the cancellation
 * with that cost. Ticking the box stores the cost as text, and submit stays disabled until that
 * text equals the cost in the present quote. A refetch that brings another cost therefore unticks
 * the box by itself. Failures of the quote and of the write share one table of words.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { Callout } from "@/kit/status/Callout";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { comma } from "@/kit/values/sentences";
import { formatBankingMoney } from "../amounts";
import { RequestCancelledError } from "../../banking-errors";
import { refreshBanking } from "../../requests/banking-reads";
import { makeRequestId } from "../../requests/request-ids";
import { useBankingWrite } from "../../useBankingWrite";
import { failureText } from "../failure-text";
import { cancelConversion, cancellationQuoteQuery, type FxConversion } from "./conversion";

interface Props {
  brandId: string;
  conversion: FxConversion;
  onClose: () => void;
}

export function CancelConversionDialog({ brandId, conversion, onClose }: Props) {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "conversions" });
  const { t: common } = useTranslation("vaultMoney", { keyPrefix: "common" });
  // Made once per mounted dialog, so that submitting again after a failure carries the same id. A
  // fresh id on each render would make every try look like a new request.
  const [requestId] = useState(() => makeRequestId("vfxc"));
  const asked = cancellationQuoteQuery(brandId, conversion.conversionId);
  const { data, error, isFetching } = useQuery(asked);
  // After a failed refetch the query still has its earlier `data` beside the `error`. Dropping it
  // hides the outdated cost and disables submit.
  const quote = error ? undefined : data;
  const { sell, buy } = quote?.conversion ?? conversion;
  // Undefined without a quote, but an empty string when the list of costs is empty, which is shown
  // as free. The two must stay apart.
  const cost = quote?.cost.map((each) => formatBankingMoney(each)).join(comma());
  // Another cost needs another agreement.
  const [understoodCost, setUnderstoodCost] = useState<string>();
  // Without the check for a quote, undefined would equal undefined and submit would be enabled
  // before any cost is known.
  const isUnderstood = !!quote && understoodCost === cost;

  // Gives nothing for a failure outside this table, so both callers add a general text of their
  // own.
  const wordsFor = (failure: unknown) =>
    failureText(failure, {
      CANCELLATION_COST_CHANGED: t("cancel.costChanged"),
      403: t("cancel.notAllowed"),
      404: t("cancel.notFound"),
      409: t("cancel.tooLate"),
    });
  const cancel = useBankingWrite({
    brandId,
    // Just the headers are taken from the attempt; the id is the dialog's own. The cost comes from
    // the present quote, which the ticked box has matched.
    write: (_: object, { headers }) =>
      cancelConversion(brandId, conversion.conversionId, quote?.cost ?? [], { headers, requestId }),
    summary: () => ({ kind: "cancelConversion", toCurrency: buy?.currency, amounts: sell ? [sell] : [] }),
    success: t("cancel.done"),
    failure: (failure) => wordsFor(failure) ?? t("cancel.failed"),
    onSuccess: onClose,
  });

  return (
    <FormDialog
      size="sm"
      tone="danger"
      title={t("cancel.title")}
      cancelLabel={t("cancel.keep")}
      submitLabel={t("cancel.confirm")}
      isSubmitDisabled={!isUnderstood}
      initialValues={{}}
      draftName={false}
      staysWhileSubmitting
      onSubmit={cancel}
      onClose={onClose}
    >
      <p className="tw:font-medium">{t("summary", { sell: formatBankingMoney(sell), buy: formatBankingMoney(buy) })}</p>
      {!quote && isFetching && <LoadingBar size="sm" title={t("cancel.costLoading")} />}
      {error && !isFetching && (
        <Callout role="alert" iconName="error-circle">
          {error instanceof RequestCancelledError
            ? t("cancel.verifyToSeeCost")
            : (wordsFor(error) ?? t("cancel.costFailed"))}
          <Button variant="tertiary" size="xs" onClick={() => void refreshBanking(asked.queryKey)}>
            {common("tryAgain")}
          </Button>
        </Callout>
      )}
      {quote && (
        <>
          <Callout role="status" iconName={cost ? "warning" : "info"}>
            {cost ? t("cancel.costs", { cost }) : t("cancel.free")}
          </Callout>
          <TwCheckbox
            label={t("cancel.understand")}
            checked={isUnderstood}
            disabled={cancel.isPending}
            onChange={({ target }) => setUnderstoodCost(target.checked ? cost : undefined)}
          />
        </>
      )}
    </FormDialog>
  );
}

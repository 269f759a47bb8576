/*
 * Records the sales figures of a trader on the trader's behalf. The trader is either given by the
 * caller or picked from those who are trading, and that choice decides the currency, the preview
 * of the share due and the notice of takings already on record. The preview is recalculated from
 * the form's values on each render, and what gets sent is the entered figures, not the share.
 */
import { useQuery } from "@tanstack/react-query";
import { labelled } from "@/kit/values/labelled";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { Callout } from "@/kit/status/Callout";
import { useCollection } from "@/workspace/useCollection";
import { isTrading, traders as traderList, type Trader } from "../traders";
import { useTraderLabels } from "../useTraderLabels";
import { shareOfSales, takingsOfTraderQuery, useTakingsActions } from "./takings";
import { TakingsFields } from "../TakingsFields";

interface EnterTakingsDialogProps {
  eventId: string;
  /** Whose takings they are, where that is known. */
  trader?: Trader;
  onClose: () => void;
}

/**
 * Amounts start as null, not 0, so that "not entered yet" differs from "sold nothing". The casts
 * widen the type, as a bare null would leave no room for numbers.
 */
const NOTHING = {
  traderId: "",
  grossCents: null as number | null,
  cardCents: null as number | null,
  cashCents: null as number | null,
  note: "",
};

/** For figures that a trader gave on paper. */
export function EnterTakingsDialog({ eventId, trader, onClose }: EnterTakingsDialogProps) {
  const { t, money, format } = useTraderLabels();
  const { enter } = useTakingsActions(eventId);
  const event = useOpenEvent();
  // Serves both as the options to pick from and as the place where the fee is looked up, so a
  // trader who isn't trading gets no preview of the share.
  const traders = useCollection(traderList).rows.filter(isTrading);

  // A known trader is filled in from the start, and the select field is left out. On submit the id
  // is wrapped as `trader: { id }`, the shape that `enter` takes. The `!` on the gross amount
  // presumes that the form holds back a submit until one is entered.
  return (
    <FormDialog
      title={trader ? t("takings.record.titleFor", { name: trader.businessName }) : t("takings.record.title")}
      submitLabel={t("takings.record.save")}
      initialValues={{ ...NOTHING, traderId: trader?.id ?? "" }}
      onSubmit={({ traderId, grossCents, ...rest }) =>
        enter({ ...rest, trader: { id: traderId }, grossCents: grossCents! })
      }
      onClose={onClose}
    >
      {({ values, isSubmitting }) => {
        // Undefined until a trader is chosen, which also keeps the share from being shown.
        const fee = traders.find(({ id }) => id === values.traderId)?.pitchFee;
        // The trader's own fee currency comes before that of the event. The empty string is the
        // last resort while neither is known.
        const currency = fee?.currency || event.currency?.currency || "";
        // Compared with null because a gross of 0 is a real figure: a fee with a minimum can
        // matter even then.
        const share = fee && values.grossCents !== null && shareOfSales(fee, values.grossCents);
        // The notice of earlier takings is taken away during the submit, so that the figures being
        // saved don't turn up there as the earlier ones.
        return (
          <>
            <p className="tw:text-ink-soft">{t("takings.record.hint")}</p>
            {!trader && (
              <SelectField
                name="traderId"
                label={t("takings.record.trader")}
                placeholder={t("takings.record.find")}
                isDropdownSearchable
                required={t("takings.record.chooseTrader")}
                options={traders.map(({ id, businessName }) => ({ value: id, label: businessName }))}
              />
            )}
            {values.traderId && !isSubmitting && <TakingsSoFar eventId={eventId} traderId={values.traderId} />}
            <TakingsFields currency={currency} />
            {share && (
              <div aria-live="polite">
                <div className="tw:font-medium">{labelled(t("takings.fields.share"), money(share.due, currency))}</div>
                <div className="tw:text-sm tw:text-ink-soft">
                  {t(`takings.basis.${share.basis}`, {
                    percent: format.number(fee.sharePercent),
                    share: money(share.share, currency),
                    min: money(fee.shareMinCents, currency),
                    max: money(fee.shareMaxCents, currency),
                  })}
                </div>
              </div>
            )}
            <TextAreaField name="note" label={t("takings.fields.note")} rows={2} />
          </>
        );
      }}
    </FormDialog>
  );
}

/** What stands by now, and would be lost to whoever enters one day after the other. */
function TakingsSoFar({ eventId, traderId }: { eventId: string; traderId: string }) {
  const { t, money } = useTraderLabels();
  const takings = useQuery(takingsOfTraderQuery(eventId, traderId));
  // Superseded records have been replaced, so the first of the others is what counts now. While
  // the query loads, after it fails or when there is none, no notice appears.
  const standing = takings.data?.find(({ status }) => status !== "superseded");
  if (!standing) return null;
  return <Callout>{t("takings.record.soFar", { amount: money(standing.grossCents, standing.currency) })}</Callout>;
}
